/*
 * Turns a one-finger touch on its host into a step back or forward. The start of the touch is
 * remembered and compared with its end; nothing is emitted while the finger moves.
 */
import { Directive, output } from '@angular/core';

const SWIPE_PX = 60;

/** `<div (swipe)="page($event)">`: a finger drawn to the right goes back (-1), to the left forward (1). */
@Directive({
  selector: '[swipe]',
  host: { '(touchstart)': 'onTouchStart($event)', '(touchend)': 'onTouchEnd($event)' },
})
export class SwipeDirective {
  readonly swipe = output<-1 | 1>();
  private touchedAt?: Touch;

  onTouchStart({ touches }: TouchEvent): void {
    // A second finger starts another touch event, now with two touches, and clears the start, so
    // that a pinch does not count as a swipe.
    this.touchedAt = touches.length === 1 ? touches[0] : undefined;
  }

  onTouchEnd({ changedTouches: [end] }: TouchEvent): void {
    if (!this.touchedAt) return;
    const [x, y] = [end.clientX - this.touchedAt.clientX, end.clientY - this.touchedAt.clientY];
    // Far enough, and more than twice as wide as high, so that scrolling does not turn pages. From
    // (200, 300) to (120, 320) x is -80 and y is 20: 80 exceeds both 60 and 40, so 1 is emitted.
    // With y at 50 it would have to exceed 100, and nothing happens.
    if (Math.abs(x) > SWIPE_PX && Math.abs(x) > 2 * Math.abs(y)) this.swipe.emit(x > 0 ? -1 : 1);
  }
}
