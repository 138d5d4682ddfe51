import { afterRenderEffect, Component, ElementRef, inject, input, output } from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { close } from 'ionicons/icons';

/**
 * Top of a modal or popover: `<app-popup-header [title]="'x.label' | translate" [icon]="cafe" (closed)="close()" />`.
 * Its content are further bars. What the dialog is for is the filled button below: `<app-footer-button>`.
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
        <ion-title [class.between]="icon()" role="heading" aria-level="1"
          ><span>{{ title() }}</span></ion-title
        >
        <ion-buttons slot="end">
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

    /* Ionic keeps room for more than one button at each side, which cuts longer titles off. */
    ion-title {
      position: static;
      padding-inline: var(--app-target) 0;
      font-size: min(1.0625rem, 5.2vw);
      text-align: center;
    }

    span {
      display: -webkit-box;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
      overflow: hidden;
      padding-block: 2px;
      line-height: 1.2;
      white-space: normal;
    }

    .between {
      padding-inline: 0;
    }

    .mark {
      margin-inline: var(--app-space-3) 0;
      font-size: 1.375rem;
    }
  `,
})
export class PopupHeaderComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);

  readonly title = input.required<string>();
  readonly icon = input<string>();
  readonly closed = output();
  readonly closeIcon = close;

  constructor() {
    afterRenderEffect(() => {
      const host = this.host.nativeElement;
      const popover = host.closest('ion-popover');
      // Ionic leaves it without one, and screen readers then don't say that something has opened.
      popover?.setAttribute('role', 'dialog');
      const dialog = popover ?? host.closest('ion-modal')?.shadowRoot?.querySelector('[role=dialog]');
      dialog?.setAttribute('aria-label', this.title());
    });
  }
}
