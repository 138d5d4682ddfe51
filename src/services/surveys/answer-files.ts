import { parseJson } from '../../core/json';
import type { Attachment } from '../../data/entities/tasks';

type File = Pick<Attachment, 'uuid' | 'remote_uuid'>;

/** Files that an answer names though they never came to this device: they stay a part of it. */
export function filesElsewhere(answer: string | null, here: File[]): string[] {
  const known = new Set(here.flatMap(({ uuid, remote_uuid }) => [uuid, remote_uuid]));
  const named = parseJson<unknown>(answer, []);
  return (Array.isArray(named) ? named : []).filter(name => typeof name === 'string' && !known.has(name));
}

/** The answer as the server knows it. The files on this device include the deleted ones. */
export const namesOfFiles = (answer: string | null, here: (File & Pick<Attachment, 'deleted_at'>)[]): string =>
  JSON.stringify([
    ...filesElsewhere(answer, here),
    ...here.filter(({ deleted_at }) => !deleted_at).map(({ remote_uuid }) => remote_uuid),
  ]);
