/*
 * Times how long a screen takes from a tap to its drawn content. The table gives each part of the
 * app its screens, each with the taps that lead there; measureScreens starts every opening from
 * the Settings page with no dialog open, and keeps the time of the last tap. Playwright sends
 * tapAndWatch and closeDialogs to the browser as source text, so they can use nothing from this
 * module except what is passed as an argument. A tap that finds no element or changes nothing
 * throws, which ends the whole measurement.
 */
import type { Page } from 'playwright-core';

/** An element of the page or dialog in front or the menu's entry of that name, to tap; or a term to search for. */
type Target = string | { entry: string } | { term: string };

export type Part = 'sfa' | 'crm' | 'specifications';

interface Screen {
  name: string;
  /** The last tap is the measured one. */
  taps: Target[];
}

/**
 * The first opening is reported by itself; the other three give the median.
 */
const OPENINGS = 4;

const menu = (entry: string): Target => ({ entry });
/**
 * Places count from 1, as nth-child does, so tab(2) is the second tab.
 */
const tab = (place: number): Target => `[role=tab]:nth-child(${place})`;
const row = 'app-list-rows .row:nth-of-type(2) ion-item';
const visit = 'app-visit-card button';
const addStores = 'app-ordered-stores .actions ion-button:last-child';

/**
 * For screens that the menu opens directly. The name serves both as the label in the results and
 * as the text to find in the menu, so it must equal the entry's text exactly.
 */
const entries = (...names: string[]): Screen[] => names.map(name => ({ name, taps: [menu(name)] }));

/**
 * The way into a specification. Screens further in spread it and add their own taps, so 'Building
 * parts' goes through the menu entry, the card and the second tab, and only the tab is timed.
 */
const specification = [menu('Specification Management'), 'ion-card'];
const tabOfBuilding = (place: number): Target => `tabs nav button:nth-child(${place})`;
const surface = 'article .answers ion-button:first-child';

/**
 * Names must be unique within a part, because threeSlowest uses them as keys; two parts may share
 * one, as with 'Account'.
 */
const screens: Record<Part, Screen[]> = {
  sfa: [
    ...entries('Home', 'Visit Dashboard', 'Order Dashboard', 'Agenda', 'My Accounts', 'My Orders', 'My Visit Plans'),
    { name: 'Order Dashboard, next tab', taps: [menu('Order Dashboard'), tab(2)] },
    { name: 'Agenda, month', taps: [menu('Agenda'), 'ion-button.view'] },
    { name: 'My Orders, next tab', taps: [menu('My Orders'), tab(2)] },
    { name: 'My Visit Plans, next tab', taps: [menu('My Visit Plans'), tab(2)] },
    { name: 'Account', taps: [menu('My Accounts'), row] },
    { name: 'Order', taps: [menu('My Orders'), row] },
    { name: 'Visit plan', taps: [menu('My Visit Plans'), row] },
    { name: 'Visit', taps: [menu('Agenda'), visit] },
  ],
  crm: [
    ...entries('Dashboard', 'Activity Management', 'Account Management', 'Contacts', 'Opportunities'),
    { name: 'Activities, next month', taps: [menu('Activity Management'), '.period ion-button:last-child'] },
    { name: 'Account', taps: [menu('Account Management'), row] },
    { name: 'Visit', taps: [menu('Activity Management'), 'ion-segment-button:first-of-type', 'li button'] },
    ...entries('Store List', 'Visit planning', 'Visit execution', 'Visit Plan Templates', 'To Do', 'Retail Standard'),
    { name: 'Store', taps: [menu('Store List'), row] },
    { name: 'Stores out of plan', taps: [menu('Visit execution'), tab(2)] },
    { name: 'Store visit', taps: [menu('Visit execution'), row] },
    { name: 'Plan of stores', taps: [menu('Visit planning'), row] },
    {
      name: 'Plan of stores, next day',
      taps: [menu('Visit planning'), row, '.day:not([disabled]):not([aria-current])'],
    },
    { name: 'Plan template', taps: [menu('Visit Plan Templates'), row] },
    { name: 'Stores to add', taps: [menu('Visit Plan Templates'), row, addStores] },
    { name: 'Stores to add, search', taps: [menu('Visit Plan Templates'), row, addStores, { term: 'van' }] },
  ],
  specifications: [
    ...entries('Specification Management', 'Project Management'),
    { name: 'Specifications, search', taps: [menu('Specification Management'), { term: 'plex 2' }] },
    { name: 'Specification', taps: specification },
    { name: 'Building parts', taps: [...specification, tabOfBuilding(2)] },
    { name: 'Sections', taps: [...specification, tabOfBuilding(3)] },
    { name: 'Sections, search', taps: [...specification, tabOfBuilding(3), { term: 'variant 4' }] },
    { name: 'Sections of a group', taps: [...specification, tabOfBuilding(3), '[selected] .group ion-button'] },
    { name: 'Surfaces', taps: [...specification, tabOfBuilding(4)] },
    { name: 'Surface', taps: [...specification, tabOfBuilding(4), surface] },
    {
      name: 'Painting systems',
      taps: [...specification, tabOfBuilding(4), surface, '.system app-pick-field ion-item'],
    },
    { name: 'Photos', taps: [...specification, tabOfBuilding(4), 'article .answers ion-button:last-child'] },
    { name: 'Maintenance scheme', taps: [...specification, tabOfBuilding(5)] },
    { name: 'Condition', taps: [...specification, tabOfBuilding(6)] },
    { name: 'Condition of a base', taps: [...specification, tabOfBuilding(6), '.score'] },
    { name: 'Warranty', taps: [...specification, tabOfBuilding(7)] },
    { name: 'Reports', taps: [...specification, tabOfBuilding(8)] },
  ],
};

/**
 * Taps, waits until nothing changes any more, and answers when the last change of the page in front was drawn. A search
 * counts from the end of the pause after typing.
 */
async function tapAndWatch(target: Target): Promise<number> {
  // Both are in milliseconds and stand inside the function because it runs in the browser: QUIET
  // is how long nothing may be drawn after the last change, PATIENCE how long the first change may
  // take.
  const QUIET = 400;
  const PATIENCE = 5000;
  const shown = 'ion-router-outlet > .ion-page:not(.ion-page-hidden), ion-modal > .ion-page';
  const pages = () => [...document.querySelectorAll<HTMLElement>(shown)];
  // Searches from the last page in the document backwards, so an element in a dialog wins over one
  // on the page beneath, which is still found if the dialog has no match.
  const inFront = (selector: string) =>
    pages()
      .reverse()
      .map(page => page.querySelector<HTMLElement>(selector))
      .find(element => element);
  const find = () => {
    if (typeof target === 'string') return inFront(target);
    if ('term' in target) return inFront('ion-searchbar input');
    const items = [...document.querySelectorAll<HTMLElement>('ion-menu ion-item')];
    return items.find(item => item.textContent?.trim() === target.entry);
  };
  const tapped = find();
  if (!tapped) throw new Error(`Nothing to tap: ${JSON.stringify(target)}`);

  const isLoading = () => !!pages().at(-1)?.querySelector('app-loading')?.checkVisibility();
  let hasChanged = false;
  // Maps go on loading; what the page says is there before.
  const isContent = (node: Node) => {
    // A change of text reports the text node itself, which has no closest, so its parent is asked.
    // Changes within the menu don't count, or its own movement after a tap would pass for content.
    const element = node instanceof Element ? node : node.parentElement;
    return !!element?.closest('.ion-page:not(.ion-page-hidden)') && !element.closest('ion-menu, .leaflet-container');
  };
  const observer = new MutationObserver(changes => {
    hasChanged ||= changes.some(({ target }) => isContent(target));
  });
  // Watching starts before the tap, so that what the tap changes at once is seen too. Attributes
  // aren't watched: a mere change of class or style isn't content.
  observer.observe(document.body, { childList: true, characterData: true, subtree: true });

  // Kept from before the tap, because going back to a page that is still in the document may add
  // no nodes; the change of the page in front then counts as the change.
  let front = pages().at(-1);
  let start = performance.now();
  if (typeof target === 'object' && 'term' in target) {
    (tapped as HTMLInputElement).value = target.term;
    tapped.dispatchEvent(new InputEvent('input', { bubbles: true }));
    // The listener can be added after the input event because the search bar sends ionInput only
    // after its pause. Both the clock and the flag are set back at that moment, so what changed
    // during typing isn't counted.
    await new Promise<void>(resolve => {
      const onPause = () => {
        start = performance.now();
        hasChanged = false;
        resolve();
      };
      addEventListener('ionInput', onPause, { capture: true, once: true });
    });
  } else tapped.click();
  // As long as this equals start, nothing has been drawn; the choice of the wait and the error at
  // the end both rely on that.
  let drawn = start;
  await new Promise<void>(resolve => {
    const onFrame = () => {
      // While a page is still invisible nothing is recorded, but the flag stays set, so the change
      // counts in the first frame that shows it.
      if (!document.querySelector('.ion-page-invisible')) {
        const now = pages().at(-1);
        hasChanged ||= now !== front;
        front = now;
        if (hasChanged) {
          hasChanged = false;
          // Runs once the frame is drawn.
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = () => (drawn = performance.now());
          port2.postMessage(null);
        }
      }
      // An inline pointer-events of none is taken to mean that a page is still in transition, and
      // the watch goes on.
      const isMoving = pages().some(page => page.style.pointerEvents === 'none');
      // The waiting isn't part of the result: if the last change is drawn 180 ms after the start,
      // the loop runs until about 580 ms and the answer is 180. A visible loading sign keeps it
      // going beyond either limit.
      const wait = drawn === start ? PATIENCE : QUIET;
      if (isMoving || performance.now() - drawn < wait || isLoading()) requestAnimationFrame(onFrame);
      else resolve();
    };
    requestAnimationFrame(onFrame);
  });
  observer.disconnect();
  if (drawn === start) throw new Error(`Nothing changed after a tap on ${JSON.stringify(target)}`);
  return drawn - start;
}

async function closeDialogs(): Promise<void> {
  // The list from querySelectorAll is fixed, so dialogs that leave the document don't upset the
  // loop. Each is awaited, so that none is still closing at the next tap.
  for (const dialog of document.querySelectorAll('ion-modal')) await dialog.dismiss();
}

type Times = [name: string, ms: number][];

/** From each screen's tap to its drawn content: when it is opened first, and the median of later openings. */
export async function measureScreens(page: Page, part: Part): Promise<{ first: Times; later: Times }> {
  const first: Times = [];
  const later: Times = [];
  await page.waitForLoadState('networkidle');
  for (const { name, taps } of screens[part]) {
    const times: number[] = [];
    for (let opening = 0; opening < OPENINGS; opening++) {
      await page.evaluate(closeDialogs);
      // Going elsewhere first makes sure that the first tap of the screen changes something;
      // tapping the entry of the page already in front would end in an error. Its own time is
      // dropped.
      await page.evaluate(tapAndWatch, menu('Settings'));
      let time = 0;
      // Each tap overwrites the time of the one before, so only the last remains.
      for (const target of taps) time = await page.evaluate(tapAndWatch, target);
      times.push(time);
    }
    first.push([name, times[0]!]);
    // With the times 900, 300, 250 and 280, the first is 900 and the later ones sort to 250, 280,
    // 300, of which index 1 gives 280.
    later.push([name, times.slice(1).sort((a, b) => a - b)[(OPENINGS - 1) >> 1]!]);
  }
  return { first, later };
}

/**
 * Sorts a copy, slowest first, so the caller's list keeps its order. Fewer than three times simply
 * give fewer entries.
 */
export const threeSlowest = (times: Times): Record<string, number> =>
  Object.fromEntries(
    times
      .toSorted(([, a], [, b]) => b - a)
      .slice(0, 3)
      .map(([name, ms]) => [name, Math.round(ms)]),
  );
