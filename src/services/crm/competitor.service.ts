import { inject, Injectable } from '@angular/core';
import { Competitor } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { Network } from '../../platform/network';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';

/** The brands against which opportunities are won or lost. */
@Injectable({ providedIn: 'root' })
export class CompetitorService extends RemoteModelService<Competitor> {
  readonly modelType = Competitor;
  readonly tableAlias = 'competitor';
  readonly modelApiPath = 'competitors';
  override readonly modelStorageKey = 'competitors';

  private readonly network = inject(Network);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    return { query: all(equal('owner_id', 'integer', user?.id), changedSince(since)) };
  }

  /** No sync brings the competitors: what shows them asks for them first. */
  async downloadOnce(): Promise<void> {
    if (this.network.online && !(await this.countWhereP())) await this.synchroniseOneWayP();
  }
}
