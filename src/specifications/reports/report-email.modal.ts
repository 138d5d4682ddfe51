import { Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { oneAtATime } from '../../core/one-at-a-time';
import type { ReportEmail } from '../../services/specifications/reports/report-records';
import { SpecificationReportService } from '../../services/specifications/reports/specification-report.service';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { UtilityService } from '../../ui/feedback/utility.service';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/** Sends a report by e-mail. The server makes the message; several addresses stand in one field. */
@Component({
  selector: 'report-email-composer-modal',
  imports: [
    CardComponent,
    FooterButtonComponent,
    IonContent,
    PageColumnComponent,
    PopupHeaderComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'reports.message.sendEmail.title' | translate" (closed)="reply.close()" />
    <ion-content>
      <app-page-column>
        <app-card>
          @for (name of addresses; track name) {
            <app-text-field [label]="'reports.form.email.' + name | translate" type="email" [(value)]="email()[name]" />
          }
          <app-text-field [label]="'reports.form.email.subject' | translate" [(value)]="email().subject" />
          <app-text-field [label]="'reports.form.email.content' | translate" [rows]="8" [(value)]="email().content" />
        </app-card>
      </app-page-column>
    </ion-content>
    <app-footer-button [text]="'buttons.send' | translate" [disabled]="isSending()" (press)="send()" />
  `,
})
export class ReportEmailComposerModal {
  readonly reply = reply(() => this.email());
  readonly specificationUuid = input.required<string>();
  readonly reportUuid = input.required<string>();
  readonly addresses = ['to', 'cc', 'bcc'] as const;
  readonly isSending = signal(false);
  readonly email = computed<ReportEmail>(() => {
    return { to: '', cc: '', bcc: '', subject: '', content: '', report_uuid: this.reportUuid() };
  });

  private readonly reportService = inject(SpecificationReportService);
  private readonly utility = inject(UtilityService);

  /** After a failure everything typed is still there. */
  readonly send = oneAtATime(async () => {
    this.isSending.set(true);
    try {
      await this.reportService.sendReportEmail(this.specificationUuid(), this.email());
      this.utility.presentI18nToast('reports.message.sendEmail.success', 'success');
      await this.reply.answer();
    } catch (error) {
      void this.utility.handleError(error, 'send-specification-report-email', 'reports.message.sendEmail.error');
    } finally {
      this.isSending.set(false);
    }
  });
}
