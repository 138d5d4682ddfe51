import { Component, input } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { documentOutline } from 'ionicons/icons';
import type { EditPageBase } from '../base/edit-page-base';
import { FooterButtonComponent } from '../header/footer-button.component';
import { LoadingComponent } from '../notice/loading.component';
import { NoticeComponent } from '../notice/notice.component';
import { AppToolbarComponent } from '../toolbar/app-toolbar.component';
import { BackButtonComponent } from '../toolbar/back-button.component';
import { PageColumnComponent } from './page-column.component';

type EditedPage = Pick<EditPageBase<never>, 'isMissing'> &
  Partial<Pick<EditPageBase<never>, 'editableMode' | 'isBusy' | 'save'>>;

/**
 * The frame of a record's page: bar, way back, the cards inside, and "Save" below them while they are edited. Tabs and
 * another button below are elements inside, too.
 * `src/crm/contacts/contact-detail.page.html` shows its use. Texts are translation keys.
 */
@Component({
  selector: 'app-record-page',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    FooterButtonComponent,
    IonContent,
    IonHeader,
    LoadingComponent,
    NoticeComponent,
    PageColumnComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-toolbar [title]="subject() || (title() | translate)">
        <back-button t-back-button slot="start" [href]="backHref()" [text]="backText() | translate" />
      </app-toolbar>
      <ng-content select="app-tab-bar" />
    </ion-header>
    <ion-content>
      <app-page-column wide><ng-content /></app-page-column>
      @if (page().isMissing()) {
        <app-notice [icon]="icon" [text]="'common.recordMissing' | translate" />
      } @else {
        <app-loading />
      }
    </ion-content>
    <ng-content select="app-footer-button" />
    @if (page().editableMode?.() && !page().isMissing()) {
      <app-footer-button
        [text]="'buttons.save' | translate"
        [disabled]="!!page().isBusy?.()"
        (press)="page().save?.()"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    app-loading {
      margin: 0 var(--app-space-3);
    }

    /* The record has come. */
    app-page-column:has(*) + app-loading {
      display: none;
    }
  `,
})
export class RecordPageComponent {
  readonly page = input.required<EditedPage>();
  readonly title = input.required<string>();
  /** The name of the record, where it stays in sight in place of the title. */
  readonly subject = input<string | null>();
  readonly backHref = input.required<string>();
  readonly backText = input.required<string>();
  readonly icon = documentOutline;
}
