import dayjs from 'dayjs';
import { Events } from '../../core/events';
import { DATE_FORMAT } from '../../core/dates';
import { Account, OcfAccountType3 } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitPlan, VisitPlanApprovalStatus, VisitStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { SfaVisitExecutionPage } from './visit-execution.page';

const { PLANNED, IN_PROGRESS, COMPLETED, DRAFT } = VisitStatus;
const day = (days: number) => dayjs().add(days, 'day').format(DATE_FORMAT);

interface Planned {
  store: number;
  on: number;
  status?: VisitStatus;
  plan?: string;
  checkout_datetime?: string;
}

function rowsOfVisits(visits: Planned[]) {
  const all = visits.map((visit, at) => ({ status: PLANNED, plan: 'plan', ...visit, uuid: `v${at}`, id: at + 1 }));
  return [
    rowsOf(
      Visit,
      ...all.map(({ uuid, id, store, status, plan, checkout_datetime }) => ({
        ...{ uuid, id, account_id: store, status_id: status, visit_plan_uuid: plan, sort_order: id },
        ...(checkout_datetime ? { checkout_datetime } : {}),
      })),
    ),
    rowsOf(
      CalendarEvent,
      ...all.map(({ uuid, on }) => ({
        ...{ uuid: `e${uuid}`, eventable_uuid: uuid, start: `${day(on)} 12:00:00`, end: `${day(on)} 13:00:00` },
      })),
    ),
  ];
}

// At noon of the plan's day it is past midnight in New Zealand.
test.each(['UTC', 'Pacific/Auckland'])(
  'the day, the stores that it leaves out, and the visits left open in %s',
  async zone => {
    vi.stubEnv('TZ', zone);
    const names = ['Kleur', 'Kwast', 'Muur', 'Verf'];
    const screen = await openScreen(SfaVisitExecutionPage, {
      edition: 'crm',
      rows: [
        rowsOf(
          Account,
          ...names.map((name, at) => ({
            ...{ uuid: name, id: at + 1, name, store_type_id: 11, ocf_account_type_3_id: OcfAccountType3.SSO },
          })),
        ),
        rowsOf(
          VisitPlan,
          { uuid: 'plan', approval_status_id: VisitPlanApprovalStatus.APPROVED },
          { uuid: 'refused', approval_status_id: VisitPlanApprovalStatus.REJECTED },
        ),
        ...rowsOfVisits([
          { store: 2, on: 0 },
          { store: 1, on: 0, status: IN_PROGRESS, checkout_datetime: 'N/A' },
          { store: 9, on: 0 },
          { store: 3, on: 0, status: DRAFT },
          { store: 3, on: 0, plan: 'refused' },
          { store: 4, on: 1 },
          { store: 3, on: -7, status: IN_PROGRESS, checkout_datetime: '0000-00-00 00:00:00' },
          { store: 4, on: -8, status: IN_PROGRESS },
          { store: 4, on: -2 },
          { store: 4, on: -3, status: COMPLETED, checkout_datetime: '2024-05-05 10:00:00' },
        ]),
      ],
    });
    const shown = () => screen.texts('app-store-row').map(text => text.split(' ')[0]);
    expect(shown()).toEqual(['Kwast', 'Kleur', 'Account']);
    await screen.tap('Kwast');
    await screen.tap('Account 9 was probably deleted or you no loger has access to it.');
    expect(screen.visited).toEqual(['/sfa/visit-execution/visit-detail/v0']);

    await screen.tap('Past Incomplete');
    expect(shown()).toEqual(['Muur', 'Kleur']);
    await screen.tap('Out of plan');
    expect(shown()).toEqual(['Muur', 'Verf']);
    await screen.fill('Search..', 'ver');
    expect(shown()).toEqual(['Verf']);
    await screen.fill('Day', day(1));
    expect(shown()).toEqual([]);
    await screen.tap('Planned');
    expect(shown()).toEqual(['Verf']);
    await screen.tap('Verf');
    expect(screen.visited).toHaveLength(1);
  },
);

test('who opens the app again the next morning has the visits of that day, and can begin them', async () => {
  const screen = await openScreen(SfaVisitExecutionPage, {
    edition: 'crm',
    rows: [
      rowsOf(Account, { uuid: 'Kleur', id: 1, name: 'Kleur', ocf_account_type_3_id: OcfAccountType3.SSO }),
      rowsOf(VisitPlan, { uuid: 'plan', approval_status_id: VisitPlanApprovalStatus.APPROVED }),
      ...rowsOfVisits([{ store: 1, on: 1 }]),
    ],
  });
  expect(screen.texts('app-store-row')).toEqual([]);
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000);
  document.dispatchEvent(new Event('visibilitychange'));
  await screen.settle();
  await screen.tap('Kleur');
  expect(screen.visited).toEqual(['/sfa/visit-execution/visit-detail/v0']);
  for (const [status_id, text] of [
    [IN_PROGRESS, 'In Progress'],
    [VisitStatus.CANCELED, 'Canceled'],
  ] as const) {
    await screen.store(Visit, { uuid: 'v0', status_id });
    screen.get(Events).publish('view:update');
    await screen.settle();
    expect(screen.text('.row')).toContain(text);
  }
});
