/** Repeatable random values: the same name gives the same row of values on every machine. */
export class Random {
  /**
   * Every draw moves this 32-bit state on, so values depend on the order and number of calls: one
   * extra draw shifts all that follow.
   */
  private state: number;

  constructor(name: string) {
    this.state = hash(name);
  }

  /** At least 0, below 1. */
  next(): number {
    return this.bits() / 0x1_0000_0000;
  }

  /** A whole number, both bounds included. */
  int(from: number, to: number): number {
    // The added 1 makes `to` reachable: for int(1, 3) a draw of 0.9 gives 1 + floor(2.7) = 3.
    return from + Math.floor(this.next() * (to - from + 1));
  }

  /** Near the middle more often than at the bounds. */
  near(middle: number, spread: number): number {
    // Three draws add up to 0 to 3, so the result stays within 1.5 times the spread: near(10, 2)
    // lies between 7 and 13.
    return middle + (this.next() + this.next() + this.next() - 1.5) * spread;
  }

  chance(share: number): boolean {
    return this.next() < share;
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.next() * list.length)]!;
  }

  /** Picks by the weight that leads each entry. */
  weighted<T>(list: readonly (readonly [number, T])[]): T {
    // With weights 3 and 1 a draw of 0.8 gives 3.2; taking off 3 leaves 0.2, taking off 1 goes
    // below zero, so the second entry wins.
    let left = this.next() * list.reduce((sum, [weight]) => sum + weight, 0);
    for (const [weight, value] of list) {
      left -= weight;
      if (left < 0) return value;
    }
    // Reached if rounding leaves a remainder of zero or more after the last weight.
    return list[list.length - 1]![1];
  }

  sample<T>(list: readonly T[], count: number): T[] {
    const rest = [...list];
    const chosen: T[] = [];
    // Without repeats; a count above the length returns the whole list in random order.
    while (chosen.length < count && rest.length) {
      const at = this.int(0, rest.length - 1);
      chosen.push(rest[at]!);
      // The last item fills the gap, in the copy, so the caller's list keeps its order.
      rest[at] = rest[rest.length - 1]!;
      rest.pop();
    }
    return chosen;
  }

  digits(count: number): string {
    let text = String(this.int(1, 9));
    while (text.length < count) text += this.int(0, 9);
    return text;
  }

  uuid(): string {
    const a = hex(this.bits());
    const b = hex(this.bits());
    const c = hex(this.bits());
    const variant = '89ab'[this.bits() & 3];
    return `${a}-${b.slice(0, 4)}-4${b.slice(5)}-${variant}${c.slice(1, 4)}-${c.slice(4)}${hex(this.bits())}`;
  }

  private bits(): number {
    this.state = (this.state + 0x6d2b79f5) | 0;
    let value = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value;
    return (value ^ (value >>> 14)) >>> 0;
  }
}

export function hash(text: string): number {
  let value = 0x811c9dc5;
  for (let at = 0; at < text.length; at++) value = Math.imul(value ^ text.charCodeAt(at), 0x01000193);
  return value >>> 0;
}

/**
 * The slices in uuid() count on exactly eight digits, hence the padding.
 */
const hex = (bits: number) => bits.toString(16).padStart(8, '0');
