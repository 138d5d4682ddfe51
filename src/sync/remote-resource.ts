import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import dayjs from 'dayjs';
import { addressBelow } from '../core/address';
import { environment } from '../core/environment';
import { Events } from '../core/events';
import { isUnprocessable } from '../core/failure';
import { HttpNativeService } from '../core/http-native.service';
import { maskSecrets } from '../core/mask';
import { serializeError } from '../core/serialize-error';
import { USER_KEY } from '../core/signed-in-user';
import { streamOf } from '../core/streams';
import type { BaseModel } from '../data/base.model';
import { User } from '../data/entities/accounts';
import { toEntity } from '../data/entity-copy';
import { asList, LocalModelService, type OneOrMany } from '../data/local-model.service';
import { WRITE_CHUNK } from '../data/record-writer';
import type { RemoteFindParams } from '../data/remote-params';
import { HttpFailure, type HttpHeaders, type HttpResponse, NO_ANSWER } from '../platform/http-client';
import { ahead, collect, inBatches, inOrder } from './page-flow';
import { splitLongList } from './in-list-split';
import { changedSince } from './remote-queries';

/** Over a phone network most of a sync is waiting, so questions overlap: as many as browsers have connections. */
export const REQUESTS_AT_A_TIME = 6;

/** A list that never rests is left as it is; the next sync brings the rest. */
const MAX_RESTARTS = 3;

export type Row = Record<string, unknown> & { uuid: string };

export interface PaginationMeta {
  current_page: number;
  total_pages: number;
  count: number;
  total: number;
}

interface Envelope<D> {
  data?: D;
  meta?: { pagination?: PaginationMeta };
}

/** The body of an answer; one without text is answered as it came. */
function readBody<D>(response: HttpResponse | void): Envelope<D> {
  if (!response?.data) return response as unknown as Envelope<D>;
  return JSON.parse(response.data);
}

const dataOf = <D>(body: Envelope<D>): D => body?.data ?? (body as D);

interface Page {
  rows: Row[];
  pagination?: PaginationMeta;
}

/** The REST side of one table: requests and nothing that is stored. */
export abstract class RemoteResource<T extends BaseModel> extends LocalModelService<T> {
  abstract readonly modelApiPath: string;
  readonly modelStorageKey: string = '';
  readonly apiIncludes: string[] = [];

  /** Columns that only the server decides. */
  readonly neverUploaded: string[] = [];

  /** What the user has asked for and the server is still to hear: its rows never ask for it anew. */
  readonly requestFlags: string[] = [];

  /** What the server adds to a row when it is asked to, where the device keeps it in columns. */
  readonly rowParams: RemoteFindParams = {};

  protected readonly httpNative = inject(HttpNativeService);
  protected readonly events = inject(Events);

  /** What a list read asks for, in one question or several; most services declare only this. */
  getRemoteParams(since: string): OneOrMany<RemoteFindParams> | Promise<OneOrMany<RemoteFindParams>> {
    return { query: changedSince(since) };
  }

  /** What a service changes on received rows before they are stored. */
  adaptRemoteRows(rows: Row[]): Row[] | Promise<Row[]> {
    return rows;
  }

  /** The server's rows that belong on this device and changed since the date, as they arrive. */
  async *getRemotePages(since: string): AsyncGenerator<Row[]> {
    const pages = this.readPages(await this.getRemoteParams(since));
    for await (const rows of ahead(inBatches(pages, WRITE_CHUNK))) yield this.adaptRemoteRows(rows);
  }

  async getRemoteDataP(since: string): Promise<Row[]> {
    return collect(this.getRemotePages(since));
  }

  getDefaultRemoteData(since?: string): Observable<Row[]> {
    return streamOf(this.findRemoteP({ query: changedSince(since) }));
  }

  getMobileApiPath(): string {
    return this.modelApiPath;
  }

  getEndpointUrl(): string {
    return this.apiUrl(this.modelApiPath);
  }

  findRemoteP(params: RemoteFindParams = { limit: 50 }, path?: string): Promise<Row[]> {
    return collect(this.readPages(params, path));
  }

  findRemoteData(params: RemoteFindParams, path?: string): Promise<Row[]> {
    return collect(this.requestPages([params], path));
  }

  findRemoteDeleted(since: string): Observable<Row[]> {
    const url = `${this.getEndpointUrl()}/deleted?since=${dayjs(since).format()}`;
    void this.logger.info(url);
    return streamOf(this.read<Row[]>(headers => this.httpNative.get(url, {}, headers)));
  }

  findOneRemoteP({ uuid, params = {} }: { uuid: string; params?: RemoteFindParams }): Promise<Row> {
    return this.readRow(headers => this.httpNative.get(this.rowUrl(uuid), this.getHttpNativeParams(params), headers));
  }

  insertRemoteP(record: object): Promise<Row> {
    const body = this.toBody(record);
    const url = this.getEndpointUrl();
    return this.readRow(headers => {
      const details = {
        section: 'insert-remote',
        url,
        params: JSON.stringify(maskSecrets(body)),
        headers: maskSecrets(headers),
      };
      void this.logger.debug(
        { ...details, method: 'POST', model_name: this.getModelClassName() },
        'Insert remote data',
      );
      return this.httpNative.post(url, body, headers);
    });
  }

  /** Creates the row when the server does not have the uuid yet. */
  updateRemoteP(uuid: string, record: object): Promise<Row> {
    return this.readRow(headers => this.httpNative.patch(this.rowUrl(uuid), this.toBody(record), headers));
  }

  async deleteRemoteP(uuid: string): Promise<Row | null> {
    try {
      return (await this.read<Row>(headers => this.httpNative.delete(this.rowUrl(uuid), {}, headers))) ?? null;
    } catch (error) {
      if (!isUnprocessable(error)) throw error;
      const details = { section: 'delete-remote', model: this.getModelClassName(), uuid, url: this.rowUrl(uuid) };
      const error_object_stringified = JSON.stringify(serializeError(error));
      void this.logger.debug({ ...details, error_object_stringified }, 'Model has been probably already deleted');
      return null;
    }
  }

  async getAuthenticatedUserP(): Promise<User | null> {
    const user = await this.storage.get<object>(USER_KEY);
    return user && toEntity(User, user);
  }

  getModelApiPath(): string {
    return this.modelApiPath;
  }

  getModelStorageKey(): string {
    return this.modelStorageKey;
  }

  logRemoteObject(rows: OneOrMany<object>, message: string): void {
    const plain = (row: object) => Object.fromEntries(Object.entries(row).filter(([name]) => !name.includes('owner.')));
    void this.logger.info({ data: asList(rows).map(plain) }, message);
  }

  publishPagination(pagination?: Omit<PaginationMeta, 'total_pages'>): void {
    if (pagination) this.events.publish('sync:pagination-info', pagination);
    else this.events.publish('sync:pagination-done');
  }

  slog(level: 'error' | 'warn' | 'info' | 'debug', details: object, message: string, section = 'full-sync'): void {
    void this.logger[level]({ ...details, section, model_name: this.getModelClassName() }, message);
  }

  /** What an upload carries: the columns, without what only this device knows. */
  protected toBody(record: object): object {
    const columns = new Set(this.getTableColumns());
    return Object.fromEntries(
      Object.entries(record).filter(([name]) => columns.has(name) && !this.neverUploaded.includes(name)),
    );
  }

  protected apiUrl(path: string): string {
    return `${environment.api.baseUrl}/${environment.api.prefix}/${path}`;
  }

  /** Sends with the token stored now and answers what the body holds. */
  protected async read<D>(send: (headers: Record<string, string>) => Promise<HttpResponse | void>): Promise<D> {
    const { headers } = await this.getRequestOptionsHeaderObject();
    return dataOf(readBody<D>(await send(headers)));
  }

  /** Only an answer that names the record comes from the back end and says that it has it. */
  protected async readRow<R extends object = Row>(
    send: (headers: Record<string, string>) => Promise<HttpResponse>,
  ): Promise<R> {
    const row = await this.read<(R & Partial<Row>) | undefined>(send);
    if (!row?.uuid && !row?.['id']) throw new HttpFailure(NO_ANSWER, 'The answer is no record.', this.getEndpointUrl());
    return row;
  }

  private readPages(params: OneOrMany<RemoteFindParams>, path?: string): AsyncGenerator<Row[]> {
    return this.requestPages(asList(params).flatMap(splitLongList), path);
  }

  private async *requestPages(queries: RemoteFindParams[], path = this.getMobileApiPath()): AsyncGenerator<Row[]> {
    const { headers } = await this.getRequestOptionsHeaderObject();
    // Several questions already overlap.
    const atATime = queries.length === 1 ? REQUESTS_AT_A_TIME : 1;
    const pagesOf = (query: RemoteFindParams) => this.pagesOf(this.apiUrl(path), headers, query, atATime);
    if (queries.length === 1) yield* pagesOf(queries[0]);
    else yield* inOrder(queries, REQUESTS_AT_A_TIME, query => collect(pagesOf(query)));
    this.publishPagination();
  }

  /**
   * The first page tells how many there are; the others are asked for side by side. A row that leaves the list meanwhile
   * moves those behind it forward, past a page that was already read. So when the total has changed, the list is read
   * again from its start, and what is new is handed on.
   */
  private async *pagesOf(
    url: string,
    headers: HttpHeaders,
    query: RemoteFindParams,
    atATime: number,
  ): AsyncGenerator<Row[]> {
    const handedOn = new Set<string>();
    const ask = (page: number | undefined) => this.readPage(url, headers, { ...query, page });
    const newIn = ({ rows }: Page) => {
      const fresh = rows.filter(row => !handedOn.has(row.uuid));
      for (const { uuid } of fresh) if (uuid) handedOn.add(uuid);
      return fresh;
    };
    for (let restarts = 0, isSteady = false; !isSteady; restarts++) {
      const first = await ask(query.page);
      yield newIn(first);
      const { current_page, total_pages, total } = first.pagination ?? { current_page: 1, total_pages: 1, total: 0 };
      const others = Array.from({ length: Math.max(0, total_pages - current_page) }, (_, i) => current_page + 1 + i);
      isSteady = true;
      for await (const page of inOrder(others, atATime, ask)) {
        yield newIn(page);
        isSteady = page.pagination?.total === total || restarts >= MAX_RESTARTS;
        if (!isSteady) break;
      }
    }
  }

  private async readPage(url: string, headers: HttpHeaders, query: RemoteFindParams): Promise<Page> {
    const sent = this.getHttpNativeParams(query);
    const body = readBody<Row[]>(await this.httpNative.get(url, sent, headers));
    const rows = dataOf(body);
    // Taken for an empty list, it would hide what the device has.
    if (!Array.isArray(rows)) throw new HttpFailure(NO_ANSWER, 'The answer is no list.', url);
    const pagination = body.meta?.pagination;
    if (pagination && pagination.current_page < pagination.total_pages) {
      this.publishPagination(pagination);
      this.slog('debug', { url, params: JSON.stringify(sent), number: query.page }, 'Fetched page of remote data');
    }
    return { rows, pagination };
  }

  private rowUrl(uuid: string): string {
    return addressBelow(this.getEndpointUrl(), uuid);
  }
}
