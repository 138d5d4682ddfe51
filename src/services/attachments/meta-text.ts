import { parseJson } from '../../core/json';
import { Attachment } from '../../data/entities/tasks';

/** The server sends a list, one object, or the text that the device itself has stored. */
export function metaText({ meta }: { meta?: unknown; uuid?: string }): { meta?: string | null } {
  if (meta === undefined) return {};
  const attachment = new Attachment();
  attachment.metadata = parseJson<Attachment['metadata'] | string | null>(meta, meta as string | null);
  return { meta: attachment.meta };
}
