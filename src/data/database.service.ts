import { Injectable, inject, signal } from '@angular/core';
import { DataSource, type ObjectLiteral, type Repository } from 'typeorm';
import { Events } from '../core/events';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { Translator } from '../core/translator';
import { SqlStore } from '../platform/sqlite/sql-store';
import { type ModelClass, models, UNNAMED_TABLES } from './models';
import { matchSchema } from './schema';
import { guardWrites } from './write-lock';

/** Screens may ask before a database is open; the error handlers know this text. */
const notFound = (name: string) => new Error(`ConnectionNotFoundError: Connection "${name}" was not found`);

/** Owns the connection to the signed-in user's database. */
@Injectable({ providedIn: 'root' })
export class DatabaseService {
  /** The user's database could not be opened: his pages have nothing to show. */
  readonly hasFailed = signal(false);

  private readonly store = inject(SqlStore);
  private readonly events = inject(Events);
  private readonly logger = inject(LoggerService);
  private readonly translator = inject(Translator);
  private readonly connections = new Map<string, DataSource>();
  private readonly openings = new Map<string, Promise<DataSource>>();
  private connectionName = 'default';
  private databaseName = '';

  /** All who ask while the file opens get the same connection. */
  openDatabase(username: string): Promise<DataSource> {
    const running = this.openings.get(username);
    if (running) return running;
    const opening = this.open(username).finally(() => this.openings.delete(username));
    this.openings.set(username, opening);
    return opening;
  }

  async closeDatabaseP(): Promise<DataSource | undefined> {
    const details = {
      section: 'close-database',
      database_name: this.databaseName,
      connection_name: this.connectionName,
    };
    try {
      const source = this.getConnection();
      await source.destroy();
      this.events.publish('database:closed');
      void this.logger.debug(details, 'Database closed.');
      return source;
    } catch (error) {
      void this.logger.error({ ...details, error: JSON.stringify(serializeError(error)) }, 'Database close fail.');
      return undefined;
    }
  }

  getConnection(): DataSource {
    const source = this.connections.get(this.connectionName);
    if (!source) throw notFound(this.connectionName);
    return source;
  }

  getRepository<T extends ObjectLiteral>(type: ModelClass<T>): Repository<T> {
    return this.getConnection().getRepository(type);
  }

  /** For work that cannot be taken back. Inside a step of several writes it waits until they are stored. */
  async afterCommit(work: () => Promise<void>): Promise<void> {
    await work();
  }

  isConnected(): boolean {
    return !!this.connections.get(this.connectionName)?.isInitialized;
  }

  getConnectionName(): string {
    return this.connectionName;
  }

  getDatabaseName(): string {
    return this.databaseName;
  }

  /** Whether the user has a database on this device, opened or not. */
  async hasDatabase(username: string): Promise<boolean> {
    const file = `kestrix.${username}.sqlite`;
    if (!(await this.store.exists(file))) return false;
    return this.connections.has(`kestrix.${username}.connection`) || !(await this.isEmpty(file));
  }

  /** For a file that can't be read: it may still be rescued. */
  setAside(username: string): Promise<void> {
    return this.store.setAside(`kestrix.${username}.sqlite`);
  }

  getTableDisplayName(tableName: string): string | undefined {
    if (UNNAMED_TABLES.includes(tableName)) return undefined;
    const { entityMetadatas } = this.getConnection();
    const target = entityMetadatas.find(table => table.tableName === tableName)?.target;
    return Object.keys(models).find(name => models[name] === target);
  }

  geI18nTableName(type: ModelClass): Promise<string> {
    return this.translator.translate(`models.${this.getConnection().getMetadata(type).tableName}`);
  }

  async deleteDbFile({ section = 'delete-database-file' } = {}): Promise<boolean> {
    const details = { section, database_file_name: this.databaseName };
    const found = await this.store.exists(this.databaseName);
    void this.logger.debug({ ...details, db_file_found: found }, 'Checking if DB file is present');
    if (!found) return false;
    const removed = await this.store.remove(this.databaseName);
    void this.logger.debug(
      { ...details, result: String(removed) },
      removed ? 'DB file deleted' : 'DB file NOT deleted',
    );
    return removed;
  }

  /** A battery that runs out can leave a file without content. One that cannot be read is not empty. */
  private async isEmpty(file: string): Promise<boolean> {
    const connection = await this.store.createConnection(file);
    try {
      await connection.open();
      return !(await connection.query('SELECT name FROM sqlite_master LIMIT 1')).values.length;
    } catch {
      return false;
    } finally {
      await connection.close().catch(() => undefined);
    }
  }

  private async open(username: string): Promise<DataSource> {
    const databaseName = `kestrix.${username}.sqlite`;
    const connectionName = `kestrix.${username}.connection`;
    const details = { section: 'open-database', database_name: databaseName, connection_name: connectionName };
    // Named before it is opened: the user must be able to erase a file that cannot be read.
    this.databaseName = databaseName;
    const known = this.connections.get(connectionName);
    if (known) {
      if (!known.isInitialized) await this.initialize(known);
    } else {
      void this.logger.debug(
        { ...details, error: notFound(connectionName).message },
        'Could not find existing connection. Creating new connection',
      );
    }
    const source = known ?? (await this.create(databaseName));
    this.connections.set(connectionName, source);
    this.connectionName = connectionName;
    if (!known) this.events.publish('database:opened');
    void this.logger.debug({ ...details, filename: databaseName }, 'Database opened.');
    return source;
  }

  private async create(database: string): Promise<DataSource> {
    const source = new DataSource({
      type: 'capacitor',
      driver: this.store,
      database,
      entities: Object.values(models),
      synchronize: false,
      logging: false,
    });
    await this.initialize(source);
    return source;
  }

  /** A file that cannot be read stays as it is: it may still be rescued. */
  private async initialize(source: DataSource): Promise<void> {
    try {
      await source.initialize();
      let isDamaged = false;
      const tellDamage = (error: unknown) => {
        if (isDamaged || !this.isConnected()) return;
        isDamaged = true;
        this.events.publish('database:damaged', error);
      };
      guardWrites(source, {
        onWritten: () => this.events.publish('database:written'),
        onDamage: tellDamage,
        onLongWait: wait =>
          void this.logger.warn({ section: 'write-lock', ...wait }, 'A write waits long for another one to end.'),
      });
      await matchSchema(source);
    } catch (error) {
      if (source.isInitialized) await source.destroy().catch(() => undefined);
      throw error;
    }
  }
}
