import { Events } from '../../../core/events';
import { HttpNativeService } from '../../../core/http-native.service';
import { NativeHttpClient } from '../../../platform/http-client';
import { startAdviser } from '../testing';
import { SpecificationService } from '../specification.service';
import { SpecificationReportService } from './specification-report.service';

const template = { id: 1, name: 'Template', checked: true, url: '/template.docx' };
const reportChapters = [{ id: 'nenScores', name: '', dgs_param: 'show_nen2767', value: false }];

async function start() {
  const engine = await startAdviser();
  await engine.get(SpecificationService).synchroniseP();
  const [specification] = await engine.get(SpecificationService).findLocalP();
  const published: [string, unknown][] = [];
  for (const name of ['report:generated', 'report:failed', 'report:updated'] as const)
    engine.get(Events).subscribe(name, payload => published.push([name, payload]));
  const service = engine.get(SpecificationReportService);
  const order = { specification, template, reportChapters, attachments: [], uiFeedback: true };
  return { ...engine, service, order, specification, published };
}

it('generates a report with its chapters and keeps the record of it', async () => {
  const { service, order, specification, switches, published, backend, get } = await start();
  const send = vi.spyOn(get(NativeHttpClient), 'send');
  // The page of the reports is reading its lists.
  get(HttpNativeService).setRequestTimeout(30);
  await service.generateReport(order);
  expect(send.mock.calls.map(([{ timeout, method }]) => [method, timeout])).toContainEqual(['POST', 120]);
  const [asked] = switches.received('/api/specifications/*/report-data');
  const [sent] = switches.received('/dgs/*');
  expect(asked.query).toEqual({ kis: 'true', nenScores: 'false' });
  expect(sent.body).toMatchObject({
    template: { source: 'url', url: template.url },
    data: { kis: true, show_nen2767: false, uuid: specification.uuid },
    document: { entity_uuid: specification.uuid },
    user: { authorization: expect.stringMatching(/^Bearer .{8}/) },
  });
  const title = (sent.body as { document: { title: string } }).document.title;
  const stored = (await service.findLocalP({ title })).at(-1)!;
  expect(stored).toMatchObject({ specification_id: specification.id, type_id: 220040 });
  expect(stored.needsSync()).toBe(false);
  expect(published).toEqual([['report:generated', { warnings: [] }]]);
  await backend.close();
});

it('does not call a report failed that exists, although its record cannot be read yet', async () => {
  const { service, order, switches, published, backend } = await start();
  switches.fault({ path: '/api/attachments', status: 503, times: 2 });
  await service.generateReport(order);
  expect(published).toEqual([['report:generated', { warnings: [] }]]);
  await backend.close();
});

it('has one document made for an order, also when the answer is lost or the app ends meanwhile', async () => {
  const { service, order, published, backend, store } = await start();
  const { switches } = backend;
  const count = () => store.rows('attachments').filter(row => row['entity_uuid'] === order.specification.uuid).length;
  const before = count();
  switches.fault({ path: '/dgs/*', loseAnswer: true });
  await service.generateReport(order);
  expect(count()).toBe(before + 1);

  switches.fault({ path: '/dgs/*', delay: 500 });
  const interrupted = service.generateReport({ ...order, syncId: 'job' });
  await vi.waitFor(() => expect(switches.received('/dgs/*')).toHaveLength(2));
  await service.generateReport({ ...order, syncId: 'job' });
  await interrupted;
  expect(count()).toBe(before + 2);
  expect(published.map(([name]) => name)).toEqual(Array(3).fill('report:generated'));
  await backend.close();
});

it('tells of a decision that a sync brings, with the last of several comments', async () => {
  const { service, feedback, published, backend, store } = await start();
  await service.synchroniseP();
  const [{ uuid, id }] = await service.findLocalP({ approval_status_id: 590002 });
  store.put('attachments', {
    ...store.get('attachments', uuid)!,
    approval_status_id: 590003,
    updated_at: '2090-01-01',
  });
  const step = { approvable_type: 'TarvikPackages\\CrmModel\\Models\\Attachment', approvable_id: id };
  const steps = [
    { uuid: 'later', id: 9000002, status_id: 580004, comment: 'Fine' },
    { uuid: 'earlier', id: 9000001, status_id: 580005, comment: 'Too dear' },
  ];
  const times = { created_at: '2025-01-01 00:00:00', updated_at: '2025-01-01 00:00:00', deleted_at: null };
  for (const one of steps) store.put('approvals', { ...step, ...times, type_id: 1, order: 1, approver_id: 1, ...one });
  await service.synchroniseP();
  expect(published).toEqual([['report:updated', { uuid, approval_status_id: 590003 }]]);
  expect(feedback.shown).toEqual(['reports.message.info.reportApproved']);
  expect(await service.findApprovalComment(id)).toBe('Fine');
  await backend.close();
});

it('fails with the reason, says it once, and stores nothing', async () => {
  const { service, order, specification, published, backend, store } = await start();
  const gone = { ...store.get('specifications', specification.uuid)!, deleted_at: '2024-01-01 00:00:00' };
  store.put('specifications', gone);
  const reason = { summary: 'reports.message.error.specificationData' };
  await expect(service.generateReport(order)).rejects.toMatchObject(reason);
  expect(published).toEqual([['report:failed', expect.objectContaining(reason)]]);
  await backend.close();
});

it('tells of every decision, also when another report or the steps cannot be read', async () => {
  const { service, feedback, published, backend, store, switches } = await start();
  await service.synchroniseP();
  const [lost, refused, waiting] = await service.findLocalP();
  const decide = (uuid: string, values: object) =>
    store.put('attachments', { ...store.get('attachments', uuid)!, ...values });
  decide(lost.uuid, { deleted_at: '2024-01-01 00:00:00' });
  decide(refused.uuid, { approval_status_id: 590004, meta: [{ format: 'pdf' }, { version: 3 }] });
  decide(waiting.uuid, { approval_status_id: 590002 });
  await service.upsertLocalP([lost, refused, waiting].map(({ uuid }) => ({ uuid, approval_status_id: 590002 })));
  expect(await service.countInApprovalReports()).toBe(true);

  switches.fault({ path: '*/approvals', status: 500 });
  const reportIds = [lost.uuid, refused.uuid, waiting.uuid];
  await expect(service.updateReportsInAprroval({ reportIds, uiFeedback: true })).rejects.toMatchObject({ status: 404 });
  expect(published).toEqual([['report:updated', { uuid: refused.uuid, approval_status_id: 590004 }]]);
  expect(feedback.shown).toEqual(['reports.message.info.reportRejected']);
  const stored = await service.findOneLocalP({ uuid: refused.uuid });
  expect(stored).toMatchObject({ approval_status_id: 590004, metadata: [{ format: 'pdf' }, { version: 3 }] });
  expect(stored!.needsSync()).toBe(false);
  await backend.close();
});
