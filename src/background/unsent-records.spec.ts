import { AttachmentType } from '../data/entities/tasks';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { AccountService } from '../services/accounts/account.service';
import { CaseService } from '../services/crm/case.service';
import { VisitAttachmentService } from '../services/attachments/visit-attachment.service';
import { startDemo } from './testing';
import { UnsentRecords } from './unsent-records';

vi.setConfig({ testTimeout: 60_000 });

test('what waits for the full sync is counted until it is sent', async () => {
  const { get, sync, problems } = await startDemo('crm');
  const unsent = get(UnsentRecords);
  const becomes = (count: number) => vi.waitFor(() => expect(unsent.count()).toBe(count), 3000);
  await sync.synchroniseP();
  await becomes(0);

  const contacts = get(AccountContactService);
  const [edited, deleted] = await contacts.findLocalP();
  await contacts.updateLocal(edited.uuid, { phone: '555 010' });
  await becomes(1);
  await contacts.deleteP(deleted);
  const [{ id: account_id }] = await get(AccountService).findLocalP();
  await get(CaseService).upsertLocalP({ account_id, summary: 'Paint peels', description: 'Off the wall' });
  await becomes(3);
  await sync.synchroniseP();
  await becomes(0);

  // Neither goes up: accounts only come down, and the back end takes no edits of cases.
  await get(AccountService).updateLocal((await get(AccountService).findLocalP())[0].uuid, { name: 'Verf & Co' });
  await get(CaseService).updateLocal((await get(CaseService).findLocalP())[0].uuid, { summary: 'Paint peels' });
  expect(await unsent.findDue()).toEqual([]);
  expect(problems()).toEqual([]);

  // Its file is gone, so no sync will ever send it.
  await get(VisitAttachmentService).upsertLocalP({ type_id: AttachmentType.PHOTO, file_path: 'gone.jpg' });
  await becomes(1);
  await sync.synchroniseP();
  await becomes(0);
  expect(await unsent.findDue()).toHaveLength(1);
  await contacts.updateLocal(edited.uuid, { phone: '555 011' });
  await becomes(1);
});
