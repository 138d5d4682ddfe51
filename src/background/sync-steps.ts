import { AccountStoreService } from '../services/accounts/account-store.service';
import { StdListService } from '../services/standard-lists/std-list.service';
import { AppName } from '../services/users/app-state.service';
import { crmGroups } from './crm-sync-steps';
import { DeletedElsewhere } from './deleted-elsewhere';
import { ModelAccessCheck } from './model-access-check';
import { RemainingUploads } from './remaining-uploads';
import { salesForceGroups } from './sales-force-sync-steps';
import { specificationUploads } from './specification-sync-steps';
import { call, everybody, hasAll, oneWay, type StepGroup, stepsFor } from './sync-step';
import { VisitPlanReloadService } from './uploads/visit-plan-reload.service';

export { specificationSyncSteps } from './specification-sync-steps';

const opening: StepGroup = {
  when: everybody,
  steps: [call(ModelAccessCheck, check => check.checkForRemoteModelsAccess()), oneWay(StdListService)],
};

/** The first of all: visits in plans go up with several steps. */
const plans: StepGroup = {
  when: everybody,
  steps: [call(VisitPlanReloadService, reload => reload.giveUpChangesOfSubmitted())],
};

/** Their tasks and orders are asked for long before the steps of store visits bring the stores. */
const stores: StepGroup = {
  when: user => stepsFor(crmGroups, user).some(({ service }) => service === AccountStoreService),
  steps: [oneWay(AccountStoreService)],
};

const deletions: StepGroup = { when: everybody, steps: [call(DeletedElsewhere, deleted => deleted.hide())] };

const closing: StepGroup = { when: everybody, steps: [call(RemainingUploads, remaining => remaining.send())] };

/**
 * Parents come before children: a download selects its rows by the ids of local rows that an earlier step stored.
 * A service that stands in several groups runs in each.
 */
export const fullSyncGroups: Record<AppName, StepGroup[]> = {
  [AppName.BRC]: [opening, plans, stores, ...crmGroups, closing, deletions],
  [AppName.SFA]: [opening, ...salesForceGroups, deletions],
};

export const quickSyncGroups: StepGroup[] = [
  { when: hasAll('specification_management_brisco_app'), steps: specificationUploads },
];
