import { computed, signal } from '@angular/core';

const isSet = (value: unknown) => !!value && !(Array.isArray(value) && !value.length);

/** What narrows a list, as the user chose it in a dialog. */
export class ListFilters<F extends object> {
  readonly values = signal<F>(this.none);
  readonly count = computed(() => this.countOf(this.values()));

  constructor(
    private readonly none: F,
    /** Opens the dialog with the present values. */
    private readonly ask: (values: F) => Promise<Partial<F> | null | undefined>,
    private readonly countOf = (values: F): number => Object.values(values).filter(isSet).length,
  ) {}

  /** A dialog that answers nothing changes nothing; an empty answer clears. */
  async change(): Promise<void> {
    const answer = await this.ask(this.values());
    if (answer) this.values.set({ ...this.none, ...answer });
  }

  clear(): void {
    this.values.set(this.none);
  }
}
