import { Component, computed, input, output, signal } from '@angular/core';
import { IonDatetime, IonPopover } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { DateFormatPipe } from '../pipes/date-format.pipe';
import { PickFieldComponent } from './pick-field.component';

/** Date and time as ISO text with the device's offset, so that it names one moment wherever it is read. */
@Component({
  selector: 'app-date-time-field',
  imports: [DateFormatPipe, IonDatetime, IonPopover, PickFieldComponent, TranslatePipe],
  template: `
    <app-pick-field
      [label]="label()"
      [value]="value() ? (value() | dateFormat: 'YYYY-MM-DD HH:mm') : ''"
      (pick)="isOpen.set(true)"
    />
    <ion-popover [isOpen]="isOpen()" (didDismiss)="isOpen.set(false)">
      <ng-template>
        <ion-datetime
          presentation="date-time"
          size="cover"
          [preferWheel]="true"
          hourCycle="h23"
          [max]="max()"
          [value]="wheelValue()"
          [showDefaultButtons]="true"
          doneText="OK"
          [cancelText]="'buttons.close' | translate"
          (ionChange)="onPick($event.detail.value)"
        />
      </ng-template>
    </ion-popover>
  `,
  styles: `
    ion-popover {
      --width: min(360px, 94vw);
    }
  `,
})
export class DateTimeFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<string | null>();
  readonly max = input('2100-01-01');
  readonly valueChange = output<string>();
  readonly isOpen = signal(false);
  /** The wheels know no time zones. */
  readonly wheelValue = computed(() => this.value()?.slice(0, 19));

  onPick(value: string | string[] | null | undefined): void {
    if (typeof value === 'string') this.valueChange.emit(dayjs(value).format());
  }
}
