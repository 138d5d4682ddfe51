import { Component, input, linkedSignal } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { MultiSelectFieldComponent } from '../../ui/form/multi-select-field.component';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { type PlanFilters, STATUSES } from './plan-filters';

/** Narrows the list of plans by their state and the day on which they end. */
@Component({
  selector: 'sfa-visit-planning-filter',
  imports: [
    DateFieldComponent,
    FooterAnswersComponent,
    IonContent,
    IonList,
    MultiSelectFieldComponent,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'common.filterBy' | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-list>
        <app-multi-select-field [label]="'common.status' | translate" [choices]="statuses" [(value)]="chosenStatus" />
        <app-date-field
          [label]="'visitPlanning.endsAfter' | translate"
          [max]="before() ?? '2100-01-01'"
          [value]="after()"
          (valueChange)="after.set($event)"
        />
        <app-date-field
          [label]="'visitPlanning.endsBefore' | translate"
          [min]="after() ?? undefined"
          [value]="before()"
          (valueChange)="before.set($event)"
        />
      </ion-list>
    </ion-content>
    <app-footer-answers
      [no]="'buttons.clear' | translate"
      [yes]="'common.buttons.ok' | translate"
      (refused)="clearFilters()"
      (confirmed)="reply.answer({ status: chosenStatus(), endsAfter: after(), endsBefore: before() })"
    />
  `,
})
export class SfaVisitPlanningFilterComponent {
  readonly status = input<PlanFilters['status']>([]);
  readonly endsAfter = input<string | null>(null);
  readonly endsBefore = input<string | null>(null);
  readonly reply = reply<PlanFilters>();
  readonly chosenStatus = linkedSignal(() => this.status());
  readonly after = linkedSignal(() => this.endsAfter());
  readonly before = linkedSignal(() => this.endsBefore());
  readonly statuses = STATUSES;

  clearFilters(): void {
    this.chosenStatus.set([]);
    this.after.set(null);
    this.before.set(null);
  }
}
