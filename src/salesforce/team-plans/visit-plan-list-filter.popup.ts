/*
 * Lets a manager narrow a list of plans to one team member, or lift that filter. The choice is
 * kept in the popup's own `user` signal, which another dialog fills and `reset` empties. The
 * caller learns of it only when OK is pressed.
 */
import { Component, inject, linkedSignal, input } from '@angular/core';
import { IonIcon, IonItem, IonLabel, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import type { User } from '../../data/entities/accounts';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';
import { SelectUserPopup } from '../../visits/account-picker/select-user.popup';

/** Without any field: everybody. */
export type FilteredUser = Partial<Pick<User, 'id' | 'uuid' | 'firstname' | 'lastname'>>;

/** Narrows the plans of a team to those of one member. */
@Component({
  selector: 'visit-plan-list-filter',
  imports: [FooterAnswersComponent, IonIcon, IonItem, IonLabel, IonList, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'visitPlanListFilter.title' | translate" (closed)="reply.close()" />
    <ion-list>
      <ion-item button [detail]="false" (click)="openSelectUsers()">
        <ion-label>{{ 'addAttendeesQUENTA.user' | translate }}</ion-label>
        <ion-icon slot="end" color="primary" [icon]="icons.add" aria-hidden="true" />
      </ion-item>
      @if (user().uuid) {
        <ion-item button [detail]="false" (click)="reset()">
          <ion-icon slot="start" color="danger" [icon]="icons.remove" [attr.aria-label]="'buttons.clear' | translate" />
          <ion-label class="ion-text-wrap">{{ user().firstname }} {{ user().lastname }}</ion-label>
        </ion-item>
      }
    </ion-list>
    <app-footer-answers
      [no]="'visitPlanListFilter.reset' | translate"
      [yes]="'common.buttons.ok' | translate"
      (refused)="reset()"
      (confirmed)="reply.answer({ filterOnUser: user() })"
    />
  `,
})
export class VisitPlanListFilterComponent {
  readonly filterOnUser = input<FilteredUser>({});
  readonly reply = reply<{ filterOnUser: FilteredUser }>();
  /**
   * Starts from the filter handed in and can be written here without changing the caller's value.
   * A new input value would replace what was chosen.
   */
  readonly user = linkedSignal(() => this.filterOnUser());
  readonly icons = { add: addCircleOutline, remove: removeCircleOutline };

  private readonly overlays = inject(Overlays);

  /**
   * Serves the row of the chosen member and the reset button alike. It does not close the popup:
   * the empty object hides the row, since it has no uuid, and OK then answers with a filter for
   * everybody.
   */
  reset(): void {
    this.user.set({});
  }

  async openSelectUsers(): Promise<void> {
    const choice = await this.overlays.open(SelectUserPopup, { myManagerUsers: true });
    // Closing the user dialog without a choice keeps the member chosen before.
    if (choice) this.user.set(choice.selectedUser);
  }
}
