import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { callOutline } from 'ionicons/icons';
import { OwnerLineComponent } from '../../visits/visit/owner-line.component';
import { VisitCardComponent } from '../../visits/visit/visit-card.component';
import type { AgendaRow } from './todays-visits';

@Component({
  selector: 'app-visit-row',
  imports: [IonIcon, OwnerLineComponent, VisitCardComponent],
  templateUrl: './visit-row.component.html',
  styleUrl: './visit-row.component.css',
})
export class VisitRowComponent {
  readonly visit = input.required<AgendaRow>();
  readonly isNext = input(false);
  readonly press = output();
  readonly phone = callOutline;
}
