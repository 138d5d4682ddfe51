import { Component, input, output } from '@angular/core';
import { IonButton, IonIcon, IonToolbar } from '@ionic/angular';
import { funnelOutline } from 'ionicons/icons';

/** Says whose figures a dashboard shows; its button chooses others. Stands below a header's title. */
@Component({
  selector: 'app-whose-figures-bar',
  imports: [IonButton, IonIcon, IonToolbar],
  template: `
    <ion-toolbar>
      <div>
        <span>{{ text() }}</span>
        <ion-button fill="outline" (click)="picked.emit()">
          <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
          {{ button() }}
        </ion-button>
      </div>
    </ion-toolbar>
  `,
  styles: `
    :host {
      display: contents;
    }

    div {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-3);
      padding: 0 var(--app-space-2);
    }

    span {
      font-weight: 600;
      overflow-wrap: anywhere;
    }
  `,
})
export class WhoseFiguresBarComponent {
  readonly text = input.required<string>();
  readonly button = input.required<string>();
  readonly picked = output();
  protected readonly icon = funnelOutline;
}
