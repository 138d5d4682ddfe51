/** Of several overlapping loads only the newest may fill the screen. */
export class LatestLoad {
  private newest = 0;

  /** The answer tells, at any later time, whether the load begun here is still the newest. */
  begin(): () => boolean {
    const load = ++this.newest;
    return () => load === this.newest;
  }

  cancel(): void {
    this.newest++;
  }
}
