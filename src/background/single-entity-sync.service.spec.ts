import { VisitStatus } from '../data/entities/visits';
import { KeyValueStorage } from '../platform/key-value-storage';
import { SpecificationReportService } from '../services/specifications/reports/specification-report.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { SurveyAnswerService } from '../services/surveys/survey-answer.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

test('a manager gets what was answered during a visit; a failure lets him ask again', async () => {
  const manager = await startDemo('crm', 'manager');
  await manager.sync.synchroniseP();
  const storage = manager.get(KeyValueStorage);
  const answers = manager.get(SurveyAnswerService);
  const answered = new Set(manager.switches.rows('survey-responses').map(row => row['respondable_id']));
  const visits = await manager.get(StoreVisitService).findLocalP({ status_id: VisitStatus.COMPLETED });
  const visitId = visits.find(({ id, visit_plan_id }) => visit_plan_id && answered.has(id))!.id!;
  const keys = [`${visitId}.sales-rep-data.request`, `${visitId}.sales-rep-data`];
  const marks = async () => Promise.all(keys.map(async key => !!(await storage.get(key))));

  await storage.set(keys[0], 'now');
  manager.switches.fault({ path: '/api/survey-responses', status: 500 });
  await expect(manager.jobs.requestVisitSalesRepData({ visitId })).rejects.toMatchObject({ status: 500 });
  expect([await marks(), await answers.countWhereP()]).toEqual([[false, false], 0]);

  await storage.set(keys[0], 'now');
  await manager.jobs.requestVisitSalesRepData({ visitId });
  expect(await marks()).toEqual([false, true]);
  expect(await answers.countWhereP()).toBeGreaterThan(5);
  manager.writes();
  await manager.sync.synchroniseP();
  expect(manager.writes()).toEqual([]);
});

test('a report is generated for the specification that the job names', async () => {
  const adviser = await startDemo('crm', 'adviser');
  await adviser.sync.synchroniseP();
  const [{ id, uuid }] = await adviser.get(SpecificationService).findLocalP();
  const reports = adviser.get(SpecificationReportService);
  const before = await reports.countWhereP();
  const template = { id: 1, name: 'Template', checked: true, url: '/template.docx' };
  const order = { template, reportChapters: [], attachments: [], uiFeedback: true };
  await adviser.jobs.generateSpecificationReport({ specificationId: id!, ...order });
  expect(adviser.switches.received(`/api/specifications/${uuid}/report-data`)).toHaveLength(1);
  expect(await reports.countWhereP()).toBe(before + 1);
});
