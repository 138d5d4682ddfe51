import { Component, effect, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';

const drawings = new Map<string, Node>();

function draw(icon: string): Node {
  if (!drawings.has(icon)) {
    const svg = new DOMParser().parseFromString(icon.slice(icon.indexOf('<')), 'image/svg+xml');
    drawings.set(icon, svg.documentElement);
  }
  return document.importNode(drawings.get(icon)!, true);
}

/** One of Ionic's icons in a row of a list: `<app-icon [icon]="icons.call" />`. Ionic's own element takes ten times as long to draw. */
@Component({
  selector: 'app-icon',
  template: '',
  host: { 'aria-hidden': 'true' },
  encapsulation: ViewEncapsulation.None,
  styles: `
    app-icon {
      display: inline-block;
      flex: none;
      width: 1em;
      height: 1em;
      fill: currentColor;
      stroke: currentColor;
    }

    app-icon > svg {
      display: block;
    }

    app-icon .ionicon-fill-none {
      fill: none;
    }

    app-icon .ionicon-stroke-width {
      stroke-width: 32px;
    }
  `,
})
export class IconComponent {
  readonly icon = input.required<string>();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    effect(() => nativeElement.replaceChildren(draw(this.icon())));
  }
}
