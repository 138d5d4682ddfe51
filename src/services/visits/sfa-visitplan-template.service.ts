import { Injectable, inject } from '@angular/core';
import dayjs, { type ConfigType, type Dayjs } from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import type { VisitPlan } from '../../data/entities/visits';
import type { WithJoined } from '../common/joined-columns';
import type { VisitWithEvent } from './event-window';
import { StoreCalendarEventService, type StoreVisits } from './store-calendar-event.service';
import { StoreVisitService } from './store-visit.service';

type Plan = Pick<VisitPlan, 'uuid' | 'start_date'>;
type PlannedRow = WithJoined<VisitWithEvent, 'account', Pick<Account, 'uuid' | 'name' | 'primary_address'>>;

const daysLeftInMonth = (day: Dayjs): number => day.daysInMonth() - day.date() + 1;

/** Fills a month's plan with the visits of an earlier one: Mondays onto Mondays. */
@Injectable({ providedIn: 'root' })
export class SfaVisitplanTemplateService {
  private readonly storeVisitService = inject(StoreVisitService);
  private readonly storeCalendarEventService = inject(StoreCalendarEventService);

  async createVisitsFromTemplate(
    { visitPlan, template }: { visitPlan: Plan; template: Plan },
    store?: StoreVisits,
  ): Promise<void> {
    const to = dayjs(visitPlan.start_date);
    const from = this.find1stWeekdayOfTheMonth({ date: template.start_date, weekday: to.day() });
    const days = Math.min(daysLeftInMonth(to), daysLeftInMonth(from));
    for (let at = 0; at < days; at++) {
      const [fromDate, toDate] = [from, to].map(day => day.add(at, 'day').format(DATE_FORMAT));
      await this.copyVisits({ from: template, to: visitPlan, fromDate, toDate }, store);
    }
  }

  /** Visits whose account has left the device are not copied. */
  async copyVisits(
    { from, to, fromDate, toDate }: Record<'from' | 'to', Plan> & Record<'fromDate' | 'toDate', string>,
    store?: StoreVisits,
  ): Promise<void> {
    const visits = await this.storeVisitService.findLocalDayByVisitPlan({ visitPlan: from, date: fromDate });
    const known = (visits as PlannedRow[]).filter(({ account_uuid }) => account_uuid);
    const planned = known.map(({ account_id, account_name, account_primary_address }, order) => ({
      account: { id: account_id, name: account_name!, primary_address: account_primary_address },
      date: toDate,
      visitPlanUuid: to.uuid,
      syncToO365: true,
      isAllDayEvent: true,
      order,
    }));
    if (planned.length) await this.storeCalendarEventService.createVisitPlanEvents(planned, store);
  }

  /** The first such weekday (Sunday: 0) from the date on. */
  find1stWeekdayOfTheMonth({ date, weekday }: { date: ConfigType; weekday: number }): Dayjs {
    const first = dayjs(date);
    return first.add((weekday - first.day() + 7) % 7, 'day');
  }
}
