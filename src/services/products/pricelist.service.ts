import { Injectable } from '@angular/core';
import { Pricelist, PricelistType } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, is, live } from '../../data/sql/rules';
import { ValidityModelService } from '../../sync/validity-model.service';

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

  /** The price list that orders of the sales-force edition use today. */
  async findSalesForcePricelist(): Promise<Pricelist | null> {
    const [pricelist] = await this.findLocalWhereP({
      ...allOf(is('type_id', PricelistType.SFA_APP), live()),
      orderBy: { sort: 'id' },
      limit: 1,
    });
    return pricelist ?? null;
  }
}
