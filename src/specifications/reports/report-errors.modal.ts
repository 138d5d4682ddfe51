import { Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { DgsError } from '../../services/specifications/reports/dgs-error';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { ReportProblemsComponent } from './report-problems.component';

/** Why a report could not be made. It opens wherever the user is by then. */
@Component({
  selector: 'page-report-errors-modal',
  imports: [IonContent, PopupHeaderComponent, ReportProblemsComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'reports.message.error.title' | translate" (closed)="reply.close()" />
    <ion-content>
      <report-problems color="danger" [heading]="'reports.message.error.reportGenerating'" [problems]="errors()">
        @if (dgsError().summary) {
          <p>
            <strong>{{ dgsError().summary | translate }}</strong>
          </p>
        }
        @if (dgsError().explanation) {
          <p>{{ dgsError().explanation | translate }}</p>
        }
      </report-problems>
    </ion-content>
  `,
})
export class ReportErrorsModal {
  readonly reply = reply();
  readonly dgsError = input.required<DgsError>();
  readonly errors = computed(() =>
    this.dgsError()
      .errors.filter(Boolean)
      .map(description => ({ description })),
  );
}
