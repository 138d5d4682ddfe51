import { Component, input, linkedSignal } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { MultiSelectFieldComponent } from '../../ui/form/multi-select-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { WEEKDAYS } from './weekdays';

/** Narrows the list of templates to those with stores on one of the chosen days. */
@Component({
  selector: 'filter-templates',
  imports: [FooterButtonComponent, IonContent, IonList, MultiSelectFieldComponent, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'common.filterBy' | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-list>
        <app-multi-select-field
          [label]="'templateList.filterByTemplate.days' | translate"
          [choices]="dayOptions"
          [(value)]="chosen"
        />
      </ion-list>
    </ion-content>
    <app-footer-button [text]="'common.buttons.ok' | translate" (press)="reply.answer({ filterDays: chosen() })" />
  `,
})
export class FilterTemplatesComponent {
  /** Monday is 1. */
  readonly filterDays = input<number[]>([]);
  readonly reply = reply<{ filterDays: number[] }>();
  readonly chosen = linkedSignal(() => this.filterDays());
  readonly dayOptions = WEEKDAYS;
}
