import { Component } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';

/** Holds the place of the list of surveys, which has no content yet. */
@Component({
  selector: 'page-surveys',
  imports: [AppToolbarComponent, IonContent, IonHeader],
  template: '<ion-header><app-toolbar title="surveys" /></ion-header><ion-content />',
})
export class SurveysPage {}
