/*
 * Makes the PDF documents that hang on specifications and on system sets, and stores them as
 * attachments. For a report, the rows of the world and the catalogue are gathered, turned into
 * lines and then into a PDF; the attachment is given its status afterwards, and approval steps
 * follow if a state was passed. The specification's parts, surfaces, sections and scores must be
 * in the world by then, as the contents are fixed when the PDF is made.
 */
import { addApproval, APPROVED, OPEN, REJECTED, SUBMITTED } from './approvals.ts';
import { addAttachment } from './attachments.ts';
import { pdf } from './pdf.ts';
import { stdLists } from './std-lists.ts';
import { adviceNumber, chapterNames, reportData, reportLines } from './report-text.ts';
import { parse, type Stored, type World } from './world.ts';

/**
 * Option names by id, which reportData() uses to turn the base_id of a score into a name.
 */
const baseNames = () => stdLists('crm').find(({ name }) => name === 'SelectionBuildingPartBase')!.options;

export const REPORT = 220040;

interface ReportOptions {
  /** Of the manager's step; without one nobody has asked for approval. */
  state?: keyof typeof approvalOf;
  /**
   * Kept only with a rejection; with another state it is dropped.
   */
  comment?: string;
  version?: number;
  created_at?: string;
}

/**
 * Approval state to status of the attachment; a report without a state gets 590001 instead.
 */
const approvalOf = { [OPEN]: 590002, [APPROVED]: 590003, [REJECTED]: 590004 };

export function addReport(
  world: World,
  catalog: World,
  specification: Stored,
  approver: Stored,
  { state, comment = '', version = 1, created_at = specification.created_at }: ReportOptions,
): void {
  const title = adviceNumber(specification);
  // A name is looked up in both places and the rows are joined, so reportData() need not know
  // which of the two holds a table.
  const records = (name: string) => [...world.rows(name), ...catalog.rows(name)];
  const chapters = Object.fromEntries(chapterNames.map(name => [name, true]));
  const data = reportData(records, specification, chapters, baseNames());
  // The flags that reportLines() checks. They must match the member names in `chapters`, or a
  // chapter with data would be listed as left out.
  const shown = { show_nen2767: true, show_warranty: true, show_maintenance_scheme: true, visitReport: true };
  const content = pdf(reportLines({ ...data, ...shown }, { template: 'Full report', version }));
  const file = { entity: 'specifications', record: specification, type: REPORT, title, created_at };
  const report = addAttachment(world, { ...file, owner_id: specification.owner_id! }, 'pdf', {
    mime: 'application/pdf',
    content,
  });
  Object.assign(report, {
    approval_status_id: state ? approvalOf[state] : 590001,
    meta: [{ format: 'pdf' }, { version }],
  });
  if (!state) return;
  // Both steps share the report's creation time, so `order` is what puts the submission before the
  // manager's step.
  const common = { record: report, model: 'Attachment', at: parse(report.created_at) };
  // The owner submits; the approver takes the second step, which is also written while it is still
  // open.
  addApproval(world, { ...common, order: 0, status: SUBMITTED, by: report.owner_id! });
  addApproval(world, {
    ...common,
    order: 1,
    status: state,
    by: approver.id,
    comment: state === REJECTED ? comment : '',
  });
}

export function addReportTemplates(world: World, catalog: World, owner: Stored): void {
  const [template, enclosure] = [5500001, 5500002];
  // The Set gives one round of five documents per system set, however many building parts it has.
  for (const system_set_id of new Set(catalog.rows('building_parts').map(part => part['system_set_id']))) {
    for (const [name, type_id] of [
      ['Full report', template],
      ['Short report', template],
      ['Warranty terms', enclosure],
      ['Cleaning and care', enclosure],
      ['Safety data sheets', enclosure],
    ] as const) {
      const record = world.add('specification-documents', { name, system_set_id, type_id, owner_id: owner.id });
      const file = { mime: 'application/pdf', content: pdf([name, 'Demo data']) };
      addAttachment(
        world,
        {
          entity: 'specification-documents',
          record,
          type: type_id,
          owner_id: owner.id,
          created_at: record.created_at,
          title: name,
        },
        'pdf',
        file,
      );
    }
  }
}
