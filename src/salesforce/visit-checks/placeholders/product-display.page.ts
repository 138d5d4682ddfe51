/*
 * Hands the template five grades and three icons and has no state that changes, so a grade picked
 * on the page is not kept by this class.
 */
import { Component } from '@angular/core';
import { IonCheckbox, IonContent, IonFooter, IonIcon, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cameraOutline, checkmarkCircle, informationCircleOutline } from 'ionicons/icons';
import { CardComponent } from '../../../ui/card/card.component';
import { PageColumnComponent } from '../../../ui/card/page-column.component';
import { SalesHeaderComponent } from '../../../ui/header/sales-header.component';

/** How a rating of the shelves will look; nothing is stored. */
@Component({
  selector: 'product-display',
  imports: [
    CardComponent,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    PageColumnComponent,
    SalesHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './product-display.page.html',
  styleUrl: './product-display.page.css',
})
export class ProductDisplayPage {
  readonly grades = ['1', '2', '3', '4', '5'];
  /**
   * A template reaches members of its class but not the imports of the file, so the icons are
   * exposed here.
   */
  readonly icons = { cameraOutline, checkmarkCircle, informationCircleOutline };
}
