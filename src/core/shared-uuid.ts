/** The same on every device: two that make the record of one thing make one record, not two. */
export async function sharedUuid(...of: (string | number)[]): Promise<string> {
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(of.join('/')));
  const digits = Array.from(new Uint8Array(hash), byte => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-8$3-8$4-$5');
}
