import { Injectable, inject } from '@angular/core';
import { Teammembers } from '../../data/entities/accounts';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import { UserService } from './user.service';

const USER_TYPE = 'TarvikPackages\\CrmModel\\Models\\User';
const ACCOUNT_TYPE = 'TarvikPackages\\CrmModel\\Models\\Account';

/** Which accounts the signed-in user and his direct reports work for. */
@Injectable({ providedIn: 'root' })
export class TeammemberService extends RemoteModelService<Teammembers> {
  readonly modelType = Teammembers;
  readonly tableAlias = 'teammember';
  readonly modelApiPath = 'teammembers';
  override readonly modelStorageKey = 'teammembers';
  private readonly userService = inject(UserService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    const reports = await this.userService.getMinionList(user);
    return {
      appends: ['email', 'job_title', 'phoneno1'],
      query: all(
        isIn('teammember_id', 'integer', [...reports.map(({ id }) => id), user?.id]),
        equal('teammember_type', 'text', USER_TYPE),
        equal('targetable_type', 'text', ACCOUNT_TYPE),
        changedSince(since),
      ),
    };
  }

  findLocalAccountTeammembers(userId?: number): Promise<Teammembers[]> {
    const member = userId ? { teammember_type: USER_TYPE, teammember_id: userId } : {};
    return this.findLocalP({ ...member, targetable_type: ACCOUNT_TYPE });
  }
}
