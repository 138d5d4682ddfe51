import { Component, inject } from '@angular/core';
import { IonContent, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { TemplateWeekday, VisitPlanTemplate } from '../../data/entities/visits';
import { VisitPlanTemplateService } from '../../services/visits/visit-plan-template.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import { ListSearchComponent } from '../../ui/list/list-search.component';
import { reply } from '../../ui/overlay/reply';
import { TemplateRowComponent } from '../templates/template-row.component';

/** Picks the template that a plan is filled from. */
@Component({
  selector: 'template-select',
  imports: [
    IonContent,
    IonToolbar,
    ListRowsComponent,
    ListSearchComponent,
    PopupHeaderComponent,
    TemplateRowComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'visitPlanDetail.templateSelect.title' | translate" (closed)="reply.close()">
      <ion-toolbar><app-list-search [list]="this" /></ion-toolbar>
    </app-popup-header>
    <ion-content>
      <app-list-rows [list]="this" [rowTemplate]="row" (picked)="reply.answer($event.weekdays)" />
      <ng-template #row let-template><app-template-row [template]="template" /></ng-template>
    </ion-content>
  `,
  styles: 'app-list-search { padding-inline: var(--app-space-3); }',
})
export class TemplateSelectComponent extends SearchListModalBase<VisitPlanTemplate> {
  readonly reply = reply<TemplateWeekday[]>();
  protected readonly dataSetService = inject(VisitPlanTemplateService);
}
