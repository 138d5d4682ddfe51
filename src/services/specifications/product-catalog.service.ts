import { chunksOf } from '../../core/chunks';
import { ErrorHandler, Injectable, inject } from '@angular/core';
import type { DataSource, Repository } from 'typeorm';
import { utcNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { Events } from '../../core/events';
import { Feedback, type LoadingOverlay } from '../../core/feedback';
import { HttpNativeService } from '../../core/http-native.service';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import { userKey } from '../../core/signed-in-user';
import { Translator } from '../../core/translator';
import type { BaseModel } from '../../data/base.model';
import { DatabaseService } from '../../data/database.service';
import type { ModelClass } from '../../data/models';
import { writeRecords } from '../../data/record-writer';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { SqlStore } from '../../platform/sqlite/sql-store';
import { AuthService } from '../users/auth.service';
import { type CatalogDate, startOfYesterday, toFeedTime, toUnixTime, unixNow } from './catalog-dates';
import { catalogTables } from './catalog-tables';

export const productCatalogSettings = {
  numberOfOperationsInBatch: 200,
  /** Seconds. */
  loadInitialDelay: 60,
  loadPeriod: 600,
  noLoadDuration: 3600,
};

/** Built into a release to make the change feed start again from a date. */
export interface ProductCatalogMigration {
  name: string;
  remote_migration_date: string;
  /** Empty until a catalogue sync has run after the record was stored. */
  local_migration_date: string;
}

export type CatalogRow = Partial<BaseModel> & { uuid: string };

const MIGRATION_KEY = 'synchronisation.product-catalog.migration';
const PERMISSION = 'specification_management_brisco_app';
const seconds = (count: number) => count * 1000;
const keepsStamps = () => undefined;

/** The catalogue of paint systems: it arrives as a whole database file and is kept current table by table. */
@Injectable({ providedIn: 'root' })
export class ProductCatalogService {
  isSyncing = false;
  migration: ProductCatalogMigration | null = null;

  private readonly store = inject(SqlStore);
  private readonly feedback = inject(Feedback);
  private readonly databaseService = inject(DatabaseService);
  private readonly logger = inject(LoggerService);
  private readonly storage = inject(KeyValueStorage);
  private readonly httpNative = inject(HttpNativeService);
  private readonly events = inject(Events);
  private readonly authService = inject(AuthService);
  private readonly translator = inject(Translator);
  private readonly errorHandler = inject(ErrorHandler);

  constructor() {
    void this.setupMigration();
    this.events.subscribe('sync:started', () => void (this.isSyncing = true));
    this.events.subscribe('sync:finished', () => void (this.isSyncing = false));
    this.events.subscribe('database:opened', () => this.scheduleLoads());
  }

  // The database file

  async getProductCatalogDatabase(username: string): Promise<DataSource> {
    if (!(await this.databaseService.hasDatabase(username))) {
      this.debug({}, 'Product catalog not downloaded yet. Going to download it');
      await this.getRemoteProductCatalogDatabase(username);
    }
    return this.databaseService.openDatabase(username);
  }

  /** Never fails: without the catalogue the user still gets a database. */
  async getRemoteProductCatalogDatabase(username: string): Promise<void> {
    const url = encodeURI(`${environment.productCatalog.baseUrl}/export/sqlite`);
    const filename = `kestrix.${username}.sqlite`;
    let overlay: LoadingOverlay | undefined;
    this.debug({ url }, 'Downloading the Product Catalog database');
    try {
      const key = 'authentication.message.info.downloadingPC';
      const shown = (overlay = await this.feedback.presentI18nLoadingP(key));
      const text = await this.translator.translate(key);
      await this.store.download(url, filename, (received, total) => {
        shown.message = `${text}\n${total ? Math.floor((100 * received) / total) : 0}%`;
      });
      this.debug({ filename }, 'Product Catalog database saved');
      await this.storage.set(dateKey(username), startOfYesterday());
    } catch (error) {
      const details = { section: 'product-catalog', error: serializeError(error) };
      const logId = await this.logger.error(details, 'Error downloading Product Catalog database');
      void this.feedback.presentErrorToast({ options: { logId } });
    } finally {
      await overlay?.dismiss();
    }
  }

  async synchroniseP(isSync = true): Promise<void> {
    // Changes made on the server during the run must be asked for again by the next one.
    const started = unixNow();
    this.debug({ isSync, isSyncing: this.isSyncing }, 'Product Catalog sync started');
    const model = await this.translator.translate('productCatalog.label');
    const publish = (step: string) => {
      if (isSync) this.events.publish('sync:model', { model, message: `synchronisation.message.progress.${step}` });
    };
    publish('fetchRemote');
    // Who got no database file, or had no use for it then, gets all rows instead.
    const last = (await this.getLatestSyncDate()) ?? environment.synchronisation.initialDate;
    if (!isSync && started - toUnixTime(last) < productCatalogSettings.noLoadDuration) {
      return this.debug({}, 'Product Catalog recently loaded. Not loading again.');
    }
    this.debug({ last_sync_date: last }, 'Starting to synchronise the Product Catalog.');
    publish('updateLocal');
    for (const table of Object.keys(catalogTables)) await this.synchroniseModel(table);
    await this.finishMigration();
    this.debug({}, 'Product catalog sync finished.');
    publish('done');
    await this.setLatestSyncDate(started - this.httpNative.serverDelay);
  }

  async synchroniseModel(table: string): Promise<void> {
    const repository = this.getRepository(table);
    if (!repository) return;
    const rows = await this.getTableChanges(table);
    const deleted = rows.filter(row => row.deleted_at);
    const changed = rows.filter(row => !row.deleted_at);
    for (const { id } of deleted) {
      this.debug({ table, model_id: id }, 'Model was remote deleted, deleting locally.');
    }
    if (deleted.length) await this.deleteLocal(repository, deleted);
    if (changed.length) await this.upsertLocal(repository, changed);
  }

  async getTableChanges(table: string): Promise<CatalogRow[]> {
    const since = toFeedTime(await this.getSinceDate());
    const url = `${environment.productCatalog.baseUrl}/changes/${table}?since=${since}`;
    this.debug({ table, url, method: 'GET' }, 'Getting table changes');
    const rows = await this.requestTableChanges(url);
    this.debug({ table, number: rows.length }, 'Number of changes found');
    const named = rows.filter(row => row.uuid);
    if (named.length < rows.length) {
      const details = { section: 'product-catalog', table, number: rows.length - named.length };
      void this.logger.error(details, 'The product catalog sent rows without uuid. They were left out.');
    }
    return named;
  }

  async requestTableChanges(url: string): Promise<CatalogRow[]> {
    const { data } = await this.httpNative.get(url, {}, {});
    const body = data ? JSON.parse(data) : [];
    return body.data ?? body;
  }

  /** The catalogue is only read on the device: its rows are kept as they come, with the server's own times. */
  async upsertLocal(repository: Repository<BaseModel>, rows: CatalogRow[]): Promise<void> {
    const table = repository.metadata.tableName;
    const batches = this.splitModelsArray(rows);
    this.debug({ table, batch_number: batches.length }, 'Will update local models with sync information.');
    for (const [index, batch] of batches.entries()) {
      const batch_sequence = index + 1;
      this.debug({ table, batch_sequence }, 'Updating local models with sync information.');
      const records = batch.map(row => ({
        ...row,
        noRefreshUpdateAt: true,
        onInsert: keepsStamps,
        onUpdate: keepsStamps,
      }));
      await writeRecords(repository.manager.connection, repository.target as ModelClass, records);
      this.debug({ table, batch_sequence }, 'Upserting batch finished.');
    }
  }

  async deleteLocal(repository: Repository<BaseModel>, rows: CatalogRow[]): Promise<void> {
    const table = repository.metadata.tableName;
    const known: CatalogRow[] = await repository.query(
      `SELECT uuid FROM "${table}" WHERE uuid IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(rows.map(({ uuid }) => uuid))],
    );
    const batches = this.splitModelsArray(known);
    this.debug({ table, batch_number: batches.length }, 'Will delete local models based on remote deleted.');
    for (const [index, batch] of batches.entries()) {
      const batch_sequence = index + 1;
      this.debug({ table, batch_sequence }, 'Deleting local models based on remote deleted.');
      await repository.delete(batch.map(({ uuid }) => uuid));
      this.debug({ table, batch_sequence }, 'Delete batch finished.');
    }
  }

  splitModelsArray(rows: CatalogRow[]): CatalogRow[][] {
    return chunksOf(rows, productCatalogSettings.numberOfOperationsInBatch);
  }

  getRepository(table: string): Repository<BaseModel> | undefined {
    if (catalogTables[table]) return this.databaseService.getRepository(catalogTables[table]);
    void this.logger.error({ section: 'product-catalog', table }, 'Table not found on product catalog table list.');
    return undefined;
  }

  // Dates

  async getLatestSyncDate(): Promise<CatalogDate | null> {
    const user = await this.authService.getAuthenticatedUserP();
    return user && this.storage.get<CatalogDate>(dateKey(user.username));
  }

  async setLatestSyncDate(time = unixNow()): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (user) await this.storage.set(dateKey(user.username), time);
  }

  async getSinceDate(): Promise<number> {
    const migration = await this.getLatestMigration();
    if (!migration || migration.local_migration_date)
      return toUnixTime((await this.getLatestSyncDate()) ?? environment.synchronisation.initialDate);
    const message = 'We have migrations to run, using the remote migration date.';
    void this.logger.info({ section: 'product-catalog' }, message);
    return toUnixTime(migration.remote_migration_date);
  }

  getLatestMigration(): Promise<ProductCatalogMigration | null> {
    return this.storage.get<ProductCatalogMigration>(MIGRATION_KEY);
  }

  async setupMigration(): Promise<void> {
    const stored = await this.getLatestMigration();
    if (this.migration && this.migration.name !== stored?.name) await this.storage.set(MIGRATION_KEY, this.migration);
  }

  private async finishMigration(): Promise<void> {
    if (!this.migration) return;
    this.migration.local_migration_date = utcNow();
    await this.storage.set(MIGRATION_KEY, this.migration);
  }

  // Background

  private async scheduleLoads(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (!user?.hasPermissions([PERMISSION])) return;
    const load = () => {
      if (this.isSyncing || !this.databaseService.isConnected()) return;
      this.synchroniseP(false).catch(error => this.errorHandler.handleError(error));
    };
    setTimeout(load, seconds(productCatalogSettings.loadInitialDelay));
    setInterval(load, seconds(productCatalogSettings.loadPeriod));
  }

  private debug(details: object, message: string): void {
    void this.logger.debug({ section: 'product-catalog', ...details }, message);
  }
}

const dateKey = (username: string) => userKey(username, 'synchronisation.product-catalog.date');
