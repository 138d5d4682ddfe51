import { EMPTY, from } from 'rxjs';
import { Events } from '../../core/events';
import {
  Specification,
  SpecificationBuildingPart,
  SpecificationSurface,
  SpecificationType,
} from '../../data/entities/projects';
import { StandardListItem } from '../../data/entities/system';
import { Attachment, SpecificationAttachmentType } from '../../data/entities/tasks';
import { Approval, ApprovalStatus } from '../../data/entities/visits';
import { InAppBrowser } from '../../platform/in-app-browser';
import { Network } from '../../platform/network';
import { ModelClassName } from '../../services/common/model-classes';
import { SpecificationDocumentService } from '../../services/specifications/reports/specification-document.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { RefusedRecords } from '../../sync/refused-records';
import { openScreen, rowsOf } from '../../testing/screen';
import { ReportErrorsModal } from './report-errors.modal';
import { ReportWarningsModal } from './report-warnings.modal';
import { ReportsPage } from './reports.page';

const NETHERLANDS = 152;
const UNITED_KINGDOM = 224;
const WARNINGS = 'show_report_warnings_modal_to_handle_dgs_warnings_brisco_app';
const APPROVAL = 'request_attachment_approval_brisco_app';

const documents = [
  { id: 1, name: 'Full report', type_id: 5500001, templates: { data: [{ links: { uri_full: 'x/attachments/t1' } }] } },
  {
    id: 2,
    name: 'Terms',
    type_id: 5500002,
    specificationAttachments: { data: [{ links: { uri_full: 'x/attachments/a1' } }] },
  },
  { id: 3, name: 'Empty', type_id: 5500002, specificationAttachments: { data: [] } },
];

const report = (uuid: string, approval_status_id: number, meta: string) => ({
  ...{ uuid, id: uuid.length, approval_status_id, meta },
  type_id: SpecificationAttachmentType.SPECIFICATION_REPORT,
  specification_id: 5,
  title: 'ADV-5',
});

interface Case {
  country_id?: number;
  permissions?: string[];
  /** How often the templates cannot be read. */
  failures?: number;
  online?: boolean;
}

async function openReports({
  country_id = NETHERLANDS,
  permissions = [APPROVAL, WARNINGS],
  failures = 0,
  online = true,
}: Case = {}) {
  const findRemoteP = async () => {
    if (failures-- > 0) throw new Error('no network');
    return documents;
  };
  const types = [SpecificationType.NEN, SpecificationType.VISIT_REPORT];
  return openScreen(ReportsPage, {
    edition: 'crm',
    permissions,
    user: { country_id },
    params: { uuid: 's1' },
    rows: [
      rowsOf(Specification, { uuid: 's1', id: 5, system_set_id: 9, type_ids: JSON.stringify(types) }),
      rowsOf(StandardListItem, {
        uuid: 'uk',
        id: UNITED_KINGDOM,
        type: 'SelectionCountries',
        value: 'United Kingdom',
      }),
      rowsOf(
        Attachment,
        report('a', ApprovalStatus.OPEN, '[{"format":"pdf"},{"version":3}]'),
        report('bb', ApprovalStatus.REJECTED, '["[{\\"version\\":2}]"]'),
      ),
    ],
    providers: [
      { provide: SpecificationDocumentService, useValue: { findRemoteDocuments: () => from(findRemoteP()) } },
      { provide: InAppBrowser, useValue: {} },
      { provide: Network, useValue: { online, changes: EMPTY } },
    ],
  });
}

test('a report is ordered once, with its template, chapters and attachments', async () => {
  const screen = await openReports();
  expect(screen.texts('ion-toggle')).toEqual(['NEN2767', 'Warranty', 'Maintenance Scheme', 'Visit Report', 'Terms']);
  await screen.fill('Warranty', true);
  await screen.fill('Terms', true);
  screen.page.setTemplate(1);
  await screen.settle();
  await screen.tap('Generate');
  await screen.tap('Generate');
  await vi.waitFor(async () => expect(await screen.jobs()).toHaveLength(1));
  const [{ event, eventParams }] = await screen.jobs();
  expect(event).toBe('generateSpecificationReport');
  expect(eventParams).toMatchObject({
    specificationId: 5,
    template: { id: 1, checked: true, url: 'x/attachments/rackspace/t1/download' },
    reportChapters: [{ value: true }, { value: true }, { value: false }, { value: true }],
    attachments: [{ name: 'Terms', selected: true }],
  });

  const notice = screen.overlay();
  await screen.page.generateReport();
  expect(await screen.jobs()).toHaveLength(1);
  screen.get(Events).publish('report:generated', {
    warnings: [
      { type: 'tag_split', summary: 'Tag', description: '' },
      { type: 'other', summary: '', description: '' },
    ],
  });
  await screen.settle();
  expect(notice.isOpen).toBe(false);
  expect(screen.page.specificationAttachments()).toMatchObject([{ selected: true }]);
  expect(screen.overlay()).toMatchObject({
    component: ReportWarningsModal,
    inputs: { warnings: [{ summary: 'Tag' }] },
  });
});

test('without a network a report is ordered once, and the user is told when it will be made', async () => {
  const screen = await openReports({ online: false });
  const queue = screen.get(JobQueueService);
  await queue.boot({});
  screen.page.setTemplate(1);
  await screen.page.generateReport();
  expect(screen.overlay().inputs).toMatchObject({ defaultText: 'reports.message.info.requestedOffline' });
  await screen.overlay().dismiss();
  await screen.page.generateReport();
  const ordered = () => queue.waitingFor('generateSpecificationReport').length;
  expect(ordered()).toBe(1);
  await screen.overlay().dismiss();
  await screen.fill('Terms', true);
  await screen.page.generateReport();
  expect(ordered()).toBe(2);
});

test('what could not be sent a moment ago is sent before the report is made of it', async () => {
  const screen = await openReports();
  const queue = screen.get(JobQueueService);
  const runs: string[] = [];
  await queue.boot({
    singleEntitySync: async () => {
      if (runs.push('upload') === 1) throw { status: 503 };
    },
    generateSpecificationReport: async () => void runs.push('report'),
    processAppHooks: async () => undefined,
  });
  await queue.dispatchSingleEntitySync({ table: 'specifications', uuid: 's1' });
  await vi.waitFor(() => expect(runs).toEqual(['upload']));
  await screen.page.generateReport();
  await vi.waitFor(() => expect(runs).toContain('report'));
  expect(runs).toEqual(['upload', 'upload', 'report']);
});

test('a report that waits for a connection is made after all that is entered meanwhile has been sent', async () => {
  const screen = await openReports({ online: false });
  const queue = screen.get(JobQueueService);
  const runs: string[] = [];
  await queue.boot({
    singleEntitySync: async () => void runs.push('upload'),
    generateSpecificationReport: async () => void runs.push('report'),
    processAppHooks: async () => undefined,
  });
  await screen.page.generateReport();
  await queue.dispatchSingleEntitySync({ table: 'specifications', uuid: 's1' });
  Object.assign(screen.get(Network), { online: true });
  queue.resume();
  await vi.waitFor(() => expect(runs).toHaveLength(2));
  expect(runs).toEqual(['upload', 'report']);
});

test('a report does not wait for what comes after it while only other records are being sent', async () => {
  const screen = await openReports();
  const queue = screen.get(JobQueueService);
  const runs: string[] = [];
  await queue.boot({
    singleEntitySync: async ({ uuid }: { uuid: string }) => void runs.push(uuid),
    generateSpecificationReport: async () => void runs.push('report'),
    processAppHooks: async () => undefined,
  });
  queue.pause();
  await queue.dispatchSingleEntitySync({ table: 'attachments', uuid: 'photo' });
  await screen.page.generateReport();
  await queue.dispatchSingleEntitySync({ table: 'attachments', uuid: 'next photo' });
  queue.resume();
  await vi.waitFor(() => expect(runs).toEqual(['photo', 'report', 'next photo']));
});

test('a report that would lack entries is made only when the user wants it so', async () => {
  const screen = await openReports();
  const ofSpecification = { specification_id: 5, building_part_id: 1 };
  await screen.store(SpecificationBuildingPart, { uuid: 'part', ...ofSpecification });
  await screen.store(SpecificationSurface, { uuid: 'surface', specification_building_part_uuid: 'part' });
  await screen.store(SpecificationBuildingPart, { uuid: 'other', ...ofSpecification, specification_id: 6 });
  const queue = screen.get(JobQueueService);
  await queue.boot({
    singleEntitySync: () => Promise.reject({ status: 422 }),
    generateSpecificationReport: () => new Promise(() => undefined),
    processAppHooks: async () => undefined,
  });
  for (const [table, uuid] of [
    ['specification_surfaces', 'surface'],
    ['specification_building_part', 'other'],
  ]) {
    await queue.dispatchSingleEntitySync({ table, uuid });
  }
  await vi.waitFor(() => expect(queue.failedUploads).toBe(2));
  const part = await screen.get(SpecificationBuildingPartService).findOneLocalP({ uuid: 'part' });
  await screen.get(RefusedRecords).note(part!, { status: 422 });

  const ordered = () => queue.waitingFor('generateSpecificationReport').length;
  const asked = screen.page.generateReport();
  await vi.waitFor(() => expect(screen.overlay().text).toContain('have not reached the server: 2.'));
  await screen.overlay().press('Cancel');
  await asked;
  expect(ordered()).toBe(0);
  const askedAgain = screen.page.generateReport();
  await vi.waitFor(() => expect(screen.overlay().isOpen).toBe(true));
  await screen.overlay().press('Generate anyway');
  await askedAgain;
  expect(ordered()).toBe(1);
});

test('the chosen template stays when the page is entered again', async () => {
  const screen = await openReports();
  screen.page.setTemplate(1);
  screen.page.selectedTemplate.set(null);
  await screen.page.initialise();
  expect(screen.page.selectedTemplate()).toMatchObject({ name: 'Full report', checked: true });
});

test('a report that a sync brings shows at once', async () => {
  const screen = await openReports();
  await screen.store(Attachment, report('ccc', ApprovalStatus.OPEN, '[{"version":7}]'));
  screen.get(Events).publish('sync:finished', {});
  await screen.settle();
  expect(screen.text()).toContain('Version 7');
});

test('some countries leave chapters out', async () => {
  const screen = await openReports({ country_id: UNITED_KINGDOM });
  expect(screen.texts('ion-toggle')).toEqual(['Visit Report', 'Terms']);
});

test('who may not ask for approval only sees and sends reports', async () => {
  const screen = await openReports({ permissions: [] });
  expect(screen.texts('article ion-button')).toEqual(['View', 'E-mail', 'View', 'E-mail']);
});

test('a rejected report shows the last comment of its approver', async () => {
  const screen = await openReports();
  expect(screen.text()).toContain('Version 2');
  expect(screen.text()).toContain('Rejected');
  const step = { approvable_type: ModelClassName.ATTACHMENT, approvable_id: 2, type_id: 1, status_id: 1, order: 1 };
  await screen.store(
    Approval,
    { ...step, uuid: '1', id: 1, approver_id: 1, comment: 'Too dear' },
    { ...step, uuid: '2', id: 2, approver_id: 1, comment: 'Still too dear' },
  );
  await screen.tap('Comment');
  expect(screen.overlay().inputs).toMatchObject({ text: 'Still too dear' });
  await screen.tap('Request Approval');
  screen.get(Events).publish('job:finished', { result: 'retryable-error' });
  await screen.settle();
  await expect(screen.tap('Request Approval')).rejects.toThrow('disabled');
  expect(await screen.jobs()).toMatchObject([{ event: 'submitReportToApproval', eventParams: { reportUuid: 'a' } }]);
});

test('without the templates one tries again or goes back', async () => {
  const screen = await openReports({ failures: 2 });
  await screen.overlay().press('Retry');
  await screen.settle();
  await screen.overlay().press('Retry');
  await screen.settle();
  expect(screen.text()).toContain('Full report');
  expect(screen.overlays).toHaveLength(2);
});

test('a failure is told in the words of the server or in ours, never as markup', async () => {
  const dgsError = { summary: 'reports.message.error.noConnection', explanation: '<b>x</b>', errors: ['Tag', ''] };
  const screen = await openScreen(ReportErrorsModal, { inputs: { dgsError } });
  expect(screen.text()).toContain('There is no connection to the server. <b>x</b>');
  expect(screen.texts('li')).toEqual(['Tag']);
});
