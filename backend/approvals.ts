/*
 * Takes a record from request to decision. A request saves the record, writes a submission step
 * and, if somebody else has to agree, a waiting step for the owner's manager. Outcomes go through
 * saveStep, those of the desk's timers too, which passes the decision to the record or makes a
 * step for the next person. Since steps can change while a timer runs, the timers read them again
 * before they act.
 */
import { ApprovalStatus, ORDER_CANCELED, STEP_OF_APPROVAL, StepStatus, SUBMISSION } from './approval-codes.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { Records } from './records.ts';
import { resources, type Resource, type Viewer } from './resources.ts';
import type { Switches } from './switches.ts';

const NOT_OPEN = 'Approval status is not open';

/** What a representative may give away himself, in percent. */
const HIGHEST_DISCOUNT = 20;

/**
 * Open and pending both mean undecided; a step without a status counts as not waiting.
 */
const isWaiting = (step: Row): boolean => [StepStatus.open, StepStatus.pending].includes(Number(step['status_id']));

/**
 * Approval of plans, orders and reports: a request makes a step for the owner's manager, the step's end decides. Orders
 * and reports don't wait for anybody: a desk takes the manager's step after some seconds.
 */
export class Approvals {
  private readonly records: Records;
  /**
   * Timers that have not fired yet, kept so that close can stop them.
   */
  private readonly waiting = new Set<NodeJS.Timeout>();

  private readonly switches: Switches;

  constructor(records: Records, switches: Switches) {
    this.records = records;
    this.switches = switches;
  }

  request(resource: Resource, uuid: string, body: Partial<Row>, viewer: Viewer): Row {
    const stored = this.records.find(resource.name, uuid);
    // A record that was never submitted has no approval status and counts as open.
    const status = Number(stored['approval_status_id'] ?? ApprovalStatus.open);
    // A rejected record may be submitted again. The test comes before the save, so a refused
    // request leaves the record as it was.
    if (status !== ApprovalStatus.open && status !== ApprovalStatus.rejected) throw new Failure(422, NOT_OPEN);
    const row = this.records.save(resource, uuid, body, viewer);
    // Read after the save, because the body may have changed the owner.
    const [owner] = this.records.store.rows('users', 'id = ?', row.owner_id ?? viewer.id);
    const manager = owner?.['manager_id'];
    // Without a manager, or as their own manager, owners have nobody to ask: the record is
    // approved at once and no waiting step is made.
    const decided = !manager || manager === owner.id;
    // Ids are numbered per resource, so a step needs the type as well as the id to point at its
    // record.
    const target = { approvable_type: resource.approvable, approvable_id: row.id };
    this.addStep(
      { ...target, order: 0, type_id: SUBMISSION, status_id: StepStatus.none, approver_id: owner?.id },
      viewer,
    );
    if (!decided) {
      const isOrder = resource.name === 'direct-orders';
      const step = this.ask(manager, { ...target, order: 1 }, viewer, isOrder ? StepStatus.open : StepStatus.pending);
      if (isOrder) this.atOrderDesk(() => this.decideOrder(step.uuid, row.uuid, viewer));
      // The report goes along as it is now, so its version is judged as submitted; for an order
      // just the uuid goes along and its lines are read when the timer fires.
      if (resource.name === 'attachments') this.atOrderDesk(() => this.decideReport(step.uuid, row, viewer));
    }
    // Nothing above awaits, so even with a delay of 0 the desk decides after this change and its
    // decision isn't overwritten.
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
    // Once recalled, a step is no longer waiting, so a desk timer that fires later finds nothing
    // to decide.
    for (const step of this.waitingSteps(approvable!, row)) {
      this.records.change('approvals', step, { status_id: StepStatus.recalled });
    }
    return this.records.change(name, row, { approval_status_id: ApprovalStatus.open, recall_approval: 0 });
  }

  /** Stores a step; one that was waiting and now is approved or rejected decides about its record. */
  saveStep(uuid: string, body: Partial<Row>, viewer: Viewer): Row {
    const stored = this.records.store.get('approvals', uuid);
    // A body without a status keeps the stored one, so a comment can be changed without deciding
    // anything.
    const status = Number(body['status_id'] ?? stored?.['status_id']);
    // A step stored for the first time is no change, whatever its status, and decides nothing.
    const changes = stored !== undefined && status !== stored['status_id'];
    // Going from approved to rejected is refused here; saving the same status again is let
    // through.
    if (changes && !isWaiting(stored)) throw new Failure(422, NOT_OPEN);
    // The decision works with the saved step, which also has the columns the body left out, such
    // as the record it is about.
    const step = this.records.save(resources['approvals']!, uuid, body, viewer);
    if (!changes) return step;
    if (status === StepStatus.approved) this.decide(step, ApprovalStatus.approved);
    if (status === StepStatus.rejected) this.decide(step, ApprovalStatus.rejected);
    if (status === StepStatus.reassigned) this.passOn(step, viewer);
    return step;
  }

  /** The order desk cancels the order some seconds later. */
  requestCancellation(uuid: string, reason: unknown): Row {
    const order = this.records.find('direct-orders', uuid);
    if (order['approval_status_id'] !== ApprovalStatus.approved) throw new Failure(422, 'The order is not approved');
    // The order is read again when the timer fires and left alone if its cancellation is no longer
    // pending.
    this.atOrderDesk(() => {
      const [row] = this.records.store.rows('direct-orders', 'uuid = ?', uuid);
      // The approval goes back to approved; that the order is cancelled shows in its own status.
      const values = { status_id: ORDER_CANCELED, approval_status_id: ApprovalStatus.approved };
      if (row?.['approval_status_id'] !== ApprovalStatus.inCancellation) return;
      this.records.change('direct-orders', row, values);
    });
    return this.records.change('direct-orders', order, {
      cancellation_reason: reason,
      approval_status_id: ApprovalStatus.inCancellation,
      sent_cancellation_at: this.records.clock.now(),
      request_cancellation: 0,
    });
  }

  close(): void {
    this.waiting.forEach(clearTimeout);
  }

  private atOrderDesk(work: () => void): void {
    // Removing the timer before the work keeps the set right even if the work throws.
    const timer = setTimeout(() => {
      this.waiting.delete(timer);
      work();
    }, this.switches.orderDeskTakes);
    this.waiting.add(timer);
  }

  private decideOrder(step: string, order: string, viewer: Viewer): void {
    const { store } = this.records;
    const stored = store.get('approvals', step);
    if (!stored || !isWaiting(stored)) return;
    const lines = store.rows(
      'direct-order-products',
      `${store.column('direct-order-products', 'direct_order_uuid')} = ?`,
      order,
    );
    // One line above the limit rejects the whole order: 20 passes, 21 doesn't. A line without a
    // discount never exceeds it, and deleted lines don't count.
    const generous = lines.some(
      line => !line.deleted_at && Number(line['user_discount_percentage']) > HIGHEST_DISCOUNT,
    );
    const decision = generous
      ? { status_id: StepStatus.rejected, comment: `The discount is above ${HIGHEST_DISCOUNT} %.` }
      : { status_id: StepStatus.approved };
    this.saveStep(step, decision, viewer);
  }

  /** The first version of a report always comes back: there is something to improve in everything. */
  private decideReport(step: string, report: Row, viewer: Viewer): void {
    const stored = this.records.store.get('approvals', step);
    if (!stored || !isWaiting(stored)) return;
    // A single entry with version 1 is enough for a rejection; a report without meta is approved.
    const isFirstVersion = (report['meta'] as { version?: number }[] | null)?.some(({ version }) => version === 1);
    const decision = isFirstVersion
      ? { status_id: StepStatus.rejected, comment: 'Please add the condition of the building, then ask again.' }
      : { status_id: StepStatus.approved, comment: 'Clear and complete.' };
    this.saveStep(step, decision, viewer);
  }

  private ask(approver: unknown, target: Partial<Row>, viewer: Viewer, status_id = StepStatus.pending): Row {
    return this.addStep({ ...target, type_id: STEP_OF_APPROVAL, status_id, approver_id: approver }, viewer);
  }

  private addStep(step: Partial<Row>, viewer: Viewer): Row {
    return this.records.create(resources['approvals']!, { ...step, comment: '' }, viewer, false);
  }

  /**
   * The next person gets a new step one place further, so order 1 is followed by 2, while the old
   * step stays as reassigned. The new step is pending and has no desk timer.
   */
  private passOn({ approvable_type, approvable_id, ...step }: Row, viewer: Viewer): void {
    const next = this.records.find('users', String(step['reassign_user_uuid']));
    this.ask(next.id, { approvable_type, approvable_id, order: Number(step['order']) + 1 }, viewer);
    if (approvable_type === resources['visit-plans']!.approvable) this.showPlan(Number(approvable_id));
  }

  /** Devices ask only for what has changed: the plan and its visits must reach somebody who did not see them before. */
  private showPlan(id: number): void {
    const { store } = this.records;
    // The change carries no values: it is made for the sake of the change itself. Deleted rows are
    // skipped but still returned, so the events of a deleted visit are touched too.
    const touch = (name: string, column: string, value: string | number) => {
      const rows = store.rows(name, `${store.column(name, column, true)} = ?`, value);
      for (const row of rows.filter(({ deleted_at }) => !deleted_at)) this.records.change(name, row, {});
      return rows;
    };
    touch('visit-plans', 'id', id);
    for (const { uuid } of touch('visits', 'visit_plan_id', id)) touch('calendar-events', 'eventable_uuid', uuid);
  }

  private decide(step: Row, status: number): void {
    // If no resource has this type, or the record isn't found, the step stays decided and nothing
    // else changes.
    const resource = Object.values(resources).find(({ approvable }) => approvable === step['approvable_type']);
    const [row] = resource ? this.records.store.rows(resource.name, 'id = ?', Number(step['approvable_id'])) : [];
    if (resource && row) this.records.change(resource.name, row, { approval_status_id: status });
  }

  private waitingSteps(type: string, row: Row): Row[] {
    const { store } = this.records;
    // The query can match plan 12 as well as order 12, so the type is compared afterwards.
    const column = store.column('approvals', 'approvable_id', true);
    return store
      .rows('approvals', `${column} = ?`, row.id!)
      .filter(step => step['approvable_type'] === type && isWaiting(step));
  }
}
