import { utcNow } from '../../core/dates';
import { parseJson } from '../../core/json';
import type { Attachment, AttachmentMetadata } from '../../data/entities/tasks';
import type { Writable } from '../../data/local-model.service';
import { syncedStamp } from '../../data/row-stamps';
import type { Row } from '../../sync/remote-resource';
import { included, uniqueBy } from '../common/included';

export const EVERYTHING = '*';

export interface RelationSettings {
  apiIncludes: readonly string[];
  relatedObjectProperty: string | null;
}

export function relatedUuid(record: Row, { apiIncludes, relatedObjectProperty }: RelationSettings): string | null {
  const [relation] = apiIncludes;
  const related = relation ? included<{ uuid: string }>(record, relation)[0]?.uuid : null;
  const named = !relation && relatedObjectProperty ? record[relatedObjectProperty] : record['related_model_uuid'];
  return related ?? (named as string | null | undefined) ?? null;
}

/** The record that the device keeps of a server copy, without its file. */
export function toLocalRecord(record: Row, related_model_uuid: string): Writable<Attachment> {
  return {
    ...record,
    uuid: crypto.randomUUID(),
    remote_uuid: record.uuid,
    related_model_uuid,
    file_path: null,
    metadata: parseJson<AttachmentMetadata | null>(record['meta'], null),
    synced_at: syncedStamp(utcNow(), record['updated_at'] as string | null),
  } as Writable<Attachment>;
}

/** New server copies that belong to a record whose files may come to the device. */
export function chooseNew(
  records: Row[],
  localAttachments: Pick<Attachment, 'remote_uuid'>[],
  whitelist: string[],
  settings: RelationSettings,
): Writable<Attachment>[] {
  const known = new Set(localAttachments.map(row => row.remote_uuid));
  const allowed = new Set(whitelist);
  return uniqueBy(records, 'uuid').flatMap(record => {
    const related = relatedUuid(record, settings);
    const isWanted = !!related && (whitelist[0] === EVERYTHING || allowed.has(related));
    return isWanted && !known.has(record.uuid) ? [toLocalRecord(record, related)] : [];
  });
}
