const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const escapeHtml = (text: string): string => text.replace(/[&<>"']/g, character => ENTITIES[character]);

/** What is filled into a text of the app comes from users and servers; only the app's own marks are HTML. */
export const escapeParams = (params: Record<string, unknown> = {}): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(params).map(([name, value]) => [name, value == null ? value : escapeHtml(String(value))]),
  );
