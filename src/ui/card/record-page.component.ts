import { Component, input } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { documentOutline } from 'ionicons/icons';
import type { EditPageBase } from '../base/edit-page-base';
import { NoticeComponent } from '../notice/notice.component';
import { AppToolbarComponent } from '../toolbar/app-toolbar.component';
import { BackButtonComponent } from '../toolbar/back-button.component';
import { PageColumnComponent } from './page-column.component';

/**
 * The frame of a record's page: bar, way back, and the cards inside. `src/crm/contacts/contact-detail.page.html` shows
 * its use. Texts are translation keys.
 */
@Component({
  selector: 'app-record-page',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    IonContent,
    IonHeader,
    NoticeComponent,
    PageColumnComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-toolbar [title]="title() | translate">
        <back-button t-back-button slot="start" [href]="backHref()" [text]="backText() | translate" />
      </app-toolbar>
    </ion-header>
    <ion-content>
      <app-page-column wide><ng-content /></app-page-column>
      @if (page().isMissing()) {
        <app-notice [icon]="icon" [text]="'common.recordMissing' | translate" />
      }
    </ion-content>
    <ng-content select="ion-footer, app-footer-button" />
  `,
  styles: ':host { display: contents; }',
})
export class RecordPageComponent {
  readonly page = input.required<Pick<EditPageBase<never>, 'isMissing'>>();
  readonly title = input.required<string>();
  readonly backHref = input.required<string>();
  readonly backText = input.required<string>();
  readonly icon = documentOutline;
}
