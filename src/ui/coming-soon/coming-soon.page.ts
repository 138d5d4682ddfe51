import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { constructOutline } from 'ionicons/icons';
import { AppToolbarComponent } from '../toolbar/app-toolbar.component';

@Component({
  selector: 'page-coming-soon',
  imports: [AppToolbarComponent, IonContent, IonHeader, IonIcon, TranslatePipe],
  template: `
    <ion-header><app-toolbar [title]="title | translate" /></ion-header>
    <ion-content>
      <div class="notice">
        <ion-icon [icon]="icon" aria-hidden="true" />
        <h1>{{ title | translate }}</h1>
        <p>{{ 'app.comingSoon' | translate }}</p>
      </div>
    </ion-content>
  `,
  styleUrl: './coming-soon.page.css',
})
export class ComingSoonPage {
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'];
  protected readonly icon = constructOutline;
}
