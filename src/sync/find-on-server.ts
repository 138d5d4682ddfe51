import { isMissing } from '../core/failure';
import type { RemoteFindParams } from '../data/remote-params';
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
    if (isMissing(error)) return null;
    throw error;
  }
}
