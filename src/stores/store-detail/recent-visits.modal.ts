import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { Visit } from '../../data/entities/visits';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { calendarEvent } from '../../services/common/joins';
import type { VisitWithEvent } from '../../services/visits/event-window';
import { completedInLastYear, StoreVisitService } from '../../services/visits/store-visit.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import type { ListColumn } from '../../ui/list/list-source';
import { reply } from '../../ui/overlay/reply';

/** The days of the last year on which a store was visited. */
@Component({
  selector: 'page-recent-visits',
  imports: [IonContent, ListRowsComponent, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'storeList.detail.form.recentVisits' | translate" (closed)="reply.close()" />
    <ion-content>
      <app-list-rows [readOnly]="true" [list]="this" [columns]="columns" loadingText="common.loading" />
    </ion-content>
  `,
})
export class RecentVisitsPage extends SearchListBase<Visit, VisitWithEvent> {
  readonly accountId = input.required<number>();
  readonly reply = reply();
  readonly columns: ListColumn<VisitWithEvent>[] = [
    { title: 'storeList.detail.form.recentVisits', value: ({ calendar_event_end: end }) => end?.slice(0, 10) },
  ];
  protected readonly dataSetService = inject(StoreVisitService);
  override relations = [calendarEvent];

  override getWhereQuery(): LocalRuleQuery {
    return {
      ...completedInLastYear(this.accountId()),
      orderBy: { sort: 'calendar_event.end', order: 'DESC' },
      limit: this.dataSetLimit,
    };
  }
}
