/** The editor's own English texts, and the keys under which the app has them. */
const KEYS: Record<string, string> = {
  Undo: 'undo',
  Redo: 'redo',
  Bold: 'bold',
  Italic: 'italic',
  Underline: 'underline',
  Strikethrough: 'strikethrough',
  'Align left': 'alignLeft',
  'Align center': 'alignCenter',
  'Align right': 'alignRight',
  Justify: 'justify',
  'Bullet list': 'bulletList',
  'Numbered list': 'numberedList',
  'Clear formatting': 'clearFormatting',
  Blocks: 'blocks',
  Paragraph: 'paragraph',
  Preformatted: 'preformatted',
  'Reveal or hide additional toolbar items': 'more',
};

export function editorTexts(translate: (key: string, params?: object) => string): Record<string, string> {
  const texts = Object.entries(KEYS).map(([english, key]) => [english, translate(`editor.${key}`)]);
  const heading = translate('editor.heading');
  const headings = [1, 2, 3, 4, 5, 6].map(level => [`Heading ${level}`, `${heading} ${level}`]);
  return Object.fromEntries([...texts, ...headings, ['{0} words', translate('editor.words', { count: '{0}' })]]);
}
