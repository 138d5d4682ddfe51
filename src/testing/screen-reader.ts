import type { ComponentFixture } from '@angular/core/testing';

type Control = HTMLElement & { disabled?: boolean };
type Field = HTMLElement & { label?: string; placeholder?: string; value?: unknown; checked?: boolean };

const FIELDS =
  'ion-input, ion-textarea, ion-searchbar, ion-select, ion-checkbox, ion-toggle, ion-datetime, input, select, textarea';
const CONTROLS = 'ion-button, ion-item, button';
const QUIET_TURNS = 3;

const nextTurn = () => new Promise(resolve => setTimeout(resolve));
const plain = (text?: string | null) => (text ?? '').replace(/\s+/g, ' ').trim();

/** Texts of neighbouring elements are words of their own, as they are on the screen. */
function textOf(element: Element): string {
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const texts: string[] = [];
  while (walker.nextNode()) {
    if (walker.currentNode.parentElement?.localName !== 'style') texts.push(walker.currentNode.nodeValue!);
  }
  return plain(texts.join(' '));
}

/** Ionic hands its buttons' names on to the elements inside. */
const spokenNameOf = (element: Element): string | null | undefined =>
  element.ariaLabel ?? element.shadowRoot?.querySelector('[aria-label]')?.ariaLabel;

/** The smallest elements that hold the text. */
function holdersOf(text: string, element: Element): Element[] {
  if (!textOf(element).includes(text)) return [];
  const inner = [...element.children].flatMap(child => holdersOf(text, child));
  return inner.length ? inner : [element];
}

/** Lists ask for their next rows when their end comes into sight. */
class TestIntersectionObserver {
  static readonly watching = new Set<TestIntersectionObserver>();
  constructor(readonly notify: (entries: { isIntersecting: boolean }[]) => void) {}
  observe = () => void TestIntersectionObserver.watching.add(this);
  unobserve = () => this.disconnect();
  disconnect = () => void TestIntersectionObserver.watching.delete(this);
}

/** Nothing has a size. */
class TestResizeObserver {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
}

/** Reads and works a drawn screen by what its user sees. */
export class ScreenReader<T> {
  /** Ionic moves the popovers that stand in a screen's own template to the end of the document. */
  readonly element = document.body;
  /** Hashes are made on another thread, which may take longer than some turns of this one. */
  private readonly hashing = vi.spyOn(crypto.subtle, 'digest');

  constructor(private readonly fixture: ComponentFixture<T>) {
    vi.stubGlobal('IntersectionObserver', TestIntersectionObserver);
    vi.stubGlobal('ResizeObserver', TestResizeObserver);
    Element.prototype.scrollIntoView = () => undefined;
    // Charts stay blank; the words beside them say the same.
    vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null);
  }

  text(selector?: string): string {
    return selector ? this.texts(selector).join(' ') : textOf(this.element);
  }

  texts(selector: string): string[] {
    return [...this.element.querySelectorAll(selector)].map(textOf);
  }

  /** Taps what bears the text, whole if there is such, or the name that screen readers say. */
  async tap(text: string): Promise<void> {
    const holders = holdersOf(text, this.element);
    const labelled = [...this.element.querySelectorAll(`[aria-label], ${CONTROLS}`)].find(
      element => spokenNameOf(element) === text,
    );
    const found = holders.find(element => textOf(element) === text) ?? labelled ?? holders[0];
    if (!found) throw new Error(`Nothing to tap reads "${text}" in: ${this.text()}`);
    const control: Control = found.closest<HTMLElement>(CONTROLS) ?? (found as HTMLElement);
    if (control.disabled) throw new Error(`"${text}" is disabled`);
    control.click();
    await this.settle();
  }

  /**
   * Types into a field, chooses its value or, with a yes or no, ticks it. The field goes by its label, its placeholder
   * or the name that screen readers say.
   */
  async fill(label: string, value: unknown): Promise<void> {
    const field = this.field(label) ?? (await this.openWheels(label));
    const popover = field.closest('ion-popover');
    if (typeof value === 'boolean') field.checked = value;
    else field.value = value;
    for (const name of ['ionInput', 'input', 'ionChange', 'change']) {
      field.dispatchEvent(new CustomEvent(name, { bubbles: true, detail: { value, checked: value } }));
    }
    await popover?.dismiss();
    await this.settle();
  }

  field(label: string): Field | undefined {
    return [...this.element.querySelectorAll<Field>(FIELDS)].find(field =>
      [field.label, field.placeholder, field.ariaLabel, field.textContent].some(name => plain(name) === label),
    );
  }

  async scrollToEnd(): Promise<void> {
    for (const observer of [...TestIntersectionObserver.watching]) observer.notify([{ isIntersecting: true }]);
    await this.settle();
  }

  /** Until nothing moves: reads of the database and what follows from them are done. */
  async settle(): Promise<void> {
    let shown = '';
    for (let quiet = 0; quiet < QUIET_TURNS; quiet++) {
      await nextTurn();
      await this.fixture.whenStable();
      const hashes = this.hashing.mock.results;
      await Promise.allSettled(hashes.map(({ value }) => value));
      const now = `${hashes.length} ${this.element.innerHTML}`;
      if (now !== shown) quiet = 0;
      shown = now;
    }
  }

  private async openWheels(label: string): Promise<Field> {
    await this.tap(label);
    const wheels = this.element.querySelector<Field>('ion-datetime');
    if (!wheels) throw new Error(`No field "${label}" in: ${this.text()}`);
    return wheels;
  }
}
