import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { LacksDirective } from '../form/lacks.directive';

/**
 * One of several actions below a page, its icon above its text:
 * `<ion-footer><nav><app-footer-action [icon]="icons.mail" [text]="'x.mail' | translate" (press)="mail()" />…`.
 * With `main` it stands out.
 */
@Component({
  selector: 'app-footer-action',
  imports: [IonButton, IonIcon, LacksDirective],
  template: `
    <ion-button
      [fill]="main() ? 'solid' : 'clear'"
      [color]="color()"
      [disabled]="disabled()"
      [lacks]="lacks()"
      (click)="press.emit()"
    >
      <span><ion-icon [icon]="icon()" aria-hidden="true" /> {{ text() }}</span>
    </ion-button>
  `,
  styles: `
    :host {
      flex: 1 1 0;
      min-width: 0;
    }

    ion-button {
      width: 100%;
      min-height: 56px;
      margin: 0;
      font-size: min(var(--app-text-small), 3.8vw);
    }

    ion-button::part(native) {
      padding: 0 var(--app-space-1);
    }

    span {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--app-space-1);
      line-height: 1.15;
      white-space: normal;
    }

    ion-icon {
      font-size: 1.375rem;
    }
  `,
})
export class FooterActionComponent {
  readonly icon = input.required<string>();
  readonly text = input.required<string>();
  readonly color = input<string>();
  readonly disabled = input(false);
  /** What keeps it from being pressed, as `LacksDirective` takes it. */
  readonly lacks = input<boolean | string>();
  readonly main = input(false, { transform: booleanAttribute });
  readonly press = output();
}
