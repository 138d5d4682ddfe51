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
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-3);
      padding: 0 var(--app-space-2);
    }

    /* The button takes a line of its own before a word breaks. */
    span {
      flex: 1 1 min-content;
      font-weight: 600;
    }
  `,
})
export class WhoseFiguresBarComponent {
  readonly text = input.required<string>();
  /** A translation key. */
  readonly button = input.required<string>();
  readonly picked = output();
}
