import { computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { SavedEvent } from '../../core/event-payloads';
import type { BaseModel } from '../../data/base.model';
import type { LocalModelService } from '../../data/local-model.service';
import { askBeforeLosing } from '../unsaved/unsaved-input';
import { BasePage } from './base-page';
import { readRecord, type RecordSource } from './record-param';
import { RecordDraft, type RecordWriter } from './record-draft';

/** Translation keys of the messages after "Save". */
export interface SaveMessages {
  invalid?: string;
  /** Pages that close when they are saved may go without. */
  saved?: string;
}

type EditedService<T extends BaseModel> = LocalModelService<T> & { validate?(record: T): boolean };

/**
 * A page that shows one record and lets the user edit it. A page declares its service, its messages and how a record is
 * read; its template binds fields to `record` inside `[formMode]="editableMode()"`.
 */
export abstract class EditPageBase<T extends BaseModel> extends BasePage {
  protected abstract readonly dataSetService: EditedService<T>;
  protected abstract readonly messages: SaveMessages;
  /** Pages that are not opened by an address read their record themselves. */
  protected readonly source?: RecordSource;
  /** Published with the record after each save. */
  protected readonly savedEvent?: SavedEvent;
  /** How far the record is, and the texts beside: this follows what is stored even while the user is typing. */
  protected readonly followed: (keyof T & string)[] = [];
  /** The job queue, where changes go to the server at once. */
  protected readonly writer?: RecordWriter<T>;

  /** Undefined until it is read, null when there is no such record. */
  readonly draft = signal<RecordDraft<T> | null | undefined>(undefined);
  readonly isMissing = computed(() => this.draft() === null);

  private readonly route = inject(ActivatedRoute, { optional: true });
  protected readonly input = askBeforeLosing(() => this.entered());

  constructor() {
    super();
    this.editableMode.set(this.route?.snapshot?.queryParamMap.get('editableMode') === 'true');
  }

  get record(): T | undefined {
    return this.draft()?.record;
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.load();
  }

  /** News from a sync never replace what the user is typing. */
  async load(): Promise<void> {
    if (!this.followed.length && this.isBeingEdited()) return;
    const record = await this.readRecord();
    if (!this.isBeingEdited()) this.show(record);
    else if (record) this.follow(record, this.chosen());
  }

  protected show(record: T | null): void {
    this.draft.set(record && new RecordDraft(record));
    this.input.isStored();
  }

  edit(): void {
    this.editableMode.set(true);
  }

  async save(): Promise<void> {
    const draft = this.draft();
    if (!draft || this.isBusy() || this.holdsFaults()) return;
    if (!this.validate(draft.record)) {
      if (this.messages.invalid) this.tellMissing(this.messages.invalid);
      return;
    }
    await this.perform(async () => {
      const chosen = this.chosen();
      if (chosen.length && !(await this.isCurrent(chosen))) return;
      this.beforeSave(draft.record);
      await this.storeDraft(draft);
      this.editableMode.set(false);
      this.input.isStored();
      if (this.messages.saved) this.utility.presentI18nToast(this.messages.saved, 'success');
      if (this.savedEvent) this.events.publish(this.savedEvent, draft.record);
    });
    // Only what was edited is stored: beside it others may have changed what still shows.
    if (!this.editableMode()) await this.load();
  }

  /**
   * Leads the record on from the state that the page shows in this column. When somebody else has done so meanwhile nothing
   * is written: the page shows how the record stands and says so.
   */
  protected performStep(column: keyof T & string, step: (draft: RecordDraft<T>) => Promise<unknown>): Promise<void> {
    return this.perform(async () => {
      if (!this.holdsFaults() && (await this.isCurrent([column]))) await step(this.draft()!);
    }, this.dataSetService.tableAlias);
  }

  /** One that was deleted elsewhere comes back for what the user has typed only. */
  private async isCurrent(columns: string[]): Promise<boolean> {
    const draft = this.draft();
    if (!draft) return false;
    const { uuid } = draft.record;
    const stored = await this.dataSetService.findOneLocalP({ uuid, deleted_at: null }, this.source?.joins);
    if (!stored) {
      if (!this.hasInput()) this.show(null);
      return this.hasInput();
    }
    const isCurrent = !this.follow(stored, columns);
    // "Save" is offered for what was typed.
    if (!isCurrent && this.hasInput()) this.edit();
    return isCurrent;
  }

  /** Whether one of these columns has changed; the user is told. */
  private follow(stored: T, columns: string[]): boolean {
    const changed = this.draft()?.follow(stored, this.followed) ?? [];
    this.redraw();
    const isOutdated = changed.some(name => columns.includes(name));
    if (isOutdated) this.utility.presentI18nToast('common.changedMeanwhile', 'warning');
    return isOutdated;
  }

  /** What the user has chosen by hand of what is followed. */
  private chosen(): string[] {
    return Object.keys(this.edits()).filter(name => (this.followed as string[]).includes(name));
  }

  private edits(): object {
    return this.draft()?.changes(this.dataSetService.getTableColumns()) ?? {};
  }

  private hasInput(): boolean {
    return Object.keys(this.edits()).length > 0;
  }

  /** Work on a record that was deleted elsewhere would be lost, or bring it back. */
  protected async readRecord(): Promise<T | null> {
    if (!this.route || !this.source) return null;
    const record = await readRecord(this.route, this.source, this.dataSetService);
    return record?.deleted_at ? null : record;
  }

  /** A heading with the record's number behind it. */
  titled(name: string): string {
    return this.record?.id ? `${name} (${this.record.paddedId})` : name;
  }

  protected validate(record: T): boolean {
    return this.dataSetService.validate?.(record) ?? true;
  }

  /** Columns that follow from others. */
  protected beforeSave(_record: T): void {}

  /** A record that must not be stored without others is stored with them in one step. */
  protected async storeDraft(draft: RecordDraft<T>): Promise<void> {
    await draft.save(this.dataSetService, this.writer);
    await this.saveRelated(draft.record);
  }

  /** Records of other tables that the page edits too. */
  protected async saveRelated(_record: T): Promise<void> {}

  /** What the user can change here and would lose with the page. */
  protected entered(): unknown {
    return this.edits();
  }

  /** What the page shows must not be replaced, nor what was typed for a step that did not take place. */
  protected isBeingEdited(): boolean {
    return !!this.draft() && (this.editableMode() || this.hasInput());
  }
}
