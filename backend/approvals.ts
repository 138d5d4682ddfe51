import { ApprovalStatus, STEP_OF_APPROVAL, StepStatus } from './approval-codes.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { Records } from './records.ts';
import { resources, type Resource, type Viewer } from './resources.ts';

const NOT_OPEN = 'Approval status is not open';

const isWaiting = (step: Row): boolean => [StepStatus.open, StepStatus.pending].includes(Number(step['status_id']));

/** Approval of plans, orders and reports: a request makes a step for the owner's manager, the step's end decides. */
export class Approvals {
  private readonly records: Records;

  constructor(records: Records) {
    this.records = records;
  }

  request(resource: Resource, uuid: string, body: Partial<Row>, viewer: Viewer): Row {
    const stored = this.records.find(resource.name, uuid);
    const status = Number(stored['approval_status_id'] ?? ApprovalStatus.open);
    if (status !== ApprovalStatus.open && status !== ApprovalStatus.rejected) throw new Failure(422, NOT_OPEN);
    const row = this.records.save(resource, uuid, body, viewer);
    const [owner] = this.records.store.rows('users', 'id = ?', row.owner_id ?? viewer.id);
    const manager = owner?.['manager_id'];
    const decided = !manager || manager === owner.id;
    if (!decided) {
      this.ask(manager, { approvable_type: resource.approvable, approvable_id: row.id, order: 1 }, viewer);
    }
    return this.records.change(resource.name, row, {
      approval_status_id: decided ? ApprovalStatus.approved : ApprovalStatus.inApproval,
      submitted_at: this.records.clock.now(),
      request_approval: 0,
    });
  }

  /** Comes back unchanged when the manager was faster. */
  recall({ name, approvable }: Resource, uuid: string): Row {
    const row = this.records.find(name, uuid);
    if (row['approval_status_id'] !== ApprovalStatus.inApproval) return row;
    for (const step of this.waitingSteps(approvable!, row)) {
      this.records.change('approvals', step, { status_id: StepStatus.recalled });
    }
    return this.records.change(name, row, { approval_status_id: ApprovalStatus.open, recall_approval: 0 });
  }

  /** Stores a step; one that was waiting and now is approved or rejected decides about its record. */
  saveStep(uuid: string, body: Partial<Row>, viewer: Viewer): Row {
    const stored = this.records.store.get('approvals', uuid);
    const status = Number(body['status_id'] ?? stored?.['status_id']);
    const changes = stored !== undefined && status !== stored['status_id'];
    if (changes && !isWaiting(stored)) throw new Failure(422, NOT_OPEN);
    const step = this.records.save(resources['approvals']!, uuid, body, viewer);
    if (!changes) return step;
    if (status === StepStatus.approved) this.decide(step, ApprovalStatus.approved);
    if (status === StepStatus.rejected) this.decide(step, ApprovalStatus.rejected);
    if (status === StepStatus.reassigned) this.passOn(step, viewer);
    return step;
  }

  private ask(approver: unknown, target: Partial<Row>, viewer: Viewer): void {
    const step = {
      ...target,
      type_id: STEP_OF_APPROVAL,
      status_id: StepStatus.pending,
      approver_id: approver,
      comment: '',
    };
    this.records.create(resources['approvals']!, step, viewer, false);
  }

  private passOn({ approvable_type, approvable_id, ...step }: Row, viewer: Viewer): void {
    const next = this.records.find('users', String(step['reassign_user_uuid']));
    this.ask(next.id, { approvable_type, approvable_id, order: Number(step['order']) + 1 }, viewer);
  }

  private decide(step: Row, status: number): void {
    const resource = Object.values(resources).find(({ approvable }) => approvable === step['approvable_type']);
    const [row] = resource ? this.records.store.rows(resource.name, 'id = ?', Number(step['approvable_id'])) : [];
    if (resource && row) this.records.change(resource.name, row, { approval_status_id: status });
  }

  private waitingSteps(type: string, row: Row): Row[] {
    const { store } = this.records;
    const column = store.column('approvals', 'approvable_id', true);
    return store
      .rows('approvals', `${column} = ?`, row.id!)
      .filter(step => step['approvable_type'] === type && isWaiting(step));
  }
}
