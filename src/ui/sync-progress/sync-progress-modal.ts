import { Injectable, inject } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { SyncProgress } from '../../background/sync-progress';

@Injectable({ providedIn: 'root' })
export class SyncProgressModal extends SyncProgress {
  private readonly modalController = inject(ModalController);

  async present(): Promise<void> {
    const { SynchronisationModalPage } = await import('./synchronisation-modal.page');
    const modal = await this.modalController.create({ component: SynchronisationModalPage });
    await modal.present();
  }
}
