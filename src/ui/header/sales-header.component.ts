import { Component, input } from '@angular/core';
import { IonHeader, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { AppToolbarComponent } from '../toolbar/app-toolbar.component';
import { BackButtonComponent } from '../toolbar/back-button.component';

/**
 * Header of a sales-force page: the bar with the maker's logo, and the page's title below it.
 * `<app-sales-header [title]="'agenda.label' | translate" backHref="/">` takes `<ion-buttons slot="end">` beside the
 * title and, marked `below`, further rows. Pages without `backHref` have no back button.
 */
@Component({
  selector: 'app-sales-header',
  imports: [AppToolbarComponent, BackButtonComponent, IonHeader, IonToolbar, TranslatePipe],
  template: `
    <ion-header>
      <app-toolbar [showVarnholdTextLogo]="true">
        @if (backHref(); as href) {
          <back-button t-back-button slot="start" [href]="href" [text]="'buttons.back' | translate" />
        }
      </app-toolbar>
      <ion-toolbar class="title">
        <h1>{{ title() }}</h1>
        <ng-content select="ion-buttons" />
      </ion-toolbar>
      <ng-content select="[below]" />
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }

    .title {
      --min-height: 48px;
    }

    /* Buttons take a line of their own before they break a word of the title. */
    .title::part(container) {
      flex-wrap: wrap;
    }

    .title::part(content) {
      flex: 1 1 min-content;
    }

    h1 {
      margin: 0;
      padding: var(--app-space-2);
      font-size: var(--app-text-title);
      font-weight: 600;
      line-height: 1.2;
    }
  `,
})
export class SalesHeaderComponent {
  readonly title = input.required<string>();
  readonly backHref = input<string>();
}
