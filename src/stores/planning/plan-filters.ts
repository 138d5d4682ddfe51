import dayjs from 'dayjs';
import { DATE_FORMAT, localToday } from '../../core/dates';
import { VisitPlanApprovalStatus } from '../../data/entities/visits';
import type { OrderBy } from '../../data/sql/rule-query';
import { planState } from '../../visits/plan-status/plan-state';

export interface PlanFilters {
  /** None stands for any. */
  status: VisitPlanApprovalStatus[];
  /** "YYYY-MM-DD" */
  endsAfter: string | null;
  endsBefore: string | null;
}

/** Plans that are over are looked for on purpose. */
export const currentPlans = (): PlanFilters => ({
  status: [],
  endsAfter: localToday(),
  endsBefore: dayjs(Date.now()).add(1, 'year').format(DATE_FORMAT),
});

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;

export const STATUSES = [DRAFT, IN_APPROVAL, APPROVED, REJECTED].map(value => ({
  value,
  text: planState({ approval_status_id: value, request_approval: 0 })!.text,
}));

export const ORDERS: { text: string; value: OrderBy }[] = [
  { text: 'common.filters.name_a_z', value: { sort: 'name', order: 'ASC' } },
  { text: 'common.filters.name_z_a', value: { sort: 'name', order: 'DESC' } },
  { text: 'common.filters.startDate_first_last', value: { sort: 'start_date', order: 'ASC' } },
  { text: 'common.filters.startDate_last_first', value: { sort: 'start_date', order: 'DESC' } },
  { text: 'common.filters.endDate_first_last', value: { sort: 'end_date', order: 'ASC' } },
  { text: 'common.filters.endDate_last_first', value: { sort: 'end_date', order: 'DESC' } },
];
