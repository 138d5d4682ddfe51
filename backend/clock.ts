/** The server's own idea of the time: tests may move it away from the device's. */
export class Clock {
  offset = 0;

  date(): Date {
    return new Date(Date.now() + this.offset);
  }

  now(): string {
    return utcText(this.date());
  }
}

export const utcText = (date: Date): string => date.toISOString().slice(0, 19).replace('T', ' ');
