/*
 * Keeps the lines of direct orders in the local database and on the server. Changes to lines are
 * written together with the price of their order, so that the two cannot drift apart locally.
 * `syncLocalAndRemote` then compares both sides by uuid and sends the differences, with the local
 * lines as the truth.
 */
import { Injectable } from '@angular/core';
import { DirectOrder, DirectOrderProduct } from '../../data/entities/orders';
import { toEntity } from '../../data/entity-copy';
import type { Writable } from '../../data/local-model.service';
import { changeTime, writeRecordsIn } from '../../data/record-writer';
import { currentUuid } from '../../data/replaced-uuids';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, equal } from '../../sync/remote-queries';
import { isSameLine } from './order-comparison';
import { changesOf } from './order-downloads';

@Injectable({ providedIn: 'root' })
export class DirectOrderProductService extends RemoteModelService<DirectOrderProduct> {
  readonly modelType = DirectOrderProduct;
  readonly tableAlias = 'direct_order_product';
  readonly modelApiPath = 'direct-order-products';
  override readonly modelStorageKey = 'direct-order-products';
  override readonly copyBackFields = ['id', 'direct_order_id'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const changes = await changesOf(this.databaseService, 'direct_orders', 'direct_order_id', since);
    return changes.map(params => ({ ...params, appends: ['false'] }));
  }

  /** Stores lines with the total that they make: all, or nothing. A line that is gone meanwhile stays so. */
  async storeWithTotal(
    lines: Writable<DirectOrderProduct>[],
    { uuid, price }: Pick<DirectOrder, 'uuid' | 'price'>,
  ): Promise<void> {
    // A line's uuid may have been replaced since the caller read it, so it is brought up to date
    // before the lookup. Lines without one are new.
    const current = lines.map(line => (line.uuid ? { ...line, uuid: currentUuid(line.uuid) } : line));
    const known = await this.readStored(current);
    // Of a new line and the known uuids A and B, where B is no longer stored, the new line and A
    // are written. Writing B would bring it back.
    const stored = current.filter(line => !line.uuid || known.has(line.uuid));
    await this.upsertLocalP(stored, manager =>
      writeRecordsIn(manager, DirectOrder, [toEntity(DirectOrder, { uuid, price })]),
    );
  }

  /** Removes a line and stores the total without it: both, or neither. */
  async removeWithTotal({ uuid }: DirectOrderProduct, total: Pick<DirectOrder, 'uuid' | 'price'>): Promise<void> {
    const stored = await this.findOneLocalP({ uuid });
    // The server may know this line, so it is only marked as deleted; `syncLocalAndRemote` then
    // misses it among the local lines and deletes it remotely. A line that was never synced can go
    // at once.
    if (stored?.synced_at) return this.storeWithTotal([{ uuid, deleted_at: changeTime(stored) }], total);
    // Already gone: the total is left alone too.
    if (!stored) return;
    await this.connection.transaction(async manager => {
      await manager.delete(DirectOrderProduct, uuid);
      await writeRecordsIn(manager, DirectOrder, [toEntity(DirectOrder, total)]);
    });
  }

  /** Makes the server's lines of the order equal to the local ones. */
  async syncLocalAndRemote(order: Pick<DirectOrder, 'id' | 'uuid'>): Promise<void> {
    this.log({ uuid: order.uuid }, 'Comparing the order products with the remote data.');
    const found = await this.findRemoteP({ query: all(equal('direct_order_uuid', 'integer', order.uuid)) });
    const server = new Map(found.map(row => [row.uuid, row]));
    const lines = await this.findLocalP({ deleted_at: null, direct_order_uuid: order.uuid });
    const local = new Set(lines.map(({ uuid }) => uuid));
    // With A and B here and B and C on the server, C is deleted there, A is created, and B is sent
    // only if its content differs.
    const onlyRemote = [...server.keys()].filter(uuid => !local.has(uuid));
    const onlyLocal = lines.filter(({ uuid }) => !server.has(uuid));
    const changed = lines.filter(line => server.has(line.uuid) && !isSameLine(line, server.get(line.uuid)!));
    this.log({ uuids: onlyRemote }, 'All order products that need to be deleted remotelly');
    this.log({ uuids: onlyLocal.map(({ uuid }) => uuid) }, 'All order products that need to be created remotelly');
    this.log({ uuids: changed.map(({ uuid }) => uuid) }, 'All order products that need to be updated remotelly');

    for (const uuid of onlyRemote) await this.deleteRemoteP(uuid);
    for (const line of onlyLocal) {
      // A line made before its order had a server id gets it now; an id that is already set stays.
      line.direct_order_id ||= order.id;
      await this.syncToRemoteP(line.uuid, line);
    }
    for (const line of changed) await this.syncToRemoteP(line.uuid, line);
  }

  private log(details: object, message: string): void {
    this.slog('info', details, message, 'single-sync');
  }
}
