import { Component, input, model } from '@angular/core';
import { IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

export interface Tab<V extends string | number> {
  value: V;
  /** Translation key. */
  text: string;
  /** Stands in parentheses behind the text. */
  count?: number;
}

/** Tabs below a page's title, of equal width while they fit, else to be moved sideways: `<app-tab-bar below [tabs]="tabs" [(value)]="tab" />` in a header. */
@Component({
  selector: 'app-tab-bar',
  imports: [IonToolbar, TranslatePipe],
  template: `
    <ion-toolbar>
      <div role="tablist">
        @for (tab of tabs(); track tab.value) {
          <button type="button" role="tab" [attr.aria-selected]="tab.value === value()" (click)="value.set(tab.value)">
            {{ tab.text | translate }}{{ tab.count === undefined ? '' : ' (' + tab.count + ')' }}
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
      grid-auto-columns: minmax(min-content, 1fr);
      grid-auto-flow: column;
      overflow-x: auto;
      scrollbar-width: none;
      /* A shadow at the edge behind which there are more; the first two layers move with the tabs and cover it. */
      background:
        linear-gradient(#fff, #fff) left / 24px 100% no-repeat local,
        linear-gradient(#fff, #fff) right / 24px 100% no-repeat local,
        linear-gradient(to right, rgb(19 32 44 / 20%), transparent) left / 12px 100% no-repeat scroll,
        linear-gradient(to left, rgb(19 32 44 / 20%), transparent) right / 12px 100% no-repeat scroll;
    }

    button {
      min-height: var(--app-target);
      padding: var(--app-space-1) var(--app-space-2);
      border-bottom: 3px solid transparent;
      background: none;
      color: var(--app-text-muted);
      font: inherit;
      font-weight: 500;
    }

    [aria-selected='true'] {
      border-bottom-color: var(--ion-color-primary);
      color: var(--ion-text-color);
      font-weight: 600;
    }
  `,
})
export class TabBarComponent<V extends string | number> {
  readonly tabs = input.required<Tab<V>[]>();
  readonly value = model.required<V>();
}
