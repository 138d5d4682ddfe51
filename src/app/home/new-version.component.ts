/*
 * Displays the installed and the offered version with a download button, without deciding whether
 * there is an offer or doing the download.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { NewVersionInfo } from './app-version.service';

@Component({
  selector: 'app-new-version',
  imports: [IonButton, TranslatePipe],
  template: `
    <h2>{{ 'dashboard.widgets.newAppVersion.title' | translate }}</h2>
    <p>{{ 'dashboard.widgets.newAppVersion.currentVersion' | translate }} {{ info().parsedInstalledVersion }}</p>
    <ion-button expand="block" fill="outline" (click)="download.emit()">
      {{ 'dashboard.widgets.newAppVersion.downloadButton' | translate }} {{ info().parsedLatestVersion }}
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--app-space-4);
      border-radius: var(--app-radius);
      background: #fff;
    }

    h2 {
      margin: 0 0 var(--app-space-1);
      font-size: var(--app-text-body);
      font-weight: 600;
    }

    p {
      margin: 0 0 var(--app-space-2);
      color: var(--app-text-muted);
    }
  `,
})
export class NewVersionComponent {
  /**
   * Required, so the parent has to render this component with an offer at hand, not with the null
   * that a check without an offer gives.
   */
  readonly info = input.required<NewVersionInfo>();
  /**
   * Carries no value; the parent already holds the info and takes installUrl from it.
   */
  readonly download = output();
}
