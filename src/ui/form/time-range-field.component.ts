/*
 * Offers two selects, one for the start and one for the end, and keeps the end in step with the
 * start. Both values are models, so the parent must bind them and hears of each change. The lists
 * offered are derived from the models: a new start recomputes both lists, a new end the second
 * one. Choosing an end leaves the start alone.
 */
import { Component, computed, input, model } from '@angular/core';
import { IonItem, IonSelect, IonSelectOption } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { defaultEnd, endTimes, withChosen } from './half-hours';

/**
 * Start and end on one day, "H:mm": `<app-time-range-field [times]="times" [(start)]="start" [(end)]="end" />`.
 * `times` (see `halfHours`) are the starts offered. A newly chosen start sets the end one hour later.
 */
@Component({
  selector: 'app-time-range-field',
  imports: [IonItem, IonSelect, IonSelectOption, TranslatePipe],
  template: `
    <ion-item lines="full">
      <ion-select
        interface="popover"
        labelPlacement="stacked"
        [label]="'addAttendeesQUENTA.startTime' | translate"
        placeholder="–"
        [value]="start()"
        (ionChange)="onStart($event.detail.value)"
      >
        @for (time of startTimes(); track time) {
          <ion-select-option [value]="time">{{ time }}</ion-select-option>
        }
      </ion-select>
    </ion-item>
    <ion-item lines="full">
      <ion-select
        interface="popover"
        labelPlacement="stacked"
        [label]="'addAttendeesQUENTA.endTime' | translate"
        placeholder="–"
        [value]="end()"
        (ionChange)="end.set($event.detail.value)"
      >
        @for (time of endTimes(); track time) {
          <ion-select-option [value]="time">{{ time }}</ion-select-option>
        }
      </ion-select>
    </ion-item>
  `,
})
export class TimeRangeFieldComponent {
  readonly times = input.required<string[]>();
  readonly start = model.required<string>();
  readonly end = model.required<string>();
  readonly startTimes = computed(() => withChosen(this.times(), this.start()));
  /**
   * Inside the function the bare name is the imported helper, not this field, which would need
   * `this.`.
   */
  readonly endTimes = computed(() => endTimes(this.start(), this.end()));

  onStart(start: string): void {
    // Without this, an event that repeats the present start would overwrite an end the user has
    // set. With "9:00" to "12:00", another "9:00" keeps "12:00", while "10:00" replaces it by the
    // default end for "10:00".
    if (start === this.start()) return;
    // The two models report separately, start first: a handler of `startChange` still finds the
    // former end.
    this.start.set(start);
    this.end.set(defaultEnd(start));
  }
}
