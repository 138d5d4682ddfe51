import type { RemoteFindParams } from '../data/remote-params';
import { HttpFailure } from '../platform/http-client';
import type { Row } from './remote-resource';

interface ReadableTable {
  findOneRemoteP(query: { uuid: string; params?: RemoteFindParams }): Promise<Row>;
}

/** The server's row, or null when it has none. Any other failure is passed on. */
export async function findOnServer(
  table: ReadableTable,
  query: { uuid: string; params?: RemoteFindParams },
): Promise<Row | null> {
  try {
    return await table.findOneRemoteP(query);
  } catch (error) {
    if (error instanceof HttpFailure && error.status === 404) return null;
    throw error;
  }
}
