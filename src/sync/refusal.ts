import { parseJson } from '../core/json';
import type { BaseModel } from '../data/base.model';
import type { DatabaseService } from '../data/database.service';
import type { ModelClass } from '../data/models';

const NAMES = ['subject', 'name', 'full_name', 'summary', 'title', 'address'];

/** In the server's words; empty when it gave none. */
export function reasonOf(error: unknown): string {
  const text = (error as { error?: unknown } | null)?.error;
  return typeof text === 'string' ? (parseJson<{ message?: string }>(text, {}).message ?? '') : '';
}

/** By the record's own name, else by its number and the account that it is about. */
async function nameOf(database: DatabaseService, record: BaseModel): Promise<string> {
  const row = record as unknown as Record<string, unknown>;
  const name = NAMES.map(column => row[column]).find(value => value);
  if (name) return String(name);
  const accounts: { name: string }[] = row['account_id']
    ? await database.getConnection().query('SELECT name FROM accounts WHERE id = ?', [row['account_id']])
    : [];
  return [record.id, accounts[0]?.name].filter(text => text).join(' – ');
}

/** Which record the server did not take, and why. */
export async function describeRefusal(
  database: DatabaseService,
  record: BaseModel & object,
  error: unknown,
): Promise<string> {
  const parts = [await database.geI18nTableName(record.constructor as ModelClass), await nameOf(database, record)];
  const name = parts.filter(text => text).join(': ');
  const reason = reasonOf(error);
  return reason ? `${name} (${reason})` : name;
}
