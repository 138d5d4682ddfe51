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
  /** The job queue, where changes go to the server at once. */
  protected readonly writer?: RecordWriter<T>;

  readonly editableMode = signal(false);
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
    if (this.isBeingEdited()) return;
    const record = await this.readRecord();
    if (!this.isBeingEdited()) this.show(record);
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
    if (!draft || this.isBusy()) return;
    if (!this.validate(draft.record)) {
      if (this.messages.invalid) this.tellMissing(this.messages.invalid);
      return;
    }
    await this.perform(async () => {
      this.beforeSave(draft.record);
      await this.storeDraft(draft);
      this.editableMode.set(false);
      this.input.isStored();
      if (this.messages.saved) this.utility.presentI18nToast(this.messages.saved, 'success');
      if (this.savedEvent) this.events.publish(this.savedEvent, draft.record);
    });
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
    return this.draft()?.changes(this.dataSetService.getTableColumns()) ?? {};
  }

  /** What the page shows must not be replaced. */
  protected isBeingEdited(): boolean {
    return this.editableMode() && !!this.draft();
  }
}
