import { Component, computed, input, output } from '@angular/core';
import { IonButton, IonIcon, IonReorder } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { close } from 'ionicons/icons';
import { OwnerLineComponent } from '../../visits/visit/owner-line.component';
import { SubTypeIconComponent } from '../../visits/visit/sub-type-icon.component';
import { eventSpan } from '../visit/event-span';
import { VisitAttendeesComponent } from '../visit/visit-attendees.component';
import type { PlanVisit } from './plan-visits.service';

/** A visit in the day list of its plan. */
@Component({
  selector: 'app-plan-visit-card',
  imports: [
    IonButton,
    IonIcon,
    IonReorder,
    OwnerLineComponent,
    SubTypeIconComponent,
    TranslatePipe,
    VisitAttendeesComponent,
  ],
  templateUrl: './plan-visit-card.component.html',
  styleUrl: './plan-visit-card.component.css',
})
export class PlanVisitCardComponent {
  readonly visit = input.required<PlanVisit>();
  readonly editable = input(false);
  readonly mayWrite = input<() => Promise<boolean>>(async () => true);
  readonly remove = output();
  /** Attendees or time are others now. */
  readonly changed = output();

  readonly identifiers = computed(() => {
    const { account_is_prospect, owner_fullname, account_external_id, account_sap_id } = this.visit();
    if (account_is_prospect) return [];
    return [
      { label: 'visitPlanningQuenta.owner', value: owner_fullname },
      { label: 'visitPlanningQuenta.externalId', value: account_external_id },
      { label: 'visitPlanningQuenta.sapId', value: account_sap_id },
    ];
  });
  readonly times = computed(() => eventSpan(this.visit().calendar_event_start, this.visit().calendar_event_end)?.times);
  readonly hasAttendees = computed(
    () => this.visit().user_attendees.length + this.visit().contact_attendees.length > 0,
  );
  readonly icons = { close };
}
