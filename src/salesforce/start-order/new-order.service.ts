/*
 * Lets the user choose an account in a dialog and starts an order for it. The account query leaves
 * out prospects, and the order itself is made and opened by `StartOrderService`.
 */
import { inject, Injectable } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { is } from '../../data/sql/rules';
import { type AccountChoice, SelectAccountPopup } from '../account-picker/select-account.popup';
import { StartOrderService } from './start-order.service';

/** Starts an order of an account that the user chooses first. Prospects cannot order yet. */
@Injectable({ providedIn: 'root' })
export class NewOrderService {
  private readonly modals = inject(ModalController);
  private readonly startOrder = inject(StartOrderService);

  async open(): Promise<void> {
    const modal = await this.modals.create({
      component: SelectAccountPopup,
      componentProps: { extraQuery: { query: is('is_prospect', 0) }, filterOut: 'shipTo' },
    });
    await modal.present();
    // Resolves after the dialog is gone, so `start` needs no callback to close it. Without a
    // choice there is no account and nothing is started.
    const { data } = await modal.onDidDismiss<AccountChoice>();
    if (data?.account) await this.startOrder.start(data.account);
  }
}
