const KEPT =
  'p,div,h1,h2,h3,h4,h5,h6,ul,ol,li,dl,dt,dd,table,caption,thead,tbody,tfoot,tr,th,td,b,strong,i,em,u,s,strike,del,sub,sup,a[href],br,hr,pre,blockquote';
const DROPPED =
  'head,title,style,script,xml,img,picture,svg,canvas,video,audio,iframe,frame,object,embed,button,select,textarea,template';
/** Comments of Word's reviewers, and what they have struck out. */
const REVIEW = '.MsoCommentReference,[style*="mso-element:comment"],del[cite],.msoDel';
/** Without them, the words of what they hold would run together. */
const BLOCKS =
  'address,article,aside,center,details,fieldset,figcaption,figure,footer,header,legend,main,nav,section,summary';
const ATTRIBUTES = ['colspan', 'rowspan', 'start'];
const WEB_ADDRESS = /^(https?|mailto|tel):/i;
const LIST_LEVEL = /mso-list:[^;]*\blevel(\d)/i;
const NUMBER = /^[^\p{L}\p{N}]?[\p{L}\p{N}]+[.)、．）]/u;

/** What texts may take over from other programs: paragraphs, headings, lists, tables and what is marked in them. */
export function cleanPasted(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const element of body.querySelectorAll(`${DROPPED},${REVIEW}`)) element.remove();
  makeLists(body);
  makeHeadings(body);
  readStyles(body);
  for (const element of body.querySelectorAll('*')) {
    if (element.matches(BLOCKS)) {
      rename(element, 'div');
      continue;
    }
    if (!element.matches(KEPT)) {
      element.replaceWith(...element.childNodes);
      continue;
    }
    for (const { name, value } of [...element.attributes]) {
      const isKept = name === 'href' ? WEB_ADDRESS.test(value) : ATTRIBUTES.includes(name);
      if (!isKept) element.removeAttribute(name);
    }
  }
  return body.innerHTML.replace(/<!--.*?-->/gs, '');
}

/** Some programs mark words with styles only, and wrap all that is copied in a `<b>` that is not bold. */
function readStyles(body: HTMLElement): void {
  for (const element of body.querySelectorAll<HTMLElement>('b[style],span[style],td[style]')) {
    const { fontStyle, fontWeight, textDecoration, textDecorationLine, verticalAlign } = element.style;
    if (element.localName === 'b') {
      if (['normal', '400'].includes(fontWeight)) element.replaceWith(...element.childNodes);
      continue;
    }
    const lines = textDecorationLine || textDecoration;
    const marks = {
      b: fontWeight === 'bold' || Number(fontWeight) >= 600,
      i: fontStyle === 'italic',
      u: lines.includes('underline'),
      s: lines.includes('line-through'),
      sup: verticalAlign === 'super',
      sub: verticalAlign === 'sub',
    };
    for (const [name, isMarked] of Object.entries(marks)) {
      if (!isMarked) continue;
      const mark = document.createElement(name);
      mark.append(...element.childNodes);
      element.append(mark);
    }
  }
}

/** Word in a browser writes headings as paragraphs. */
function makeHeadings(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll('p[role="heading"]')) {
    const level = Number(paragraph.getAttribute('aria-level'));
    if (level >= 1) rename(paragraph, `h${Math.min(level, 6)}`);
  }
}

function rename(element: Element, name: string): void {
  const renamed = document.createElement(name);
  renamed.append(...element.childNodes);
  element.replaceWith(renamed);
}

/** Word writes the entries of a list as paragraphs, each with its depth and its own bullet or number. */
function makeLists(body: HTMLElement): void {
  let open: HTMLElement[] = [];
  for (const paragraph of body.querySelectorAll('p[style*="mso-list"]')) {
    const level = Number(LIST_LEVEL.exec(paragraph.getAttribute('style')!)?.[1]);
    if (!level) continue;
    if (paragraph.previousElementSibling !== open[0]) open = [];
    const marker = paragraph.querySelector('[style*="mso-list:" i]');
    const label = marker?.textContent?.trim() ?? '';
    const kind = NUMBER.test(label) ? 'ol' : 'ul';
    marker?.remove();

    const depth = Math.min(level, open.length + 1);
    open.length = Math.min(open.length, open[depth - 1]?.localName === kind ? depth : depth - 1);
    if (open.length < depth) {
      const list = document.createElement(kind);
      // It may go on after a paragraph.
      if (kind === 'ol' && parseInt(label) > 1) list.setAttribute('start', String(parseInt(label)));
      const above = open.at(-1)?.lastElementChild;
      if (above) above.append(list);
      else paragraph.before(list);
      open.push(list);
    }
    const entry = document.createElement('li');
    entry.append(...paragraph.childNodes);
    open.at(-1)!.append(entry);
    paragraph.remove();
  }
}
