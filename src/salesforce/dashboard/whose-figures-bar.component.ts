import { Component, input, output } from '@angular/core';
import { IonToolbar } from '@ionic/angular';
import { FilterButtonComponent } from '../../ui/list/filter-button.component';

/** Says whose figures a dashboard shows; its button chooses others. Stands below a header's title. */
@Component({
  selector: 'app-whose-figures-bar',
  imports: [FilterButtonComponent, IonToolbar],
  template: `
    <ion-toolbar>
      <div>
        <span>{{ text() }}</span>
        <app-filter-button [text]="button()" (press)="picked.emit()" />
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
  /** A translation key. */
  readonly button = input.required<string>();
  readonly picked = output();
}
