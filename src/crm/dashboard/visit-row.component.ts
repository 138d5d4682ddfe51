/*
 * Presents one visit of an agenda, with a flag for the next one. A press is reported without a
 * payload, so the parent has to bind it to the visit it passed in.
 */
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { callOutline } from 'ionicons/icons';
import { EventTimeComponent } from '../../ui/visit/event-time.component';
import { OwnerLineComponent } from '../../ui/visit/owner-line.component';
import { SubTypeIconComponent } from '../../ui/visit/sub-type-icon.component';
import { VisitStatusComponent } from '../../ui/visit/visit-status.component';
import type { AgendaRow } from './todays-visits';

@Component({
  selector: 'app-visit-row',
  imports: [EventTimeComponent, IonIcon, OwnerLineComponent, SubTypeIconComponent, VisitStatusComponent],
  templateUrl: './visit-row.component.html',
  styleUrl: './visit-row.component.css',
})
export class VisitRowComponent {
  readonly visit = input.required<AgendaRow>();
  readonly isNext = input(false);
  readonly press = output();
  /**
   * A template can reach only members of its class, hence a field for the imported icon.
   */
  readonly phone = callOutline;
}
