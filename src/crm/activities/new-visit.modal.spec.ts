import dayjs from 'dayjs';
import { of, throwError } from 'rxjs';
import { Account } from '../../data/entities/accounts';
import { Campaign, CampaignStatus, CampaignTarget, CampaignVisit } from '../../data/entities/surveys';
import { Network } from '../../platform/network';
import { VisitService } from '../../services/visits/visit.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { NewVisitModal } from './new-visit.modal';

const rows = [
  rowsOf(Account, { uuid: 'a', id: 5, name: 'Shop', primary_address: 'Market 1' }),
  rowsOf(Campaign, { uuid: 'c', id: 3, name: 'Spring', status_id: CampaignStatus.ACTIVE }),
  rowsOf(CampaignTarget, { uuid: 't', campaign_id: 3, targetable_id: 5 }),
  rowsOf(CampaignVisit, { uuid: 'v', id: 8, campaign_id: 3, subject: 'Show the new colours' }),
];

const open = async (inputs = {}) => {
  const screen = await openScreen(NewVisitModal, { edition: 'crm', rows, inputs });
  const create = vi.spyOn(screen.get(VisitService), 'createRemoteVisit');
  return Object.assign(screen, { create: create.mockReturnValue(of({ uuid: 'new' })) });
};

test('a visit for a campaign starts with what is known of the account', async () => {
  const screen = await open({ accountId: 5, campaignId: 3, start: '2026-03-05T10:00:00' });
  await screen.fill('Campaign', 8);
  await screen.fill('Activity Types', [2800001]);
  await screen.tap('Save');
  expect(screen.create).toHaveBeenCalledExactlyOnceWith({
    ...{ owner_id: 7, account_id: 5, campaign_visit_id: 8, activity_type_ids: ['2800001'] },
    ...{ start: expect.stringContaining(':00:00'), end: expect.stringContaining(':00:00') },
    ...{ subject: 'Shop', location: 'Market 1' },
  });
  expect(screen.answers).toEqual([{ createSucceed: true }]);
});

test('without an account only times are sent; a refusal keeps the form open for another try', async () => {
  const screen = await open();
  expect(screen.text()).toContain('not targeted in any campaign');
  screen.create.mockReturnValueOnce(throwError(() => new Error('refused')));
  await screen.tap('Save');
  expect(screen.answers).toEqual([]);
  expect(screen.toasts[0]).toContain('error from the API');
  await screen.tap('Save');
  expect(screen.answers).toEqual([{ createSucceed: true }]);
  const sent = JSON.parse(JSON.stringify(screen.create.mock.lastCall![0]));
  expect(Object.keys(sent).sort()).toEqual(['end', 'location', 'owner_id', 'start']);
});

test('a visit that is moved to another day ends there', async () => {
  const screen = await open({ start: '2026-12-31T21:30:00' });
  await screen.fill('Start Date', '2027-01-01T09:15:00');
  await screen.tap('Save');
  const { start, end } = screen.create.mock.lastCall![0];
  expect(dayjs(end).diff(start, 'minutes')).toBe(60);
});

test('offline nothing is sent', async () => {
  const screen = await open();
  vi.spyOn(screen.get(Network), 'online', 'get').mockReturnValue(false);
  await screen.tap('Save');
  expect(screen.create).not.toHaveBeenCalled();
  expect([screen.toasts[0], screen.answers]).toEqual([expect.stringContaining('You are offline'), []]);
});

test('what was typed stays when an account is picked; what the account before has filled in does not', async () => {
  const other = { uuid: 'b', id: 6, name: 'Mill', primary_address: 'Dike 2' };
  const screen = await openScreen(NewVisitModal, { edition: 'crm', rows: [...rows, rowsOf(Account, other)] });
  const texts = () => [screen.page.visit.subject, screen.page.visit.location];
  const pick = async (account: object) => {
    await screen.tap('Account');
    await screen.overlay().dismiss(account);
    await screen.settle();
  };
  await screen.fill('Subject', 'Show the façade colours');
  await pick({ id: 5, name: 'Shop' });
  expect(texts()).toEqual(['Show the façade colours', 'Market 1']);
  await pick(other);
  expect(texts()).toEqual(['Show the façade colours', 'Dike 2']);
});
