import { Injectable } from '@angular/core';
import { formatUtc, parseUtc, utcToday } from '../../core/dates';
import { Pricelist, PricelistType } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, is, live } from '../../data/sql/rules';
import { hideDeletedRows } from '../../sync/deletion-check';
import { ValidityModelService } from '../../sync/validity-model.service';

const WEEKS_AHEAD = 6;

@Injectable({ providedIn: 'root' })
export class PricelistService extends ValidityModelService<Pricelist> {
  readonly modelType = Pricelist;
  readonly tableAlias = 'pricelist';
  readonly modelApiPath = 'pricelists';
  override readonly modelStorageKey = 'pricelists';

  /** There are few price lists, so each download brings them all. */
  override getRemoteParams(): RemoteFindParams {
    return { appends: ['false'], limit: 200 };
  }

  /** One that the office has deleted must not set the prices of new orders. */
  override async synchroniseOneWayP(): Promise<void> {
    await super.synchroniseOneWayP();
    await hideDeletedRows(this);
  }

  /** The price list that orders of the sales-force edition use today. */
  async findSalesForcePricelist(): Promise<Pricelist | null> {
    const [pricelist] = await this.findLocalWhereP({
      ...allOf(is('type_id', PricelistType.SFA_APP), live()),
      orderBy: { sort: 'id' },
      limit: 1,
    });
    return pricelist ?? null;
  }

  /** Orders that were begun before keep it. */
  async hasEnded(id: number): Promise<boolean> {
    const pricelist = await this.getRepository().findOneBy({ id });
    return !!pricelist?.valid_to && pricelist.valid_to.slice(0, 10) < utcToday();
  }

  /** Those that follow it soon: their products must be there on the first day. */
  async findComingSalesForcePricelists(): Promise<number[]> {
    const last = formatUtc(parseUtc(utcToday()).add(WEEKS_AHEAD, 'week'));
    const rows: { id: number }[] = await this.connection.query(
      `SELECT id FROM pricelists WHERE type_id = ? AND deleted_at IS NULL AND valid_from > ? AND valid_from <= ?`,
      [PricelistType.SFA_APP, utcToday(), last],
    );
    return rows.map(({ id }) => id);
  }
}
