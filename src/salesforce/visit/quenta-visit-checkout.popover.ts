import { Component, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { IonItem, IonSelect, IonSelectOption, IonTextarea } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { StandardListItem } from '../../data/entities/system';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import type { CheckoutAnswer } from './visit-execution.service';

/** Asks what the visit was about. */
@Component({
  selector: 'visit-checkout',
  imports: [
    FooterButtonComponent,
    IonItem,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './quenta-visit-checkout.popover.html',
  styles: 'ion-select::part(text) { white-space: normal; }',
})
export class QuentaVisitCheckoutPopover implements OnInit {
  readonly reply = reply<CheckoutAnswer>();
  readonly note = input<string | null>();
  readonly editedNote = linkedSignal(() => this.note() ?? '');
  readonly activityTypeList = signal<StandardListItem[]>([]);
  readonly activityTypes = signal<number[]>([]);

  private readonly stdLists = inject(StdListService);

  async ngOnInit(): Promise<void> {
    this.activityTypeList.set(await this.stdLists.findLocalStdListP('SelectionVisitActivityTypes'));
  }

  confirm(): Promise<void> {
    return this.reply.answer({ activity_types: this.activityTypes(), visit_notes: this.editedNote() });
  }
}
