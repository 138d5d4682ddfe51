/** The height at which a list that goes on ends amid a row, so that nobody takes it for whole. */
export function heightToHalfRow(rows: number[], room: number): number {
  let above = 0;
  let height = room;
  for (const row of rows) {
    if (above + row / 2 > room) return height;
    height = above + row / 2;
    above += row;
  }
  return room;
}

/** For the choices of an alert, once Ionic has laid them out. */
export function showThatChoicesGoOn({ target }: Event): void {
  requestAnimationFrame(() => {
    const list = (target as HTMLElement).querySelector<HTMLElement>('.alert-checkbox-group, .alert-radio-group');
    if (!list || list.scrollHeight <= list.clientHeight) return;
    const rows = [...list.children].map(row => (row as HTMLElement).offsetHeight);
    list.style.height = `${heightToHalfRow(rows, list.clientHeight)}px`;
  });
}
