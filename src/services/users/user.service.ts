import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { toJsonText } from '../../core/json';
import { maskSecrets } from '../../core/mask';
import { userKey } from '../../core/signed-in-user';
import { streamOf } from '../../core/streams';
import { User } from '../../data/entities/accounts';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among, live } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { AppName, AppStateService } from './app-state.service';
import { walkManagementTree } from './management-tree';

const APPROVAL_PERMISSION = 'visit_plan_approval_brisco_app';

type Member = Pick<User, 'id' | 'manager_id'>;

/** The colleagues of the signed-in user's country and the management tree they form. */
@Injectable({ providedIn: 'root' })
export class UserService extends RemoteModelService<User> {
  readonly modelType = User;
  readonly tableAlias = 'user';
  readonly modelApiPath = 'users';
  override readonly modelStorageKey = 'users';
  private readonly appState = inject(AppStateService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    const isSalesForce = this.appState.state.appInfo?.name === AppName.SFA;
    return {
      limit: 1000,
      appends: ['fullname', 'full_name', 'timezone', 'number_decoration'],
      query: all(
        { ...equal('country_id', 'integer', user?.country_id), id: 'country' },
        changedSince(since),
        isSalesForce ? equal('left_varnhold', 'integer', 0) : equal('is_active', 'integer', 1),
      ),
    };
  }

  override async adaptRemoteRows(rows: Row[]): Promise<Row[]> {
    await this.noteApprovers(rows as unknown as User[]);
    return rows.map(row => ({ ...row, assigned_roles: toJsonText((row['roles'] as User['roles'])?.data) }));
  }

  /** The signed-in user as the back end knows him now. */
  remoteWhoAmIP(timeout?: number): Promise<User> {
    const url = this.apiUrl('whoami');
    return this.readRow<User>(headers => {
      void this.logger.debug({ url, headers: JSON.stringify(maskSecrets(headers)) }, 'whoAmI call.');
      return this.httpNative.get(url, {}, headers, timeout);
    });
  }

  getUserById(id: number): Observable<User | null> {
    return streamOf(this.findOneLocalP({ id, deleted_at: null }));
  }

  async getMinionList(user?: Member | null): Promise<User[]> {
    const manager = user ?? (await this.getAuthenticatedUserP());
    return manager?.id ? this.findLocalP({ deleted_at: null, manager_id: manager.id }) : [];
  }

  async getMinionsTree({ user, minions = [] }: { user: Member; minions?: User[] }): Promise<User[]> {
    const reports = await this.readReportsBelow(user.id!);
    const below = walkManagementTree(
      user,
      id => reports.get(id) ?? [],
      userId => void this.logger.debug({ section: 'getMinionsTree', userId }, 'Loop found on mionions tree query.'),
    );
    const known = new Set(minions.map(({ id }) => id));
    minions.push(...below.filter(({ id }) => !known.has(id)));
    return minions;
  }

  async getUsersMinionIds(user: Member): Promise<number[]> {
    return (await this.getMinionsTree({ user })).map(({ id }) => id!);
  }

  /** Those of the user's tree, himself included, who manage somebody. */
  async getTeamManagerList(user: Member): Promise<User[]> {
    const ids = [...(await this.getUsersMinionIds(user)), user.id];
    const managers: { id: number }[] = await this.getEntityManager().query(
      `SELECT manager.id FROM users manager INNER JOIN users report ON report.manager_id = manager.id
       WHERE manager.id IN (SELECT value FROM json_each(?)) GROUP BY manager.id`,
      [JSON.stringify(ids)],
    );
    return this.findLocalWhereP({
      ...allOf(
        among(
          'id',
          managers.map(({ id }) => id),
        ),
      ),
      orderBy: { sort: 'fullname', order: 'ASC' },
    });
  }

  /** Colleagues who may approve visit plans; the table of users does not keep their permissions. */
  async getApproverIds(): Promise<number[]> {
    return (await this.storage.get<number[]>(await this.approversKey())) ?? [];
  }

  private async noteApprovers(received: User[]): Promise<void> {
    const changed = new Set(received.map(({ id }) => id));
    const kept = (await this.getApproverIds()).filter(id => !changed.has(id));
    const approvers = received.filter(({ permissions }) => permissions?.data?.includes(APPROVAL_PERMISSION));
    await this.storage.set(await this.approversKey(), [...kept, ...approvers.map(({ id }) => id!)]);
  }

  private async approversKey(): Promise<string> {
    return userKey((await this.getAuthenticatedUserP())?.username ?? '', 'users.approvers');
  }

  /** Reads the tree level by level: one query a level, not one a manager. */
  private async readReportsBelow(id: number): Promise<Map<number, User[]>> {
    const reports = new Map<number, User[]>();
    for (let level = [id]; level.length;) {
      const rows = await this.findLocalWhereP(allOf(live(), among('manager_id', level)));
      const byManager = Map.groupBy(rows, row => row.manager_id!);
      level.forEach(manager => reports.set(manager, byManager.get(manager) ?? []));
      level = rows.map(row => row.id!).filter(below => !reports.has(below));
    }
    return reports;
  }
}
