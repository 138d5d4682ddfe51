import type { DataSource, EntityManager } from 'typeorm';
import type { DatabaseService } from './database.service';
import { LocalModelService } from './local-model.service';

type AfterCommit = () => Promise<void>;

/**
 * One transaction that several services write into. A service that joins it is the same one with another connection, and
 * so are the services that it calls: what it deletes or stores beside the record is a part of the step, too.
 */
export class WriteStep {
  private readonly database: DatabaseService;
  private readonly joined = new Map<object, object>();

  constructor(
    database: DatabaseService,
    readonly manager: EntityManager,
    afterCommit: AfterCommit[],
  ) {
    const connection: DataSource = Object.create(manager.connection, {
      manager: { value: manager },
      query: { value: manager.query.bind(manager) },
      transaction: { value: <T>(work: (manager: EntityManager) => Promise<T>) => work(manager) },
    });
    this.database = Object.create(database, {
      getConnection: { value: () => connection },
      afterCommit: { value: async (work: AfterCommit) => void afterCommit.push(work) },
    });
  }

  join<S extends object>(service: S): S {
    const known = this.joined.get(service);
    if (known) return known as S;
    const copy: S = Object.create(service);
    this.joined.set(service, copy);
    for (const [name, value] of Object.entries(service)) {
      if (name === 'databaseService') Object.defineProperty(copy, name, { value: this.database });
      else if (value instanceof LocalModelService) Object.defineProperty(copy, name, { value: this.join(value) });
    }
    return copy;
  }
}

/** All that is written through the step is stored, or nothing. Any other write inside would wait for its own end. */
export async function inOneStep<T>(database: DatabaseService, work: (step: WriteStep) => Promise<T>): Promise<T> {
  const afterCommit: AfterCommit[] = [];
  const result = await database
    .getConnection()
    .transaction(manager => work(new WriteStep(database, manager, afterCommit)));
  for (const finish of afterCommit) await finish();
  return result;
}
