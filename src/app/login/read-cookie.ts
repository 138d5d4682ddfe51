/** The value of one cookie in a page's cookie text. */
export function readCookie(text: string, name: string): string | undefined {
  const pair = text.split(/;\s*/).find(entry => entry.startsWith(`${name}=`));
  return pair?.slice(name.length + 1);
}
