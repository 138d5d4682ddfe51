import { Injectable, inject } from '@angular/core';
import type { User } from '../../data/entities/accounts';
import { Attendee, Visit } from '../../data/entities/visits';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { Companion } from '../../data/record-writer';
import type { RemoteFindParams, RemoteRuleQuery } from '../../data/remote-params';
import { isHidden } from '../../data/row-stamps';
import { allOf, among, anyOf, is, live } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { liveValues } from '../live-values';
import { included, uniqueBy } from '../common/included';
import { ModelClassName } from '../common/model-classes';
import { AppName, AppStateService } from '../users/app-state.service';
import { UserService } from '../users/user.service';
import { crmAttendees, salesForceAttendees } from './attendee-queries';

const usersOf = (attendee: object): User[] => included<User>(attendee, 'attendable').filter(({ username }) => username);

const pairOf = ({ targetable_id, attendable_id }: Partial<Attendee>): string => `${targetable_id}/${attendable_id}`;

/** Who takes part in visits: colleagues in the CRM edition, contacts as well in the sales-force edition. */
@Injectable({ providedIn: 'root' })
export class VisitAttendeeService extends RemoteModelService<Attendee> {
  readonly modelType = Attendee;
  readonly tableAlias = 'visit_attendee';
  readonly modelApiPath = 'attendees';
  override readonly modelStorageKey = 'visit-attendees';
  override readonly apiIncludes = ['attendable'];
  override readonly copyBackFields = ['id', 'targetable_id'];
  private readonly appState = inject(AppStateService);
  private readonly users = inject(UserService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const visits = await liveValues(this.databaseService, Visit, 'id');
    const changes = await this.changesBelow('targetable_id', 'string', visits, since);
    return Promise.all(changes.map(ofVisits => this.kept(ofVisits)));
  }

  /** The part of the visits' attendees that this device keeps. */
  attendeesOf(visitIds: number[]): Promise<RemoteFindParams> {
    return this.kept(all(isIn('targetable_id', 'string', visitIds)));
  }

  /** In the CRM edition a person who is stored as taking part in a visit is not taken over again. */
  override async adaptRemoteRows(rows: Row[]): Promise<Row[]> {
    if (!this.isCrm) return rows;
    const known = new Set((await this.findByVisits(rows)).filter(stored => !isHidden(stored)).map(pairOf));
    return rows.filter(row => usersOf(row).length > 0 && !known.has(pairOf(row)));
  }

  override async syncIncludesP(data: OneOrMany<Writable<Attendee>>): Promise<OneOrMany<Attendee>> {
    const people = this.isCrm ? uniqueBy(asList(data).flatMap(usersOf), 'id') : [];
    if (people.length) await this.users.storeFromServer(people);
    return data as OneOrMany<Attendee>;
  }

  override async upsertLocalP<D extends OneOrMany<Writable<Attendee>>>(
    data: D,
    companion?: Companion<Attendee>,
  ): Promise<D extends unknown[] ? Attendee[] : Attendee> {
    if (!this.isCrm || Array.isArray(data)) return super.upsertLocalP(data, companion);
    return (await this.addOnce(data, companion)) as D extends unknown[] ? Attendee[] : Attendee;
  }

  /** The back end has no PATCH for attendees: a POST with a known uuid changes the row. */
  override updateRemoteP(_uuid: string, attendee: object): Promise<Row> {
    return this.insertRemoteP(attendee);
  }

  getVisitAttendeesP({
    visit,
    ingnoreDeleted = true,
  }: {
    visit: Pick<Visit, 'id' | 'uuid'>;
    ingnoreDeleted?: boolean;
  }): Promise<Attendee[]> {
    // Some attendees know only the server id of their visit, others only its uuid.
    const links = [is('targetable_uuid', visit.uuid), ...(visit.id ? [is('targetable_id', visit.id)] : [])];
    const kept = ingnoreDeleted ? [live()] : [];
    return this.findLocalWhereP(allOf(is('targetable_type', ModelClassName.VISIT), anyOf(...links), ...kept));
  }

  private get isCrm(): boolean {
    return this.appState.state.appInfo?.name === AppName.BRC;
  }

  /** Nobody takes part twice; who was taken out comes back. */
  private async addOnce(attendee: Writable<Attendee>, companion?: Companion<Attendee>): Promise<Attendee> {
    const { uuid, targetable_id, targetable_uuid, attendable_id, attendee_type_id } = attendee;
    const visit = anyOf(among('targetable_id', [targetable_id]), among('targetable_uuid', [targetable_uuid]));
    const [stored] = await this.findLocalWhereP(allOf(visit, is('attendable_id', attendable_id)));
    if (!stored || stored.uuid === uuid) return super.upsertLocalP(attendee, companion);
    if (!stored.deleted_at) return stored;
    const revived = { deleted_at: null, attendee_type_id: attendee_type_id ?? stored.attendee_type_id };
    return (await this.updateLocal(stored.uuid, revived, companion)) ?? stored;
  }

  private async kept(ofVisits: RemoteRuleQuery): Promise<RemoteFindParams> {
    if (this.isCrm) return crmAttendees(ofVisits);
    const user = await this.getAuthenticatedUserP();
    return salesForceAttendees(ofVisits, user ? await this.users.getUsersMinionIds(user) : []);
  }

  private findByVisits(rows: Partial<Attendee>[]): Promise<Attendee[]> {
    return this.findLocalWhereP(allOf(among('targetable_id', [...new Set(rows.map(row => row.targetable_id))])));
  }
}
