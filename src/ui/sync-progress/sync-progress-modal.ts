import { Injectable, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { SyncProgress } from '../../background/sync-progress';
import { Events } from '../../core/events';

@Injectable({ providedIn: 'root' })
export class SyncProgressModal extends SyncProgress {
  private readonly modalController = inject(ModalController);
  private readonly events = inject(Events);

  async present(): Promise<void> {
    // The modal closes itself at the end of the sync, which can come before the modal is there.
    let isOver = false;
    const end = this.events.subscribe('sync:finished', () => (isOver = true));
    try {
      const { SynchronisationModalPage } = await import('./synchronisation-modal.page');
      const modal = await this.modalController.create({ component: SynchronisationModalPage });
      await modal.present();
      if (isOver) await modal.dismiss();
    } finally {
      end.unsubscribe();
    }
  }
}
