import { ModalController } from '@ionic/angular';
import { Feedback } from '../../core/feedback';
import { USER_KEY } from '../../core/signed-in-user';
import type { Account } from '../../data/entities/accounts';
import { VisitStatus } from '../../data/entities/visits';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../../ui/feedback/utility.service';
import { QuentaNewVisitModal } from './quenta-new-visit.modal';

test('an ad-hoc visit is created once, queued and shown on its day', async () => {
  const dismiss = vi.fn();
  const { get, run, openDatabase } = await createEngine({}, [
    { provide: ModalController, useValue: { dismiss } },
    { provide: UtilityService, useValue: { presentI18nToast: vi.fn() } },
    { provide: Feedback, useValue: {} },
  ]);
  await openDatabase('ann');
  await get(KeyValueStorage).set(USER_KEY, { username: 'ann', id: 7 });
  const modal = run(() => new QuentaNewVisitModal());
  Object.assign(modal, { date: () => '2024-05-06' });

  await modal.createVisit();
  expect(dismiss).not.toHaveBeenCalled();

  modal.account.set({ id: 3, name: 'Paint & Co', primary_address: 'Main Street 1' } as Account);
  await Promise.all([modal.createVisit(), modal.createVisit()]);

  const visits = get(VisitService);
  const shown = await visits.findSfaPeriodhAgenda({ date: '2024-05-06' });
  expect(shown).toMatchObject([
    { account_id: 3, status_id: VisitStatus.PLANNED, visit_plan_uuid: null, calendar_event_subject: 'Paint & Co' },
  ]);
  const jobs = await get(JobQueueService).findLocalP({});
  expect(jobs.map(({ payload_value }) => payload_value.eventParams!['uuid'])).toEqual([shown[0].uuid]);
  expect(dismiss.mock.calls).toEqual([[{ refresh: true }]]);
});
