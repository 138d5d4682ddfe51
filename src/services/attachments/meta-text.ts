import { parseJson } from '../../core/json';
import { changedByUser } from '../../data/local-edits';
import { Attachment } from '../../data/entities/tasks';

/** The server sends a list, one object, or the text that the device itself has stored. */
export function metaText({ meta }: { meta?: unknown; uuid?: string }): { meta?: string | null } {
  if (meta === undefined) return {};
  const attachment = new Attachment();
  attachment.metadata = parseJson<Attachment['metadata'] | string | null>(meta, meta as string | null);
  return { meta: attachment.meta };
}

const partsOf = (meta: unknown): object => Object.assign({}, ...[parseJson<object>(meta, {})].flat());

/** Of each part, such as the caption, what the user has changed stays; the others are the server's. */
export function mergeMeta(before: unknown, mine: unknown, theirs: unknown): string {
  const [old, own, others] = [before, mine, theirs].map(partsOf);
  const merged = { ...own, ...others, ...changedByUser(own, old) };
  return JSON.stringify(Object.entries(merged).map(([name, value]) => ({ [name]: value })));
}
