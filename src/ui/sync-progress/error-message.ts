import { parseJson } from '../../core/json';

const TAGS = /<[/!]?[a-z][^<>]*>/gi;

const hasTags = (text: unknown): text is string => typeof text === 'string' && text.search(TAGS) >= 0;
const withoutTags = (html: string): string => html.replace(TAGS, ' ').trim();

/** What a failed job has to say: servers answer with a web page, a JSON text or nothing at all. */
export function parseErrorMessage({ error, message }: { error?: unknown; message?: string } = {}): string | undefined {
  if (hasTags(error)) return withoutTags(error);
  if (hasTags(message)) return withoutTags(message);
  const answer = typeof error === 'string' ? parseJson<{ message?: string } | null>(error, null) : null;
  return answer ? answer.message : message;
}
