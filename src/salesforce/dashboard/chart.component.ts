import { afterRenderEffect, Component, DestroyRef, type ElementRef, inject, input, viewChild } from '@angular/core';
import type { Chart, ChartConfiguration } from 'chart.js';

/**
 * A drawing that fills its box: `<app-chart [config]="config()" />`. Words or a table beside it say the same. What draws
 * it loads with the first one.
 */
@Component({
  selector: 'app-chart',
  template: '<canvas #canvas aria-hidden="true"></canvas>',
  styles: `
    :host {
      display: block;
      position: relative;
      min-width: 0;
      min-height: 0;
    }
  `,
})
export class ChartComponent {
  readonly config = input.required<ChartConfiguration>();

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private isGone = false;
  private chart?: Chart;

  constructor() {
    afterRenderEffect(() => void this.draw(this.config()));
    inject(DestroyRef).onDestroy(() => {
      this.isGone = true;
      this.chart?.destroy();
    });
  }

  private async draw(config: ChartConfiguration): Promise<void> {
    const { Chart } = await import('./chart-kit');
    if (this.isGone || config !== this.config()) return;
    this.chart?.destroy();
    this.chart = new Chart(this.canvas().nativeElement, config);
  }
}
