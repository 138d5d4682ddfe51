/*
 * Keeps the local copy of the pricing rules from which prices are calculated, asking the server
 * for what changed since the given moment.
 */
import { Injectable } from '@angular/core';
import { PricingRule } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { hideDeletedRows } from '../../sync/deletion-check';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';

@Injectable({ providedIn: 'root' })
export class PricingRuleService extends RemoteModelService<PricingRule> {
  readonly modelType = PricingRule;
  readonly tableAlias = 'pricing_rules';
  readonly modelApiPath = 'pricing-rules';
  override readonly modelStorageKey = 'pricing-rules';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: changedSince(since), appends: ['false'], limit: 1000 };
  }

  /** A discount that the office has withdrawn must not go on. */
  override async synchroniseOneWayP(): Promise<void> {
    // The rows must be stored before the deletion check, so that it also covers those that have
    // just arrived. If the synchronisation throws, the check does not run.
    await super.synchroniseOneWayP();
    await hideDeletedRows(this);
  }
}
