import { inject, Injectable } from '@angular/core';
import { sharedUuid } from '../../../core/shared-uuid';
import type { AccountProductCluster } from '../../../data/entities/links';
import type { ProductCluster } from '../../../data/entities/orders';
import type { Visit } from '../../../data/entities/visits';
import { noteNothingEdited } from '../../../data/local-edits';
import { allOf, is, live } from '../../../data/sql/rules';
import { related } from '../../../services/common/joins';
import { AccountProductClusterService } from '../../../services/products/account-product-cluster.service';
import { JobQueueService } from '../../../sync/job-queue/job-queue.service';

/** A group of products that the store should have, as it was found at the visit. */
export type CheckedCluster = AccountProductCluster & { product_cluster_name: string | null };

const cluster = { ...related('product_clusters', 'product_cluster', 'product_cluster_id'), columns: ['name'] };

@Injectable({ providedIn: 'root' })
export class AvailabilityService {
  private readonly clusters = inject(AccountProductClusterService);
  private readonly jobQueue = inject(JobQueueService);
  private latest: Promise<unknown> = Promise.resolve();

  /** The first time the rows are made. One load at a time, so that nobody makes them twice. */
  load(visit: Visit): Promise<CheckedCluster[]> {
    const load = this.latest.then(() => this.findOrCreate(visit));
    this.latest = load.catch(() => undefined);
    return load;
  }

  async setAvailable({ uuid }: CheckedCluster, is_available: number): Promise<void> {
    await this.jobQueue.update(this.clusters, uuid, { is_available });
  }

  async complete(rows: CheckedCluster[]): Promise<void> {
    const checked_at = new Date().toISOString();
    const available = rows.filter(({ is_available }) => is_available);
    await this.jobQueue.create(
      this.clusters,
      available.map(({ uuid }) => ({ uuid, checked_at })),
    );
  }

  /** Rows belong to a visit by its server id: without one any visit's rows would be found. */
  private async findOrCreate({ uuid, id: visit_id, account_id }: Visit): Promise<CheckedCluster[]> {
    if (!visit_id || !account_id) return [];
    const stored = await this.find(visit_id);
    if (stored.length) return stored;
    const expected = await this.clusters.getAccountProductClusters(account_id);
    const checked_at = new Date().toISOString();
    // Another device, or a colleague's, may open the check as well.
    const toRow = async ({ id }: ProductCluster) => ({
      ...{ uuid: await sharedUuid(uuid, id!), deleted_at: null, is_available: 0 },
      ...{ product_cluster_id: id!, account_id, visit_id, checked_at },
    });
    const rows = await Promise.all(expected.map(toRow));
    await this.jobQueue.together(async step => {
      await step.join(this.clusters).upsertLocalP(rows, noteNothingEdited);
      for (const row of rows) await step.upload({ table: this.clusters.getTableName(), uuid: row.uuid });
    });
    return this.find(visit_id);
  }

  private find(visitId: number): Promise<CheckedCluster[]> {
    const query = allOf(live(), is('visit_id', visitId));
    return this.clusters.findLocalWhereP(query, [cluster]) as Promise<CheckedCluster[]>;
  }
}
