import { StdListService } from '../services/standard-lists/std-list.service';
import { AppName } from '../services/users/app-state.service';
import { crmGroups } from './crm-sync-steps';
import { DeletedElsewhere } from './deleted-elsewhere';
import { ModelAccessCheck } from './model-access-check';
import { RemainingUploads } from './remaining-uploads';
import { salesForceGroups } from './sales-force-sync-steps';
import { specificationUploads } from './specification-sync-steps';
import { call, everybody, hasAll, oneWay, type StepGroup } from './sync-step';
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

const deletions: StepGroup = { when: everybody, steps: [call(DeletedElsewhere, deleted => deleted.hide())] };

const closing: StepGroup = { when: everybody, steps: [call(RemainingUploads, remaining => remaining.send())] };

/**
 * Parents come before children: a download selects its rows by the ids of local rows that an earlier step stored.
 * A service that stands in several groups runs in each.
 */
export const fullSyncGroups: Record<AppName, StepGroup[]> = {
  [AppName.BRC]: [opening, plans, ...crmGroups, closing, deletions],
  [AppName.SFA]: [opening, ...salesForceGroups, deletions],
};

export const quickSyncGroups: StepGroup[] = [
  { when: hasAll('specification_management_brisco_app'), steps: specificationUploads },
];
