const LINES = { underline: 'u', 'line-through': 's' };

/**
 * Angular's sanitiser drops all styles. What the editor says with them (underlined, struck out, aligned) is said here
 * with elements and attributes that it lets through.
 */
export function withoutStyles(html: string | null | undefined): string {
  if (!html?.includes('style')) return html ?? '';
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const element of body.querySelectorAll<HTMLElement>('[style]')) {
    const { textAlign, textDecoration, textDecorationLine } = element.style;
    if (textAlign) element.setAttribute('align', textAlign);
    for (const [line, name] of Object.entries(LINES)) {
      if (!(textDecorationLine || textDecoration).includes(line)) continue;
      const wrapper = document.createElement(name);
      wrapper.append(...element.childNodes);
      element.append(wrapper);
    }
  }
  return body.innerHTML;
}
