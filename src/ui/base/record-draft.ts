import type { BaseModel } from '../../data/base.model';
import { isSame } from '../../data/local-edits';
import type { LocalModelService, Writable } from '../../data/local-model.service';
import { besideStoredNotes } from '../../data/merge-notes';

/** What the sync and the writer decide, never a form. */
const STAMPS = ['uuid', 'id', 'synced_at', 'created_at', 'updated_at', 'deleted_at'] as const;

/** Writes a record where the server must hear of it too, such as the job queue. */
export interface RecordWriter<T extends BaseModel> {
  update(service: LocalModelService<T>, uuid: string, changes: Writable<T>): Promise<T | undefined>;
  create(service: LocalModelService<T>, record: Writable<T>): Promise<T>;
}

/** For tables that go up with the next full sync. */
const onDevice: RecordWriter<never> = {
  update: (service, uuid, changes) => service.updateLocal(uuid, changes),
  create: (service, record) => service.upsertLocalP(record),
};

/**
 * A record that a form writes to. Saving stores only what was edited: everything else may have changed in the database
 * while the form was open, and must stay.
 */
export class RecordDraft<T extends BaseModel> {
  asRead: Readonly<Partial<T>>;

  constructor(readonly record: T) {
    this.asRead = { ...record };
  }

  /** The columns that differ from the record as it was read. */
  changes(columns: string[]): Writable<T> {
    const edited = (columns as (keyof T)[]).filter(
      name => !(STAMPS as readonly PropertyKey[]).includes(name) && this.record[name] !== this.asRead[name],
    );
    return this.pick(edited);
  }

  hasChanges(columns: string[]): boolean {
    return Object.keys(this.changes(columns)).length > 0;
  }

  /** What another road has stored meanwhile is no edit of the form. */
  accept(stored: Partial<T>): void {
    Object.assign(this.record, stored);
    Object.assign(this.asRead, stored);
  }

  /** Takes over what others have changed of these, whatever the form has made of them. Answers their names. */
  follow(stored: T, names: (keyof T & string)[]): string[] {
    const changed = names.filter(name => !isSame(stored[name], this.asRead[name]));
    this.accept(Object.fromEntries(changed.map(name => [name, stored[name]])) as Partial<T>);
    return changed;
  }

  /** `saved` names the columns, where not all edits are to be stored yet. */
  async save(
    service: LocalModelService<T>,
    writer: RecordWriter<T> = onDevice as unknown as RecordWriter<T>,
    saved = service.getTableColumns(),
  ): Promise<T> {
    const { record } = this;
    const known = record.uuid ? await service.findOneLocalP({ uuid: record.uuid }) : null;
    const edited = this.changes(saved);
    const changes = known ? besideStoredNotes<T>(edited as Partial<T>, this.asRead, known) : edited;
    let stored: T | undefined;
    if (known && !Object.keys(changes).length) return record;
    if (known) {
      // A sync may have hidden it while the form was open: what was typed must not vanish with it.
      const isHidden = known.deleted_at && !record.deleted_at;
      const shown = { ...changes, ...(isHidden && { deleted_at: null }) } as Writable<T>;
      stored = await writer.update(service, record.uuid, shown);
    }
    stored ??= await writer.create(service, this.asNew(service.getTableColumns()));
    Object.assign(record, changes, Object.fromEntries(STAMPS.map(name => [name, stored[name]])));
    this.asRead = { ...this.asRead, ...changes };
    return record;
  }

  /** A row that the server has deleted meanwhile is entered anew rather than lost. */
  private asNew(columns: string[]): Writable<T> {
    const own = columns.filter(name => name === 'uuid' || !(STAMPS as readonly string[]).includes(name));
    return this.pick(own.filter(name => this.record[name as keyof T] !== undefined) as (keyof T)[]);
  }

  private pick(names: (keyof T)[]): Writable<T> {
    return Object.fromEntries(names.map(name => [name, this.record[name] ?? null])) as Writable<T>;
  }
}
