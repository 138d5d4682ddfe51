import type { BaseModel } from '../../../data/base.model';
import type { Writable } from '../../../data/local-model.service';
import type { RemoteFindParams } from '../../../data/remote-params';
import { RemoteModelService } from '../../../sync/remote-model.service';
import { all, changedSince, equal } from '../../../sync/remote-queries';
import type { Row } from '../../../sync/remote-resource';

/** Rows of the catalogue that a user has marked, each with one record that is revived when he marks it again. */
export abstract class FavouriteService<T extends BaseModel> extends RemoteModelService<T> {
  /** Holds the id of the marked row. */
  protected abstract readonly catalogColumn: keyof T & string;

  private lastToggle: Promise<unknown> = Promise.resolve();

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return { query: all(equal('user_id', 'integer', await this.userId()), changedSince(since)) };
  }

  /** The back end takes favourites by POST alone, known ones too. */
  override updateRemoteP(_uuid: string, record: object): Promise<Row> {
    return this.insertRemoteP(record);
  }

  /** Ids of the rows that the user has marked. */
  async findMarkedIds(): Promise<Set<number>> {
    const marks = await this.findLocalP({ user_id: await this.userId(), deleted_at: null });
    return new Set(marks.map(mark => mark[this.catalogColumn] as number));
  }

  /**
   * The records that were written, which the server must hear of. One toggle after the other: a quick second tap must find
   * the record of the first.
   */
  toggle(catalogId: number | null): Promise<T[]> {
    const toggled = this.lastToggle.then(() => this.write(catalogId));
    this.lastToggle = toggled.catch(() => undefined);
    return toggled;
  }

  private async write(catalogId: number | null): Promise<T[]> {
    const userId = await this.userId();
    const mark = { user_id: userId, [this.catalogColumn]: catalogId };
    // There may be several: the server can have named one anew before its mark was taken back here.
    const all = await this.findLocalP(mark);
    const marks = all.filter(({ deleted_at }) => !deleted_at);
    if (marks.length) {
      await this.deleteP(marks);
      return marks;
    }
    const [known] = all;
    const record = known ? { ...known, deleted_at: null } : { ...mark, owner_id: userId };
    return [(await this.upsertLocalP(record as unknown as Writable<T>)) as T];
  }

  private async userId(): Promise<number | null> {
    return (await this.getAuthenticatedUserP())?.id ?? null;
  }
}
