import { Component, computed, input } from '@angular/core';
import { IonContent, IonItem, IonListHeader, IonRadio, IonRadioGroup } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import type { WhoseFigures } from './whose-figures';

const keyOf = ({ type, user }: WhoseFigures): string => `${type} ${user.id}`;

/** Lets a manager choose a team or one user; a tap is the answer. */
@Component({
  selector: 'dashboard-filter-popup',
  imports: [IonContent, IonItem, IonListHeader, IonRadio, IonRadioGroup, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="title() | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-radio-group [value]="keyOf(selected())" (ionChange)="choose($event.detail.value)">
        @for (list of lists(); track list.heading) {
          <div>
            <ion-list-header>{{ list.heading | translate }}</ion-list-header>
            @for (choice of list.choices; track keyOf(choice)) {
              <ion-item>
                <ion-radio
                  justify="start"
                  labelPlacement="end"
                  [value]="keyOf(choice)"
                  (click)="keyOf(choice) === keyOf(selected()) && reply.close()"
                >
                  {{ choice.user.fullname }}
                </ion-radio>
              </ion-item>
            }
          </div>
        }
      </ion-radio-group>
    </ion-content>
  `,
  styles: `
    ion-radio-group {
      display: block;
      background: var(--ion-item-background);
    }

    ion-list-header {
      min-height: 0;
      padding-top: var(--app-space-4);
      font-size: var(--app-text-heading);
    }

    ion-radio {
      width: 100%;
    }

    ion-radio::part(label) {
      margin-block: var(--app-space-3);
      white-space: normal;
    }
  `,
})
export class DashboardFilterPopup {
  readonly title = input.required<string>();
  /** By the head of each team. */
  readonly teamList = input.required<WhoseFigures['user'][]>();
  readonly userList = input.required<WhoseFigures['user'][]>();
  readonly selected = input.required<WhoseFigures>();
  readonly reply = reply<WhoseFigures>();
  readonly lists = computed(() => [
    { heading: 'dashboardFilter.teams', choices: this.teamList().map(user => ({ type: 'team' as const, user })) },
    { heading: 'dashboardFilter.users', choices: this.userList().map(user => ({ type: 'user' as const, user })) },
  ]);
  readonly keyOf = keyOf;

  async choose(key: string): Promise<void> {
    const choice = this.lists()
      .flatMap<WhoseFigures>(({ choices }) => choices)
      .find(choice => keyOf(choice) === key);
    if (choice) await this.reply.answer(choice);
  }
}
