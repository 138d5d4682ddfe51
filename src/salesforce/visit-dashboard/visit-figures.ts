import type { VisitPlan } from '../../data/entities/visits';
import type { VisitPlanDashboardRow } from '../../services/visits/visit-plan.service';
import type { Person, WhoseFigures } from '../dashboard/whose-figures';

export type Measure = 'engagement' | 'visitPlan';

/** By a user's id: what his accounts ask for. */
export type AccountTargets = ReadonlyMap<number, { prospects: number; target: number }>;

/** A bar of the team's chart: one person, or a team under the name of its head. */
export interface Bar {
  name: string | null;
  members: number[];
}

export interface BarFigures {
  name: string | null;
  done: number;
  goal: number;
  /** How far off the goal each member is, in either direction. */
  toDo: number;
}

const COLUMNS = {
  engagement: {
    done: 'number_completed_visits_month_with_engagement_strategy',
    goal: 'number_engagement_strategy_visits',
  },
  visitPlan: { done: 'number_completed_visits_current_visit_plan', goal: 'number_total_visits' },
} as const;

const sum = <T>(rows: readonly T[], value: (row: T) => number | null | undefined): number =>
  rows.reduce((total, row) => total + (value(row) ?? 0), 0);

const reportsOf = (id: number | null, people: readonly Person[]): Person[] =>
  people.filter(person => person.manager_id === id && person.id !== id);

const single = ({ id, fullname }: Person): Bar => ({ name: fullname, members: [id!] });

/** `people` are all below the signed-in user. "All teams" are those of his direct reports. */
export function barsOf({ type, user }: WhoseFigures, signedIn: Person, people: readonly Person[]): Bar[] {
  if (type === 'user') return [single(user)];
  if (user.id) return [user, ...reportsOf(user.id, people)].map(single);
  return reportsOf(signedIn.id, people).map(head => ({
    name: head.fullname,
    members: [head, ...reportsOf(head.id, people)].map(({ id }) => id!),
  }));
}

/** The rows of the chosen people, with what is drawn from them. */
export class VisitFigures {
  private readonly plans: Partial<VisitPlan>[];
  private readonly rows: VisitPlanDashboardRow[];
  private readonly ids: Set<number>;

  constructor(
    private readonly bars: Bar[],
    rows: readonly VisitPlanDashboardRow[],
    private readonly accounts?: AccountTargets,
  ) {
    this.ids = new Set(bars.flatMap(({ members }) => members));
    this.rows = rows.filter(({ user_id }) => this.ids.has(user_id));
    this.plans = rows.flatMap(({ current_visit_plan: plan }) => (plan && this.ids.has(plan.owner_id!) ? [plan] : []));
  }

  get hasPlan(): boolean {
    return this.plans.length > 0;
  }

  /** Nothing until the accounts are known. */
  get prospects(): number | undefined {
    return this.accounts && sum([...this.ids], id => this.accounts!.get(id)?.prospects);
  }

  sum(column: Exclude<keyof VisitPlanDashboardRow, 'current_visit_plan'>): number {
    return sum(this.rows, row => row[column]);
  }

  /** 100 % only once the goal is reached. */
  adherence(measure: Measure): { done: number; goal: number; percentage: number } {
    const { done: doneColumn, goal: goalColumn } = COLUMNS[measure];
    const done = this.sum(doneColumn);
    const goal = sum(this.plans, plan => plan[goalColumn]);
    return { done, goal, percentage: done >= goal ? 100 : Math.min(99, Math.round((done / goal) * 100)) };
  }

  team(measure: Measure): BarFigures[] {
    return this.bars.map(({ name, members }) => {
      const people = members.map(id => this.person(id, measure));
      return {
        name,
        done: sum(people, ({ done }) => done),
        goal: sum(people, ({ goal }) => goal),
        toDo: sum(people, ({ done, goal }) => Math.abs(goal - done)),
      };
    });
  }

  /** Without a plan the accounts tell how many visits are wanted. */
  private person(id: number, measure: Measure): { done: number; goal: number } {
    const columns = COLUMNS[measure];
    const plan = this.plans.find(({ owner_id }) => owner_id === id);
    const done = this.rows.find(({ user_id }) => user_id === id)?.[columns.done] ?? 0;
    if (plan) return { done, goal: plan[columns.goal] ?? 0 };
    return measure === 'engagement' ? { done, goal: this.accounts?.get(id)?.target ?? 0 } : { done: 0, goal: 0 };
  }
}
