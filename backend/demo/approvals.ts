/*
 * Writes one row to `approvals` for each step in the approval of a record: order 0 becomes a
 * request, later steps become approvals. The status codes are exported so that callers name the
 * outcome of a step.
 */
import { modelType, stamp, type Stored, type World } from './world.ts';

export const SUBMITTED = 580001;
export const OPEN = 580002;
export const PENDING = 580003;
export const APPROVED = 580004;
export const REJECTED = 580005;

const REQUEST = 570001;
const APPROVAL = 570003;

export interface ApprovalStep {
  record: Stored;
  model: string;
  /** 0 is the submission. */
  order: number;
  status: number;
  /** User who takes the step. */
  by: number;
  /** When the record was submitted. */
  at: number;
  comment?: string;
}

export function addApproval(world: World, { record, model, order, status, by, at, comment = '' }: ApprovalStep): void {
  // A decision counts as updated one hour (3,600,000 ms) after the step, capped at the world's
  // current time: decided 20 minutes ago, it gets now.
  const decided = status === APPROVED || status === REJECTED;
  world.add('approvals', {
    type_id: order === 0 ? REQUEST : APPROVAL,
    status_id: status,
    order,
    approver_id: by,
    approvable_type: modelType(model),
    approvable_id: record.id,
    comment,
    approval_config_key: null,
    reassign_user_uuid: null,
    owner_id: record.owner_id,
    created_at: stamp(at),
    updated_at: stamp(Math.min(at + (decided ? 3_600_000 : 0), world.now.getTime())),
  });
}
