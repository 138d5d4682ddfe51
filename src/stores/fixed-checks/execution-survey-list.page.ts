import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent, IonHeader, IonItem, IonList } from '@ionic/angular';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { BackButtonComponent } from '../../ui/toolbar/back-button.component';
import { fixedChecks } from './fixed-checks';

/** The checks that every store gets. */
@Component({
  selector: 'sfa-execution-survey-list',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    CardComponent,
    IonContent,
    IonHeader,
    IonItem,
    IonList,
    PageColumnComponent,
  ],
  template: `
    <ion-header>
      <app-toolbar title="Survey questions">
        <back-button t-back-button slot="start" href="sfa/visit-execution" />
      </app-toolbar>
    </ion-header>
    <ion-content>
      <app-page-column>
        <app-card>
          <ion-list>
            @for (check of checks; track check.type) {
              <ion-item button detail (click)="toSurvey(check.type)">{{ check.name }}</ion-item>
            }
          </ion-list>
        </app-card>
      </app-page-column>
    </ion-content>
  `,
})
export class SfaExecutionSurveyListPage {
  readonly checks = fixedChecks;
  private readonly router = inject(Router);

  async toSurvey(type: number): Promise<void> {
    const page = '/sfa/visit-execution/check-in/execution-survey-list/execution-survey';
    await this.router.navigate([page], { queryParams: { type } });
  }
}
