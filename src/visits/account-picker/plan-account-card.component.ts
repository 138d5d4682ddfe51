/*
 * Derives what a card shows of one account from its inputs: identifying texts, the date of the
 * last visit and the boxes for planned visits. Everything is computed, so the card keeps no state
 * and follows its inputs. The figures must already be on the account, since nothing is loaded
 * here.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { alertCircle, checkbox, squareOutline } from 'ionicons/icons';
import { engagementBoxes, type PlanAccount } from './plan-account';

/** What a representative weighs when he chooses accounts for a day. */
@Component({
  selector: 'app-plan-account-card',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './plan-account-card.component.html',
  styleUrl: './plan-account-card.component.css',
})
export class PlanAccountCardComponent {
  readonly account = input.required<PlanAccount>();
  readonly userId = input<number | null>();
  readonly showsExternalId = input(false);
  readonly showsSalesPlan = input(false);

  readonly icons = { warning: alertCircle, ticked: checkbox, open: squareOutline };
  readonly identifiers = computed(() => {
    const { owner_fullname, external_id, sap_id } = this.account();
    return [
      { label: 'visitPlanningQuenta.owner', value: owner_fullname },
      ...(this.showsExternalId() ? [{ label: 'visitPlanningQuenta.externalId', value: external_id }] : []),
      { label: 'visitPlanningQuenta.sapId', value: sap_id },
    ];
  });
  readonly lastVisit = computed(() => {
    const day = this.account().last_visit;
    // Without a last visit the empty value is passed on, as dayjs would make an invalid date of
    // null.
    return day && dayjs(day).format('DD-MM-YYYY');
  });
  readonly boxes = computed(() => {
    const account = this.account();
    // The first test matters when both ids are null: they would be equal, and an account without
    // an owner would pass as the user's own.
    const isOwn = !!account.owner_id && account.owner_id === this.userId();
    return isOwn && (account.engagement_target ?? 0) > 0 ? engagementBoxes(account) : [];
  });
}
