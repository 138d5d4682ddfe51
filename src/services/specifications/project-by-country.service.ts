import { Injectable } from '@angular/core';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { ProjectService } from './project.service';

/** All projects of the user's country, for opportunities. */
@Injectable({ providedIn: 'root' })
export class ProjectByCountryService extends ProjectService {
  /** A date of its own: else the projects of specifications, downloaded just before, would always stand in its way. */
  override readonly modelStorageKey = 'projects-by-country';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    return { query: all(equal('country_id', 'integer', user?.country_id), changedSince(since)) };
  }

  protected override async isIncomplete(): Promise<boolean> {
    return false;
  }
}
