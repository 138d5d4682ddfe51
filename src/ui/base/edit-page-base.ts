import { signal } from '@angular/core';
import type { BaseModel } from '../../data/base.model';
import type { LocalModelService } from '../../data/local-model.service';
import { BasePage } from './base-page';
import { RecordDraft, type RecordWriter } from './record-draft';

/** Translation keys of the messages after "Save". */
export interface SaveMessages {
  invalid: string;
  saved: string;
}

type EditedService<T extends BaseModel> = LocalModelService<T> & { validate?(record: T): boolean };

/**
 * A page that shows one record and lets the user edit it. A page declares its service, its messages and how a record is
 * read; its template binds fields to `record()` inside `[formMode]="editableMode()"`.
 */
export abstract class EditPageBase<T extends BaseModel> extends BasePage {
  protected abstract readonly dataSetService: EditedService<T>;
  protected abstract readonly messages: SaveMessages;
  /** Published with the record after each save. */
  protected readonly savedEvent?: string;
  /** Where changes go to the server at once. */
  protected readonly writer?: RecordWriter;

  readonly editableMode = signal(false);
  readonly isSaving = signal(false);
  readonly draft = signal<RecordDraft<T> | null>(null);

  /** The record to show; null when there is none (any more). */
  protected abstract readRecord(): Promise<T | null>;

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
    if (!this.isBeingEdited()) this.draft.set(record && new RecordDraft(record));
  }

  edit(): void {
    this.editableMode.set(true);
  }

  async save(): Promise<void> {
    const draft = this.draft();
    if (!draft || this.isSaving()) return;
    if (!this.validate(draft.record)) {
      this.utility.presentI18nToast(this.messages.invalid, 'danger');
      return;
    }
    this.isSaving.set(true);
    try {
      this.beforeSave(draft.record);
      await draft.save(this.dataSetService, this.writer);
      this.editableMode.set(false);
      this.utility.presentI18nToast(this.messages.saved, 'success');
      if (this.savedEvent) this.events.publish(this.savedEvent, draft.record);
    } finally {
      this.isSaving.set(false);
    }
  }

  protected validate(record: T): boolean {
    return this.dataSetService.validate?.(record) ?? true;
  }

  /** Columns that follow from others. */
  protected beforeSave(_record: T): void {}

  private isBeingEdited(): boolean {
    return this.editableMode() && !!this.draft();
  }
}
