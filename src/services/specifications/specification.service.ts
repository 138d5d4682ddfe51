import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { isMissing } from '../../core/failure';
import { parseJson } from '../../core/json';
import { streamOf } from '../../core/streams';
import type { LocalCondition } from '../../data/condition';
import { Specification, SpecificationVersion } from '../../data/entities/projects';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { currentUuid } from '../../data/replaced-uuids';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { allOf, among } from '../../data/sql/rules';
import { HttpFailure } from '../../platform/http-client';
import { findGone } from '../../sync/deletion-check';
import { inTime } from '../../sync/in-time';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { sendWholeAgain } from '../../sync/merge-edits';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, any, changedSince, equal } from '../../sync/remote-queries';
import { StdListService } from '../standard-lists/std-list.service';
import { findWrittenIn } from './open-records';

const CHECK_LIMIT = 4000;

/** A specification and what its report tells of it. */
const IN_REPORT = `
  WITH specification (id, uuid) AS (VALUES (?, ?)),
  parts AS (SELECT part.uuid FROM specification_building_part part JOIN specification ON specification_id = specification.id),
  scores AS (SELECT score.uuid FROM specification_nen2767_scores score JOIN specification ON specification_id = specification.id),
  surfaces AS (SELECT uuid FROM specification_surfaces WHERE specification_building_part_uuid IN parts),
  owners AS (SELECT uuid FROM specification UNION ALL SELECT uuid FROM surfaces)
  SELECT uuid FROM owners
  UNION ALL SELECT uuid FROM parts
  UNION ALL SELECT uuid FROM scores
  UNION ALL SELECT uuid FROM specification_nen_score_cards WHERE specification_nen2767_score_uuid IN scores
  UNION ALL SELECT uuid FROM specification_section WHERE specification_id = (SELECT id FROM specification)
  UNION ALL SELECT uuid FROM specification_surface_pre_treatment WHERE specification_surface_uuid IN surfaces
  UNION ALL SELECT uuid FROM attachments WHERE related_model_uuid IN owners`;

const OPEN: LocalCondition = { deleted_at: null, is_open: 1 };

/** The paint specifications that the user works on; everything that belongs to them is downloaded by their ids. */
@Injectable({ providedIn: 'root' })
export class SpecificationService extends RemoteModelService<Specification> {
  readonly modelType = Specification;
  readonly tableAlias = 'specification';
  readonly modelApiPath = 'specifications';
  override readonly modelStorageKey = 'specifications';
  /** The back office hands specifications over. An old copy must not take one back. */
  override readonly neverUploaded = ['owner_id'];

  private readonly jobQueue = inject(JobQueueService);
  private readonly stdListService = inject(StdListService);

  override findLocalP(
    condition: LocalCondition = OPEN,
    joins?: LeftJoinSpec[],
    selection?: string[],
  ): Promise<Specification[]> {
    return super.findLocalP(condition, joins, selection);
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    const ofThisApp = [SpecificationVersion.PS2, null].map(version => equal('version', 'integer', version));
    return {
      query: all(equal('owner_id', 'integer', user?.id), changedSince(since), any(...ofThisApp)),
      appends: ['false'],
    };
  }

  override async synchroniseP(): Promise<void> {
    await this.keepWrittenIn();
    await super.synchroniseP();
    const user = await this.getAuthenticatedUserP();
    await this.removeRemoteDeletedLocalData(undefined, equal('owner_id', 'integer', user?.id));
    await this.deleteClosedSpecifications();
  }

  /**
   * The office may have deleted one that the user goes on writing in without a network. Its next upload brings it back,
   * with all that is in it: what he wrote would show nowhere without it. Answers those that are gone.
   */
  private async keepWrittenIn(): Promise<{ uuid: string }[]> {
    const gone = await findGone(this, await this.findWrittenIn());
    if (gone.length) await this.connection.transaction(manager => sendWholeAgain(manager, 'specifications', gone));
    return gone;
  }

  /** Before anything in them is sent, which names them by an id that may be another one then. False when none was gone. */
  async bringBackWrittenIn(): Promise<boolean> {
    const gone = (await this.keepWrittenIn()).map(({ uuid }) => uuid);
    if (gone.length) await this.uploadDueP(await this.findLocalWhereP(allOf(among('uuid', gone))));
    return gone.length > 0;
  }

  /** Open pages name it by its id, and must not go on with the old one until a job or sync has ended. */
  override async syncToRemoteP(
    uuid: string,
    model: Writable<Specification>,
    fields?: string[],
  ): Promise<Specification> {
    const { id } = model;
    const sent = await super.syncToRemoteP(uuid, model, fields);
    if (id && sent.id !== id) this.events.publish('view:update', undefined);
    return sent;
  }

  /** One that was changed while the sync ran stays until the change has been sent, one with a waiting report for that. */
  async deleteClosedSpecifications(): Promise<void> {
    const closed = await this.findLocalP({ deleted_at: null, is_open: 0 });
    const ordered = this.jobQueue.waitingFor('generateSpecificationReport').map(job => job['specificationId']);
    const sent = closed.filter(specification => !specification.needsSync() && !ordered.includes(specification.id));
    this.slog('debug', { number: sent.length }, 'Deleting closed specifications');
    await this.deleteLocalP(sent);
  }

  override async deleteLocalP(data: OneOrMany<Writable<Specification>>): Promise<OneOrMany<Specification> | undefined> {
    for (const { uuid } of asList(data)) {
      const details = { section: 'delete-local', model: this.getModelClassName(), uuid };
      void this.logger.debug(details, 'Preparing to delete specification and its relations');
    }
    return super.deleteLocalP(data);
  }

  /**
   * The specification with the owner that the server names, or null when it is deleted there. One that a sync has taken
   * away, since it was completed, comes back to the device; should the server not answer, this fails. What is still to be
   * sent brings a deleted one back.
   */
  async checkForRemoteDeletedSpecification(named: string): Promise<Specification | null> {
    // An open page may still name it by a uuid that the server has deleted.
    const uuid = currentUuid(named);
    const stored = await this.findOneLocalP({ uuid });
    const log = (details: object, message: string) =>
      this.slog('debug', details, message, 'check-for-remote-deleted-data');
    log({ number: 1 }, 'Checking for model remotely');
    try {
      // The user waits for it, with his changes not stored yet.
      const found = await inTime(this.findOneRemoteP({ uuid }), CHECK_LIMIT, this.getEndpointUrl());
      if (stored) return Object.assign(stored, { owner_id: found['owner_id'] ?? stored.owner_id });
      return (await this.storeFromServer(await this.adaptRemoteRows([found])))[0];
    } catch (error) {
      if (!(error instanceof HttpFailure)) throw error;
      if (isMissing(error) && !(await this.holdsUnsent(uuid))) {
        log({ uuid }, 'Model was deleted remote, deleting it locally.');
        if (stored) await this.deleteLocalP(stored);
        return null;
      }
      // Whatever else goes wrong says nothing about it.
      if (!stored) throw error;
      return stored;
    }
  }

  private async holdsUnsent(uuid: string): Promise<boolean> {
    if ((await this.findOneLocalP({ uuid }))?.needsSync()) return true;
    return (await this.findWrittenIn()).some(written => written.uuid === uuid);
  }

  private async findWrittenIn(): Promise<{ id: number; uuid: string }[]> {
    return findWrittenIn(this.databaseService, await this.refusedRecords.findRecords());
  }

  /** For whoever is about to write in it. */
  async findOrFetch(uuid: string): Promise<Specification | null> {
    return (await this.findOneLocalP({ uuid })) ?? this.checkForRemoteDeletedSpecification(uuid);
  }

  /** How many of these records its report tells of. */
  async countInReport({ id, uuid }: Specification, records: string[]): Promise<number> {
    const query = `SELECT COUNT(*) AS total FROM (${IN_REPORT}) WHERE uuid IN (SELECT value FROM json_each(?))`;
    const [{ total }]: { total: number }[] = await this.connection.query(query, [id, uuid, JSON.stringify(records)]);
    return total;
  }

  attachSpecificationTypes<S extends Specification>(specifications: S[]): Observable<(S & { types: string })[]> {
    return streamOf(this.attachTypes(specifications));
  }

  attachSpecificationTypesIdsTo<S extends Specification>(specification: S): Observable<S & { types: string }> {
    return streamOf(this.attachTypes([specification]).then(([first]) => first));
  }

  /** One entry for each open specification. */
  setAllSpecificationSyncStatus(): Observable<boolean[]> {
    const write = async () => Promise.all((await this.findLocalP()).map(({ uuid }) => this.storage.set(uuid, false)));
    return streamOf(write());
  }

  /** The back end takes the types as a list of texts. */
  protected override toBody(record: object): object {
    const ids = parseJson<(string | number)[]>((record as Partial<Specification>).type_ids, []);
    return { ...super.toBody(record), type_ids: ids.map(String) };
  }

  private async attachTypes<S extends Specification>(specifications: S[]): Promise<(S & { types: string })[]> {
    if (!specifications.length) return [];
    const items = await this.stdListService.findLocalStdListP('SelectionSpecificationTypes');
    const names = new Map(items.map(({ id, value }) => [String(id), value]));
    const typesOf = (ids: string[]) => ids.map(id => names.get(id) ?? '').join(',');
    return specifications.map(one => Object.assign(one, { types: typesOf(one.getTypeIds()) }));
  }
}
