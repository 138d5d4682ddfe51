import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { chunksOf } from '../../core/chunks';
import { addSeconds, formatUtc, parseUtc, utcNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { streamOf } from '../../core/streams';
import { Account } from '../../data/entities/accounts';
import { Case, CaseInternalStatus } from '../../data/entities/tasks';
import { allOf, among, live } from '../../data/sql/rules';
import { MAX_ITEMS_PER_RULE } from '../../sync/in-list-split';
import { uploadOwn } from '../../sync/own-uploads';
import { collect, inOrder } from '../../sync/page-flow';
import { RemoteModelService } from '../../sync/remote-model.service';
import { REQUESTS_AT_A_TIME, type Row } from '../../sync/remote-resource';
import { type NotTaken, throwFirst, uploadEach } from '../../sync/upload-all';
import { liveValues } from '../live-values';
import { caseJoins } from './case-joins';

type StatusFilter = { internal_status_sid: string } | { or: { internal_status_sid: string }[] };

/** A copy is younger than its original, but by another clock. */
const CLOCKS_DIFFER_S = 86_400;

const OPEN: StatusFilter = { internal_status_sid: CaseInternalStatus.OPEN };
const CLOSED: StatusFilter = {
  or: [{ internal_status_sid: CaseInternalStatus.CLOSED }, { internal_status_sid: CaseInternalStatus.DISMISSED }],
};

/** The back end of the cases gives a new case its own uuid and id, so none is sent. */
const SENT = [
  'description',
  'summary',
  'reporter_uuid',
  'account_id',
  'source_sid',
  'contact_id',
  'address_id',
  'symptom_level_1_sid',
  'symptom_level_2_sid',
  'symptom_level_3_sid',
  'marketing_sales_unit_sid',
  'business_unit_sid',
  'business_area_sid',
] as const satisfies (keyof Case)[];

/** The back end may fill what was left open and trim texts. */
const isCopy = (record: Case, row: Row): boolean =>
  SENT.every(name => !record[name] || String(row[name] ?? '').trim() === String(record[name]).trim());

const withUtcStamps = (row: Row): Row => {
  const stamps = ['created_at', 'updated_at'].filter(name => row[name]);
  return { ...row, ...Object.fromEntries(stamps.map(name => [name, formatUtc(parseUtc(row[name] as string))])) };
};

/** Complaints and service requests, kept by a back end of their own. */
@Injectable({ providedIn: 'root' })
export class CaseService extends RemoteModelService<Case> {
  readonly modelType = Case;
  readonly tableAlias = 'case_data';
  readonly modelApiPath = 'cases';
  override readonly modelStorageKey = 'cases';

  override getEndpointUrl(): string {
    return `${environment.cm.baseUrl}/${environment.cm.prefix}/${this.modelApiPath}`;
  }

  validate({ summary, description }: Partial<Case>): boolean {
    return (summary ?? null) !== null && (description ?? null) !== null;
  }

  findLocalAccountCases(accountId: number | null): Observable<Case[]> {
    return streamOf(this.findLocalWhereP(allOf(live(), among('account_id', [accountId])), caseJoins));
  }

  // Requests

  async getAccountFilterRules(): Promise<{ account_id: number }[]> {
    const ids = await liveValues(this.databaseService, Account, 'id');
    return ids.map(account_id => ({ account_id }));
  }

  async getFilterByAccounts(status: StatusFilter = OPEN, accounts?: { account_id: number }[]): Promise<string> {
    return JSON.stringify({ where: { and: [{ or: accounts ?? (await this.getAccountFilterRules()) }, status] } });
  }

  /** Always all cases of that status: the back end knows no date filter. */
  override async getRemoteDataP(_since: string, status: StatusFilter = OPEN): Promise<Row[]> {
    const parts = chunksOf(await this.getAccountFilterRules(), MAX_ITEMS_PER_RULE);
    return collect(inOrder(parts, REQUESTS_AT_A_TIME, accounts => this.findCases(status, accounts)));
  }

  private async findCases(status: StatusFilter, accounts: { account_id: number }[]): Promise<Row[]> {
    const params = { filter: await this.getFilterByAccounts(status, accounts) };
    const url = this.getEndpointUrl();
    const details = { url, params: JSON.stringify(params), method: 'GET' };
    this.slog('debug', details, 'Finding remote data', 'find-remote');
    const found = await this.read<Row[]>(headers => this.httpNative.get(url, params, headers));
    return Array.isArray(found) ? found : [];
  }

  findRemoteClosedCasesP(since: string): Promise<Row[]> {
    return this.getRemoteDataP(since, CLOSED);
  }

  override async insertRemoteP(record: Partial<Case>): Promise<Row> {
    const body = Object.fromEntries(SENT.map(name => [name, record[name]]));
    const url = this.getEndpointUrl();
    this.slog('debug', { url, params: JSON.stringify(body), method: 'POST' }, 'Insert remote', 'insert-remote');
    return this.readRow(headers => this.httpNative.post(url, body, headers));
  }

  override updateRemoteP(_uuid: string, record: Partial<Case>): Promise<Row> {
    return this.insertRemoteP(record);
  }

  // Synchronisation

  /** Cases are only created from here. */
  override getLocalDataP(): Promise<Case[]> {
    return this.findLocalP({ id: null, synced_at: null, deleted_at: null });
  }

  override async synchroniseP(): Promise<void> {
    const started = utcNow();
    const since = (await this.getLatestSyncDateP()) ?? environment.synchronisation.initialDate;
    this.slog('debug', { last_sync_isodate: since }, 'Synchronising model');
    this.slog('debug', {}, 'Retrieving remote changes since last sync');
    const closed = await this.findRemoteClosedCasesP(since);
    this.slog('debug', { number: closed.length }, 'Removing closed and dissmissed cases from local.');
    await this.removeClosedCasesLocal(closed);
    const open = await this.getRemoteDataP(since);
    this.slog('debug', { number: open.length }, open.length ? 'Remote changes retrieved' : 'No remote changes found');

    await this.publishProgress('fetchLocal');
    const created = await this.getLocalDataP();
    this.slog(
      'debug',
      { number: created.length },
      created.length ? 'Local changes retrieved' : 'No local changes found',
    );
    const known = new Set((await this.findLocalP()).map(({ uuid }) => uuid));
    const arrived = open.filter(({ uuid }) => !known.has(uuid as string));
    await this.publishProgress('updateLocal');
    // Before they are stored: the next sync would take them for known.
    const { waiting } = await this.removeHandedOver(created, arrived);
    await this.storeFromServer(open.map(withUtcStamps));

    await this.publishProgress('updateRemote');
    throwFirst(await uploadOwn(this, waiting, record => this.handOver(record)));
    await this.storeSyncDate('date', started);
    await this.publishProgress('done');
  }

  async removeClosedCasesLocal(closed: Row[]): Promise<void> {
    const value = closed.map(({ id }) => id as number);
    const stored = await this.findLocalWhereP(allOf(among('id', value)));
    if (stored.length) await this.deleteLocalP(stored);
  }

  /** Of the other cases only those are read that may be copies of these. */
  override async uploadDueP(created: Case[]): Promise<NotTaken[]> {
    const accounts = [...new Set(created.map(({ account_id }) => account_id!))].map(account_id => ({ account_id }));
    const earliest = addSeconds(created.map(record => record.created_at ?? '').sort()[0], -CLOCKS_DIFFER_S);
    const open = (await this.findCases(OPEN, accounts)).map(withUtcStamps);
    const stored = await this.readStored(open);
    const arrived = open.filter(row => !stored.has(row.uuid) && (row['created_at'] as string) >= earliest);
    const { waiting, copies } = await this.removeHandedOver(created, arrived);
    await this.storeFromServer(copies);
    return uploadEach(waiting, record => this.handOver(record));
  }

  /**
   * When the answer to an earlier try got lost, the back end's copy is among the cases that have arrived since, and
   * sending the case again would double it. Answers the cases that are still to be sent, and the copies of the others.
   */
  private async removeHandedOver(created: Case[], arrived: Row[]): Promise<{ waiting: Case[]; copies: Row[] }> {
    const waiting: Case[] = [];
    const copies: Row[] = [];
    for (const record of created) {
      const copy = arrived.find(row => !copies.includes(row) && isCopy(record, row));
      if (copy) {
        copies.push(copy);
        await this.deleteLocalP(record);
      } else waiting.push(record);
    }
    return { waiting, copies };
  }

  /** The back end's copy takes the place of the one that was made here. */
  private async handOver(record: Case): Promise<void> {
    this.slog('debug', { uuid: record.uuid }, 'Inserting remote');
    const answer = await this.insertRemoteP(record);
    if (answer.uuid !== record.uuid) await this.deleteLocalP(record);
    await this.storeFromServer([withUtcStamps(answer)]);
  }
}
