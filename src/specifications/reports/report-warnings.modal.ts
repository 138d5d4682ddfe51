import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { DgsWarning } from '../../services/specifications/reports/report-records';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { ReportProblemsComponent } from './report-problems.component';

/** What the document generation found odd in a report that it made all the same. */
@Component({
  selector: 'page-report-warnings-modal',
  imports: [IonContent, PopupHeaderComponent, ReportProblemsComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'reports.message.warning.title' | translate" (closed)="reply.close()" />
    <ion-content>
      <report-problems color="warning" [heading]="'reports.message.warning.reportGenerating'" [problems]="warnings()" />
    </ion-content>
  `,
})
export class ReportWarningsModal {
  readonly reply = reply();
  readonly warnings = input<DgsWarning[]>([]);
}
