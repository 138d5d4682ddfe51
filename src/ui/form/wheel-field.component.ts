import { Component, input, output, signal } from '@angular/core';
import { IonButton, IonButtons, IonDatetime, IonPopover } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { deviceLocale } from '../pipes/date-locale';
import { PickFieldComponent } from './pick-field.component';

/** Android enlarges a line with its type, but not the row around it, which then cuts the type off. */
const LINES = 'div { display: grid; align-content: center; line-height: normal !important; }';

/** A row whose tap opens wheels for a date, or a date and a time. The fields for one or the other build on it. */
@Component({
  selector: 'app-wheel-field',
  imports: [IonButton, IonButtons, IonDatetime, IonPopover, PickFieldComponent, TranslatePipe],
  template: `
    <app-pick-field [label]="label()" [value]="text()" (pick)="isOpen.set(true)" />
    <ion-popover
      class="form"
      role="dialog"
      [attr.aria-label]="label()"
      [isOpen]="isOpen()"
      (didPresent)="fitLines($event)"
      (didDismiss)="isOpen.set(false)"
    >
      <ng-template>
        <ion-datetime
          #wheels
          size="cover"
          [presentation]="presentation()"
          [preferWheel]="true"
          hourCycle="h23"
          [locale]="locale()"
          [min]="min()"
          [max]="max()"
          [value]="value()"
          (ionChange)="onPick($event.detail.value)"
        >
          <ion-buttons slot="buttons">
            <ion-button (click)="wheels.cancel(true)">{{ 'buttons.close' | translate }}</ion-button>
            <ion-button [strong]="true" (click)="wheels.confirm(true)">OK</ion-button>
          </ion-buttons>
        </ion-datetime>
      </ng-template>
    </ion-popover>
  `,
  styles: `
    ion-buttons {
      flex: 1;
      justify-content: space-between;
    }

    ion-popover {
      --width: min(360px, 94vw);
    }

    /* Under large type a month would leave no room for day and year. */
    ion-datetime {
      container-type: inline-size;
    }

    @container (width < 24ch) {
      ion-datetime::part(wheel-item) {
        font-size: 0.9375rem;
      }
    }
  `,
})
export class WheelFieldComponent {
  readonly label = input.required<string>();
  /** The value as the row shows it. */
  readonly text = input.required<string>();
  readonly presentation = input.required<'date' | 'date-time'>();
  /** Local ISO text: the wheels know no time zones. */
  readonly value = input<string>();
  readonly min = input<string>();
  readonly max = input('2100-01-01');
  readonly picked = output<string>();
  readonly isOpen = signal(false);
  readonly locale = deviceLocale;

  protected fitLines({ target }: Event): void {
    const wheels = (target as Element).querySelector('ion-datetime')?.shadowRoot;
    for (const { shadowRoot } of wheels?.querySelectorAll('ion-picker-column-option') ?? []) {
      const style = document.createElement('style');
      style.textContent = LINES;
      shadowRoot?.append(style);
    }
  }

  onPick(value: string | string[] | null | undefined): void {
    if (typeof value === 'string') this.picked.emit(value);
  }
}
