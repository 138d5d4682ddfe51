import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular';
import { constructOutline } from 'ionicons/icons';
import { SalesHeaderComponent } from '../../../ui/header/sales-header.component';
import { NoticeComponent } from '../../../ui/notice/notice.component';

/** A check of the store that has a place, but no content yet. Its name is fixed. */
@Component({
  selector: 'store-check',
  imports: [IonContent, NoticeComponent, SalesHeaderComponent],
  template: `
    <app-sales-header [title]="title" backHref="/sfa-quenta/agenda" />
    <ion-content><app-notice [icon]="icon" [text]="title" /></ion-content>
  `,
})
export class StoreCheckPage {
  readonly title: string = inject(ActivatedRoute).snapshot.data['title'];
  readonly icon = constructOutline;
}
