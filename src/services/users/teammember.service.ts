import { Injectable, inject } from '@angular/core';
import { Teammembers } from '../../data/entities/accounts';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';
import { UserService } from './user.service';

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
        equal('teammember_type', 'text', ModelClassName.USER),
        equal('targetable_type', 'text', ModelClassName.ACCOUNT),
        changedSince(since),
      ),
    };
  }

  findLocalAccountTeammembers(userId?: number): Promise<Teammembers[]> {
    const member = userId ? { teammember_type: ModelClassName.USER, teammember_id: userId } : {};
    return this.findLocalP({ ...member, targetable_type: ModelClassName.ACCOUNT });
  }
}
