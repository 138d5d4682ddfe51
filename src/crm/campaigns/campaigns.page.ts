import { Component } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';

/** Holds the place of the list of campaigns, which has no content yet. */
@Component({
  selector: 'page-campaigns',
  imports: [AppToolbarComponent, IonContent, IonHeader],
  template: '<ion-header><app-toolbar title="campaigns" /></ion-header><ion-content />',
})
export class CampaignsPage {}
