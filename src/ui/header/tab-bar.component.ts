import { Component, input, model } from '@angular/core';
import { IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

export interface Tab<V extends string> {
  value: V;
  /** Translation key. */
  text: string;
}

/** Tabs of equal width below a page's title: `<app-tab-bar below [tabs]="tabs" [(value)]="tab" />` in a header. */
@Component({
  selector: 'app-tab-bar',
  imports: [IonToolbar, TranslatePipe],
  template: `
    <ion-toolbar>
      <div role="tablist">
        @for (tab of tabs(); track tab.value) {
          <button type="button" role="tab" [attr.aria-selected]="tab.value === value()" (click)="value.set(tab.value)">
            {{ tab.text | translate }}
          </button>
        }
      </div>
    </ion-toolbar>
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-toolbar {
      --min-height: var(--app-target);
    }

    div {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
    }

    button {
      min-height: var(--app-target);
      padding: var(--app-space-1);
      border-bottom: 3px solid transparent;
      background: none;
      color: var(--app-text-muted);
      font: inherit;
      font-weight: 500;
      overflow-wrap: anywhere;
    }

    [aria-selected='true'] {
      border-bottom-color: var(--ion-color-primary);
      color: var(--ion-text-color);
      font-weight: 600;
    }
  `,
})
export class TabBarComponent<V extends string> {
  readonly tabs = input.required<Tab<V>[]>();
  readonly value = model.required<V>();
}
