import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/** Something to read: that a report is being made, or what its approver has said. */
@Component({
  selector: 'report-message-modal',
  imports: [IonContent, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="title() | translate" (closed)="reply.close()" />
    <ion-content>
      <p>{{ text() ?? (defaultText() | translate) }}</p>
    </ion-content>
  `,
  styles: `
    p {
      max-width: var(--app-content-width);
      margin: 0 auto;
      padding: var(--app-space-5) var(--app-space-4);
      line-height: 1.5;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class ReportMessageModal {
  readonly reply = reply();
  /** Translation keys; the second is shown where there is no text. */
  readonly title = input.required<string>();
  readonly defaultText = input.required<string>();
  readonly text = input<string | null>(null);
}
