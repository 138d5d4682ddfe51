import { computed, Directive, input } from '@angular/core';

/** A field without which its form is not saved: `<app-text-field [needed]="task.subject" … />`. `tellMissing` marks it. */
@Directive({ selector: '[needed]', host: { '[attr.data-missing]': 'isMissing() || null' } })
export class NeededDirective {
  readonly needed = input<unknown>();
  protected readonly isMissing = computed(() => (this.needed() ?? '') === '');
}
