/*
 * Draws a button for each menu item the conductor currently offers, apart from the home page, and
 * passes a tapped item to MenuNavigation to open.
 */
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { AppConductor } from '../app-conductor';
import { MenuNavigation } from '../menu/menu-navigation';

/** The menu's other pages as large buttons. */
@Component({
  selector: 'app-menu-buttons',
  imports: [IonIcon, TranslatePipe],
  template: `
    @for (item of items(); track item.name) {
      <button type="button" (click)="navigation.open(item)">
        <ion-icon [icon]="item.icon" aria-hidden="true" />
        {{ item.name | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(9.5rem, 1fr));
      gap: var(--app-space-3);
    }

    button {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-2);
      min-height: 7.5rem;
      padding: var(--app-space-3);
      border-radius: var(--app-radius);
      background: #fff;
      color: inherit;
      font: inherit;
      font-weight: 600;
      overflow-wrap: anywhere;
    }

    ion-icon {
      flex: none;
      font-size: 2.25rem;
      color: var(--ion-color-primary);
    }
  `,
})
export class MenuButtonsComponent {
  protected readonly navigation = inject(MenuNavigation);
  private readonly conductor = inject(AppConductor);
  /**
   * Derived from the conductor's signal, so the buttons follow when the menu changes. The route
   * '/' is left out because these buttons stand on that page. The template tracks items by name,
   * so names have to be distinct.
   */
  protected readonly items = computed(() => this.conductor.menuItems().filter(({ route }) => route !== '/'));
}
