import { Injectable, inject } from '@angular/core';
import { addressBelow } from '../../core/address';
import { utcNow } from '../../core/dates';
import { Events } from '../../core/events';
import { isMissing, isNetworkFailure } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { parseJson } from '../../core/json';
import { serializeError } from '../../core/serialize-error';
import { SapTransferOrder, SapTransferOrderStatus } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { HttpFailure } from '../../platform/http-client';
import { Network } from '../../platform/network';
import { RemoteModelService } from '../../sync/remote-model.service';
import { any } from '../../sync/remote-queries';
import { targetQuantity } from './target-quantity';

const BRIEFLY_MS = 2000;
const UNTIL_CLOSED = { color: 'danger', buttons: [{ text: 'OK', role: 'cancel' }] };

function refusalOf(error: unknown): string {
  if (!(error instanceof HttpFailure)) return String(error);
  return parseJson<{ message?: string }>(error.error, {}).message ?? String(error.error);
}

/** Items of warehouse transfers that the user confirms on the spot. */
@Injectable({ providedIn: 'root' })
export class TransferOrderService extends RemoteModelService<SapTransferOrder> {
  readonly modelType = SapTransferOrder;
  readonly tableAlias = 'sap_transfer_orders';
  readonly modelApiPath = 'sap-transfer-orders';
  override readonly modelStorageKey = 'sap-transfer-orders';

  private readonly network = inject(Network);
  private readonly feedback = inject(Feedback);
  private readonly bus = inject(Events);
  private readonly running = new Map<string, Promise<SapTransferOrder | undefined>>();

  /** Every download brings all items. */
  override getRemoteParams(): RemoteFindParams {
    return { query: any(), limit: 1000, appends: ['false'] };
  }

  async getAllWarehouses(): Promise<string[]> {
    const rows: { Lgnum: string }[] = await this.connection.query(
      'SELECT DISTINCT Lgnum FROM sap_transfer_orders WHERE Lgnum IS NOT NULL ORDER BY Lgnum',
    );
    return rows.map(({ Lgnum }) => Lgnum);
  }

  /**
   * The item counts as processed only when the server has said so. Who no longer waited and asks again gets the answer
   * to his first request.
   */
  startProcessing(item: SapTransferOrder): Promise<SapTransferOrder | undefined> {
    const end = () => {
      this.running.delete(item.uuid);
      // The user may be back at the list, which still offers the item.
      this.bus.publish('view:update');
    };
    const running = this.running.get(item.uuid) ?? this.process(item).finally(end);
    this.running.set(item.uuid, running);
    return running;
  }

  private async process(item: SapTransferOrder): Promise<SapTransferOrder | undefined> {
    if (!this.network.online) {
      await this.feedback.presentToast({ header: 'No internet connection', ...UNTIL_CLOSED });
      return undefined;
    }
    const status_id = SapTransferOrderStatus.PROCESSED;
    try {
      const { headers } = await this.getRequestOptionsHeaderObject();
      const url = addressBelow(this.getEndpointUrl(), item.uuid);
      const body = { ...this.toBody({ ...item, status_id }), NsolaNumber: targetQuantity(item) };
      const { data } = await this.httpNative.put(url, body, headers);
      if (!data) return undefined;
    } catch (error) {
      this.slog('warn', { error: serializeError(error) }, 'Transfer order not processed', 'transfer-order');
      const confirmed = await this.readConfirmed(item.uuid);
      // It arrived although its answer did not.
      if (confirmed && isNetworkFailure(error)) return confirmed;
      await this.handleConfirmResponse({ successful: false, message: refusalOf(error) });
      return undefined;
    }
    return this.storeProcessed(item);
  }

  async handleConfirmResponse({ successful, message = '' }: { successful: boolean; message?: string }): Promise<void> {
    await this.feedback.presentToast(
      successful
        ? { header: 'Successfully processed!', message, color: 'success', duration: BRIEFLY_MS }
        : { header: 'Error while processing:', message, ...UNTIL_CLOSED },
    );
  }

  async startScan(): Promise<void> {
    await this.feedback.presentToast({ header: 'Not implemented yet', color: 'warning', duration: BRIEFLY_MS });
  }

  /**
   * The item when the server has it as processed; it is stored so and not offered again. One that the server no longer has
   * leaves the device.
   */
  private async readConfirmed(uuid: string): Promise<SapTransferOrder | undefined> {
    try {
      const row = await this.findOneRemoteP({ uuid });
      if (row['status_id'] !== SapTransferOrderStatus.PROCESSED) return undefined;
      return (await this.storeFromServer([row], { guarded: false }))[0];
    } catch (error) {
      if (isMissing(error)) await this.getRepository().delete({ uuid });
      return undefined;
    }
  }

  private async storeProcessed(item: SapTransferOrder): Promise<SapTransferOrder | undefined> {
    Object.assign(item, { status_id: SapTransferOrderStatus.PROCESSED, processed_at: utcNow() });
    try {
      const [stored] = await this.storeFromServer([item], { guarded: false });
      return stored;
    } catch (error) {
      this.slog('error', { error: serializeError(error) }, 'Processed transfer order not stored', 'transfer-order');
      await this.handleConfirmResponse({ successful: false });
      return undefined;
    }
  }
}
