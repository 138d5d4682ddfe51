import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import dayjs from 'dayjs';
import { DATE_FORMAT, localToUtc } from '../../core/dates';
import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { allOf, among, live, where } from '../../data/sql/rules';
import { user } from '../../services/common/joins';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { BasePage } from '../../ui/base/base-page';
import { type Tab, TabBarComponent } from '../../ui/header/tab-bar.component';
import { ListFilters } from '../../ui/list/list-filters';
import { ListPageComponent } from '../../ui/list/list-page.component';
import { MemoryList } from '../../ui/list/memory-list';
import { permissions } from '../../ui/permissions/permissions';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { PlanRowComponent } from '../../visits/plan-status/plan-row.component';
import { FilterTodoListComponent, type TodoFilters } from './filter-todo-list.modal';

type Segment = 'myApplication' | 'toDoItems' | 'completedItems';
type TodoPlan = VisitPlan & { owner_fullname?: string | null };

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;

const SEGMENTS: Tab<Segment>[] = [
  { value: 'myApplication', text: 'todoList.segment.myApplication' },
  { value: 'toDoItems', text: 'todoList.segment.todoItems' },
  { value: 'completedItems', text: 'todoList.segment.completedItems' },
];

const lastYear = (): TodoFilters => ({
  users: [],
  endsAfter: dayjs(Date.now()).subtract(1, 'year').format(DATE_FORMAT),
  endsBefore: '',
});

/** Visit plans to finish or, for who approves them, to decide on; and what became of the others. */
@Component({
  selector: 'todo-list',
  imports: [DateFormatPipe, ListPageComponent, PlanRowComponent, TabBarComponent],
  template: `
    <app-list-page
      [list]="list"
      title="todoList.label"
      emptyText="todoList.message.info.noTodos"
      [filters]="filters"
      (picked)="toDetail($event)"
    >
      <app-tab-bar [tabs]="segments()" [value]="showSegment()" (valueChange)="show($event)" />
      <ng-template let-plan>
        <app-plan-row [plan]="plan" [title]="plan.name" [date]="plan.updated_at | dateFormat: 'MM-DD HH:mm' : true">
          @if (may().visit_plan_approval_brisco_app) {
            {{ plan.owner_fullname }}
          }
        </app-plan-row>
      </ng-template>
    </app-list-page>
  `,
})
export class TodoListPage extends BasePage {
  readonly may = permissions('visit_plan_approval_brisco_app');
  readonly segments = computed(() => SEGMENTS.slice(this.may().visit_plan_approval_brisco_app ? 1 : 0));
  readonly showSegment = signal<Segment>('toDoItems');
  readonly filters = new ListFilters(lastYear(), values => this.overlays.open(FilterTodoListComponent, values));
  readonly list = new MemoryList<TodoPlan>(
    () => this.getData(),
    ({ name }) => name ?? '',
  );

  private readonly plans = inject(VisitPlanService);
  private readonly router = inject(Router);

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers.push(this.events.subscribe('view:update', () => void this.list.reload()));
    this.showSegment.set(this.segments()[0].value);
    void this.list.reload();
  }

  show(segment: Segment): void {
    this.showSegment.set(segment);
    void this.list.startAnew();
  }

  toDetail({ uuid }: VisitPlan): Promise<boolean> {
    return this.router.navigate(['/sfa/visit-planning/visit-plan-detail', uuid]);
  }

  private getData(): Promise<TodoPlan[]> {
    const { users, endsAfter, endsBefore } = this.filters.values();
    const open = this.may().visit_plan_approval_brisco_app ? IN_APPROVAL : DRAFT;
    const query = allOf(
      live(),
      among('approval_status_id', this.showSegment() === 'completedItems' ? [APPROVED, REJECTED] : [open]),
      where('updated_at', '>=', localToUtc(`${endsAfter} 00:00:00`)),
      ...(endsBefore ? [where('updated_at', '<=', localToUtc(`${endsBefore} 23:59:59`))] : []),
      ...(users.length ? [among('owner_id', users)] : []),
    );
    return this.plans.findLocalWhereP({ ...query, orderBy: { sort: 'updated_at', order: 'ASC' } }, [
      { ...user('owner', 'owner_id'), columns: ['fullname'] },
    ]);
  }
}
