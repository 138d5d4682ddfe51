import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { ChartConfiguration } from 'chart.js';
import dayjs from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { DATE_FORMAT } from '../../core/dates';
import { ChartComponent } from '../../salesforce/dashboard/chart.component';
import { FigureListComponent } from '../../salesforce/dashboard/figure-list.component';
import { VisitService } from '../../services/visits/visit.service';
import { LatestLoad } from '../../ui/base/latest-load';
import { CardComponent } from '../../ui/card/card.component';
import { visitFigures } from './visit-figures';

const TEXTS = 'dashboard.widgets.visitsOverview.';

/** How many visits are done of those planned for today, this week and this month. */
@Component({
  selector: 'app-visits-overview',
  imports: [CardComponent, ChartComponent, FigureListComponent, TranslatePipe],
  template: `
    <app-card [title]="'dashboard.widgets.visitsOverview.title' | translate">
      <div class="today">
        @if (visits().day.totalAmount) {
          <app-chart [config]="chart()" />
        }
        <p>
          <strong>{{ 'dashboard.widgets.visitsOverview.target' | translate }}: {{ visits().day.totalAmount }}</strong>
          <strong>{{ 'dashboard.widgets.visitsOverview.visited' | translate }}: {{ visits().day.complete }}</strong>
        </p>
      </div>
      <app-figure-list [figures]="figures()" />
    </app-card>
  `,
  styles: `
    .today {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--app-space-4);
      padding: var(--app-space-2) var(--app-space-4);
    }

    app-chart {
      flex: none;
      width: 7rem;
      height: 7rem;
    }

    app-figure-list {
      --app-figure-width: 14ch;
    }

    p {
      display: flex;
      flex-direction: column;
      gap: var(--app-space-2);
      margin: 0;
      font-size: var(--app-text-heading);
    }
  `,
})
export class VisitsOverviewComponent {
  /** A new time counts anew. */
  readonly at = input.required<Date>();
  readonly visits = signal(visitFigures([], [], ''));
  readonly figures = computed(() => {
    const { week, month } = this.visits();
    return [
      { label: `${TEXTS}visitedWeek`, value: week.complete },
      { label: `${TEXTS}visitedMonth`, value: month.complete },
      { label: `${TEXTS}targetWeek`, value: week.totalAmount },
      { label: `${TEXTS}targetMonth`, value: month.totalAmount },
    ];
  });
  readonly chart = computed<ChartConfiguration>(() => {
    const { complete, totalAmount } = this.visits().day;
    return {
      type: 'doughnut',
      data: {
        labels: [`${TEXTS}visitsAchieved`, `${TEXTS}visitsLeft`].map(key => this.translate.instant(key)),
        datasets: [
          {
            data: [complete, totalAmount - complete],
            backgroundColor: ['rgba(54, 162, 235, 0.6)', 'rgba(255, 74, 82, 0.6)'],
            hoverBackgroundColor: ['rgba(54, 162, 235)', 'rgba(255, 74, 82)'],
          },
        ],
      },
    };
  });

  private readonly translate = inject(TranslateService);
  private readonly visitService = inject(VisitService);
  private readonly loads = new LatestLoad();

  constructor() {
    effect(() => {
      const now = dayjs(this.at());
      untracked(() => void this.setVisitsOverview(now));
    });
  }

  private async setVisitsOverview(now: dayjs.Dayjs): Promise<void> {
    const isLatest = this.loads.begin();
    const [week, month] = await Promise.all(
      (['week', 'month'] as const).map(period =>
        firstValueFrom(this.visitService.getVisitSchedule(now.startOf(period), now.endOf(period))),
      ),
    );
    if (isLatest()) this.visits.set(visitFigures(week, month, now.format(DATE_FORMAT)));
  }
}
