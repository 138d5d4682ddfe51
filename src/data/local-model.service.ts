import { chunksOf } from '../core/chunks';
import { inject } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import {
  type DataSource,
  type EntityManager,
  type EntityMetadata,
  IsNull,
  type Repository,
  type SelectQueryBuilder,
} from 'typeorm';
import { LoggerService } from '../core/logger.service';
import { type AuthToken, authorization, TOKEN_KEY } from '../core/signed-in-user';
import { streamOf } from '../core/streams';
import type { HttpHeaders } from '../platform/http-client';
import { KeyValueStorage } from '../platform/key-value-storage';
import type { BaseModel } from './base.model';
import { buildCondition, type LocalCondition } from './condition';
import { DatabaseService } from './database.service';
import { toEntity } from './entity-copy';
import { dropEdits, isMerged, noteEdits } from './local-edits';
import type { ModelClass } from './models';
import { changeTime, type Companion, WRITE_CHUNK, writeColumnsIn, writeRecords } from './record-writer';
import { nativeParams, type RemoteFindParams, searchParams } from './remote-params';
import { fillRequired } from './required-values';
import { currentUuid } from './replaced-uuids';
import type { RowStamps } from './row-stamps';
import {
  buildWhere,
  type LeftJoinSpec,
  type LocalRuleQuery,
  type OrderBy,
  type RuleGroup,
  type SqlPart,
} from './sql/rule-query';
import { allOf, among } from './sql/rules';
import { buildCount, buildSelect, type SelectOptions, type TableShape } from './sql/select';

export type OneOrMany<T> = T | T[];
/** Any record that has some of the columns; joined members may be beside them. */
export type Writable<T> = Partial<T> & object;

const LIVE: LocalCondition = { deleted_at: null };

export const asList = <T>(data: OneOrMany<T>): T[] => (Array.isArray(data) ? data : [data]);

/** One local table: what every data service can read and write without a network. */
export abstract class LocalModelService<T extends object> {
  abstract readonly modelType: ModelClass<T>;
  abstract readonly tableAlias: string;
  readonly CHUNKS_LIMIT = 100;

  protected readonly logger = inject(LoggerService);
  protected readonly databaseService = inject(DatabaseService);
  protected readonly storage = inject(KeyValueStorage);
  private shape?: TableShape;

  // Reading

  async findLocalWhereP(query: LocalRuleQuery, joins: LeftJoinSpec[] = []): Promise<T[]> {
    return this.select({ ...query, joins, where: this.buildWhereQuery(query) });
  }

  async findLocalP(
    condition: LocalCondition = LIVE,
    joins: LeftJoinSpec[] = [],
    selection: string[] = [],
  ): Promise<T[]> {
    return this.select({ joins, selection, where: buildCondition(condition, this.tableAlias) });
  }

  async findOneLocalP(condition: LocalCondition = LIVE, joins: LeftJoinSpec[] = []): Promise<T | null> {
    const [first] = await this.select({ joins, limit: 1, where: buildCondition(condition, this.tableAlias) });
    return first ?? null;
  }

  async countWhereP(query?: LocalRuleQuery, joins: LeftJoinSpec[] = []): Promise<number> {
    return this.total({ joins, where: query && this.buildWhereQuery(query) });
  }

  async innerJoinP(
    selection: string[],
    table: string,
    alias: string,
    on: string,
    condition: LocalCondition,
    { sort, order = 'ASC' }: OrderBy = { sort: 'id' },
  ): Promise<Record<string, unknown>[]> {
    const where = buildCondition(condition, this.tableAlias);
    const joined = [...this.columnsOf(table)].map(name => `${alias}.${name} AS ${alias}_${name}`);
    return this.connection.query(
      `SELECT ${[...selection, ...joined].join(', ')} FROM ${this.getTableName()} ${this.tableAlias} ` +
        `INNER JOIN ${table} ${alias} ON ${on}${where ? ` WHERE ${where.text}` : ''} ORDER BY ${sort} ${order}`,
      where?.values,
    );
  }
  count = (condition: LocalCondition = LIVE): Observable<number> =>
    streamOf(this.total({ where: buildCondition(condition, this.tableAlias) }));

  findByUuids(uuids: string[]): Observable<T[]> {
    return streamOf(this.findLocalWhereP(allOf(among('uuid', uuids))));
  }

  attachRelationToModel<M extends object>(
    type: ModelClass,
    model: M,
    idMember: keyof M & string,
    target: string,
  ): Observable<M> {
    const id = model[idMember];
    const related = () => this.databaseService.getRepository(type).findOneBy({ id, deleted_at: IsNull() } as never);
    return streamOf((id ? related() : Promise.resolve(null)).then(row => Object.assign(model, { [target]: row })));
  }

  addAdditionalInformation(model: T): Observable<T> {
    return streamOf(Promise.resolve(model));
  }

  attachRelations(models: T[]): Observable<T[]> {
    return streamOf(Promise.all(models.map(model => firstValueFrom(this.addAdditionalInformation(model)))));
  }

  /** What every list of this table must respect beyond its own query. */
  getReadRules(): RuleGroup | null {
    return null;
  }

  // Writing

  async upsertLocalP<D extends OneOrMany<Writable<T>>>(
    data: D,
    companion?: Companion<T>,
  ): Promise<D extends unknown[] ? T[] : T> {
    const records = asList<Writable<T>>(data).map(record => toEntity(this.modelType, record));
    const received = records.filter(record => (record as Partial<BaseModel>).replaces !== undefined);
    const columns = fillRequired(this.metadata, received);
    if (columns.length) {
      void this.logger.warn(
        { table: this.getTableName(), columns },
        'Values that the server left out are stored empty.',
      );
    }
    await writeRecords(this.connection, this.modelType, records, companion);
    return (Array.isArray(data) ? records : records[0]) as D extends unknown[] ? T[] : T;
  }

  async insertInChunks(records: OneOrMany<Writable<T>>[]): Promise<OneOrMany<T>> {
    const saved = await this.upsertLocalP(records.flat() as Writable<T>[]);
    return saved.length === 1 ? saved[0] : saved;
  }

  async updateLocal(uuid: string, set: Writable<T>, companion?: Companion<T>): Promise<T | undefined> {
    // Read inside: a download that came between would leave the change with a time before the last sync.
    return this.connection.transaction(async manager => {
      const old = await this.findOneLocalP({ uuid });
      if (!old) {
        void this.logger.warn({ table: this.getTableName(), uuid, set }, 'Model not found.');
        return undefined;
      }
      void this.logger.debug({ uuid, old, new: set, table: this.getTableName() }, 'Update model');
      const changed = { ...set, uuid, updated_at: changeTime(old) };
      await noteEdits(manager, this.metadata, [{ old, now: set }]);
      await writeColumnsIn(manager, this.modelType, [changed]);
      const record = toEntity(this.modelType, { ...old, ...changed });
      await companion?.(manager, [record]);
      return record;
    });
  }

  /** Only the stamps are written: the given copies may be older than what is stored. */
  async softDeleteLocalP(data: OneOrMany<Writable<T>>): Promise<OneOrMany<T>> {
    // Read inside, as for an update.
    return this.connection.transaction(async manager => {
      const stored = await this.readStored(asList(data));
      const deleted = asList(data).map(record => {
        const deleted_at = changeTime(stored.get(uuidOf(record)) ?? {});
        const kept = (record as { noRefreshUpdateAt?: boolean }).noRefreshUpdateAt;
        return toEntity(this.modelType, { ...record, deleted_at, ...(kept ? {} : { updated_at: deleted_at }) });
      });
      const known = deleted.filter(record => stored.has(uuidOf(record))) as (T & RowStamps)[];
      const stamps = known.map(record => ({
        uuid: uuidOf(record),
        deleted_at: record.deleted_at,
        updated_at: record.updated_at,
      }));
      // What is edited after it was restored is merged like any other edit.
      const changes = [...stored].map(([uuid, old]) => ({ old: { uuid, ...old }, now: {} }));
      await noteEdits(manager, this.metadata, changes);
      for (const chunk of chunksOf(stamps, WRITE_CHUNK)) await writeColumnsIn(manager, this.modelType, chunk);
      return Array.isArray(data) ? deleted : deleted[0];
    });
  }

  deleteLocalP(data: OneOrMany<Writable<T>>): Promise<OneOrMany<T> | undefined> {
    return this.deleteLocalInChunks(data);
  }

  async deleteLocalInChunks(
    data: OneOrMany<Writable<T>>,
    repository: Repository<object> = this.getRepository() as Repository<object>,
  ): Promise<OneOrMany<T> | undefined> {
    const records = asList(data) as T[];
    const steps = chunksOf(records, records.length > this.CHUNKS_LIMIT ? this.CHUNKS_LIMIT : 1);
    const key = repository.metadata.primaryColumns[0].propertyName;
    const uuids = JSON.stringify(records.map(uuidOf));
    for (const [index, step] of steps.entries()) {
      const details = {
        section: 'delete-in-chunks',
        chunk: index + 1,
        chunk_size: step.length,
        total_chunks: steps.length,
      };
      void this.logger.debug({ ...details, model: this.getModelClassName(), uuid: uuids }, 'delete local in chunks');
      await repository.delete(step.map(record => (record as Record<string, string>)[key]));
    }
    if (isMerged(repository.metadata.tableName)) await dropEdits(this.getEntityManager(), records.map(uuidOf));
    return records.length > 1 ? records : records[0];
  }

  /** What the server knows is deleted there by the next sync; what never left the device just goes. */
  async deleteP(data: OneOrMany<Writable<T>>): Promise<OneOrMany<T> | undefined> {
    const stored = await this.readStored(asList(data));
    const synced = asList(data).filter(record => stored.get(uuidOf(record))?.synced_at);
    const unsent = asList(data).filter(record => stored.get(uuidOf(record))?.synced_at === null);
    if (!Array.isArray(data)) {
      if (synced.length) return this.softDeleteLocalP(data);
      return unsent.length ? this.deleteLocalP(data) : undefined;
    }
    if (synced.length) await this.softDeleteLocalP(synced);
    if (unsent.length) await this.deleteLocalP(unsent);
    return undefined;
  }

  // Names, building blocks and conversions

  getRepository(): Repository<T> {
    return this.databaseService.getRepository(this.modelType);
  }

  getEntityManager(): EntityManager {
    return this.connection.manager;
  }

  getQueryBuilder(alias = this.tableAlias): SelectQueryBuilder<T> {
    return this.getRepository().createQueryBuilder(alias);
  }

  buildWhereQuery(query: LocalRuleQuery): SqlPart | null {
    return buildWhere(query, this.tableAlias);
  }

  parseJSONToQuery({
    params,
    tableAlias = this.tableAlias,
  }: {
    params: Record<string, unknown>;
    tableAlias?: string;
  }): SqlPart | null {
    return buildCondition(params, tableAlias);
  }

  convertObjectsIntoT(records: object[]): T[] {
    return records.map(record => toEntity(this.modelType, record));
  }

  getTableAlias(): string {
    return this.tableAlias;
  }

  getTableName(): string {
    return this.metadata.tableName;
  }

  getTableColumns(): string[] {
    return [...this.table.columns];
  }

  getModelClassName(): string | undefined {
    return this.databaseService.getTableDisplayName(this.getTableName());
  }

  getI18nModelName(): Promise<string> {
    return this.databaseService.geI18nTableName(this.modelType);
  }

  // Requests

  async getRequestOptionsHeaderObject(): Promise<{ headers: HttpHeaders }> {
    const token = await this.storage.get<AuthToken>(TOKEN_KEY);
    return {
      headers: { 'Content-Type': 'application/json', ...(token ? { Authorization: authorization(token) } : {}) },
    };
  }

  async getRequestOptions(
    params: RemoteFindParams = {},
  ): Promise<{ headers: HttpHeaders; params: Record<string, string> }> {
    return {
      ...(await this.getRequestOptionsHeaderObject()),
      params: Object.fromEntries(this.newBuildSearchParams(params)),
    };
  }

  getHttpNativeParams(params: RemoteFindParams = {}): Record<string, string> {
    return nativeParams(params);
  }

  newBuildSearchParams(params: RemoteFindParams = {}): [string, string][] {
    return searchParams(params);
  }

  buildSearchParams(params: RemoteFindParams = {}): string {
    return searchParams(params)
      .map(([name, value]) => `${name}=${value}`)
      .join('&');
  }

  protected get connection(): DataSource {
    return this.databaseService.getConnection();
  }

  /** What the database knows of these records now, whatever the given copies say, by the uuids of the copies. */
  async readStored(records: object[]): Promise<Map<string, RowStamps>> {
    const sql = `SELECT uuid, synced_at, updated_at, deleted_at FROM "${this.getTableName()}" WHERE uuid IN (SELECT value FROM json_each(?))`;
    const stored = new Map<string, RowStamps>();
    for (const chunk of chunksOf(records, WRITE_CHUNK)) {
      const uuids = chunk.map(uuidOf).filter(uuid => uuid);
      const rows: (RowStamps & { uuid: string })[] = await this.connection.query(sql, [JSON.stringify(uuids)]);
      const known = new Map(rows.map(row => [row.uuid, row]));
      for (const uuid of uuids) if (known.has(currentUuid(uuid))) stored.set(uuid, known.get(currentUuid(uuid))!);
    }
    return stored;
  }

  private get metadata(): EntityMetadata {
    return this.connection.getMetadata(this.modelType);
  }

  private get table(): TableShape {
    return (this.shape ??= {
      name: this.getTableName(),
      alias: this.tableAlias,
      columns: new Set(this.metadata.columns.map(column => column.databaseName)),
    });
  }

  private columnsOf = (table: string): string[] =>
    this.connection.entityMetadatas
      .find(({ tableName }) => tableName === table)
      ?.columns.map(column => column.databaseName) ?? [];

  private async select(options: SelectOptions): Promise<T[]> {
    const { text, values } = buildSelect(this.table, options, this.columnsOf);
    const rows: object[] = await this.connection.query(text, values);
    return rows.map(row => toEntity(this.modelType, row));
  }

  private async total(options: SelectOptions): Promise<number> {
    const { text, values } = buildCount(this.table, options);
    return (await this.connection.query(text, values))[0].total;
  }
}

const uuidOf = (record: object): string => (record as { uuid: string }).uuid;
