import { Component, input, output } from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { close } from 'ionicons/icons';

/**
 * Top of a modal or popover: `<app-popup-header [title]="'x.label' | translate" [icon]="cafe" (closed)="close()" />`.
 * It takes an `<ion-button>` beside the close icon, and further bars.
 */
@Component({
  selector: 'app-popup-header',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar, TranslatePipe],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        @if (icon(); as icon) {
          <ion-icon slot="start" class="mark" [icon]="icon" aria-hidden="true" />
        }
        <ion-title>{{ title() }}</ion-title>
        <ion-buttons slot="end">
          <ng-content select="ion-button" />
          <ion-button [attr.aria-label]="'buttons.close' | translate" (click)="closed.emit()">
            <ion-icon slot="icon-only" [icon]="closeIcon" aria-hidden="true" />
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
      <ng-content />
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }

    .mark {
      margin-inline: var(--app-space-3) 0;
      font-size: 1.375rem;
    }
  `,
})
export class PopupHeaderComponent {
  readonly title = input.required<string>();
  readonly icon = input<string>();
  readonly closed = output();
  readonly closeIcon = close;
}
