import { Component, computed, input } from '@angular/core';
import { businessOutline, colorFillOutline, cubeOutline, mapOutline, storefrontOutline } from 'ionicons/icons';
import { IconComponent } from '../../ui/icon/icon.component';

const DRAWINGS: Record<string, string> = {
  'fas fa-map-marked-alt': mapOutline,
  'fas fa-store': storefrontOutline,
  'fas fa-paint-roller': colorFillOutline,
  'fas fa-warehouse': cubeOutline,
};

/** Draws what `getSubTypeSfaIcon` of `AccountService` names: `<app-sub-type-icon [icon]="visit.typeIcon" />`. */
@Component({
  selector: 'app-sub-type-icon',
  imports: [IconComponent],
  template: `<app-icon [icon]="drawing()" />`,
  styles: `
    :host {
      display: inline-flex;
      flex: none;
      align-items: center;
      justify-content: center;
      width: 44px;
      height: 44px;
      border-radius: 50%;
      background: var(--ion-color-light);
      color: var(--ion-color-primary);
      font-size: 1.375rem;
    }
  `,
})
export class SubTypeIconComponent {
  readonly icon = input.required<string>();
  readonly drawing = computed(() => DRAWINGS[this.icon()] ?? businessOutline);
}
