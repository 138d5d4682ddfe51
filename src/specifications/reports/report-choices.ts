import { type Specification } from '../../data/entities/projects';
import { ReportFileType } from '../../data/entities/tasks';
import type {
  ReportChapter,
  ReportDocument,
  SpecificationDocument,
} from '../../services/specifications/reports/report-records';

const CHAPTER = 'reports.specificationParts.chapters';

/** The chapters that a report of this specification may have. Some countries work without the first three. */
export function offeredChapters(
  { hasNen, hasWarranty, hasMaintenanceScheme, isVisitReport }: Specification,
  hidesParts: boolean,
): ReportChapter[] {
  const parts: ReportChapter[] = [
    { id: 'nenScores', name: `${CHAPTER}.nen`, dgs_param: 'show_nen2767', value: hasNen },
    { id: 'warranty', name: `${CHAPTER}.warranty`, dgs_param: 'show_warranty', value: hasWarranty },
    {
      id: 'maintenanceScheme',
      name: `${CHAPTER}.maintenanceScheme`,
      dgs_param: 'show_maintenance_scheme',
      value: hasMaintenanceScheme,
    },
  ];
  const visit = { id: 'visitReport', name: `${CHAPTER}.visitReport`, dgs_param: 'visitReport', value: true };
  return [...(hidesParts ? [] : parts), ...(isVisitReport ? [visit] : [])];
}

/** Templates and attachments with the addresses from which the document generation reads their files. */
export function reportDocuments(documents: SpecificationDocument[]): {
  templates: ReportDocument[];
  attachments: ReportDocument[];
} {
  const ofType = (type: ReportFileType) =>
    documents.filter(({ type_id }) => type_id === type).flatMap(document => toReportDocument(document));
  return { templates: ofType(ReportFileType.REPORT_TEMPLATE), attachments: ofType(ReportFileType.REPORT_ATTACHMENT) };
}

function toReportDocument({ id, name, templates, specificationAttachments }: SpecificationDocument): ReportDocument[] {
  const file = [...(templates?.data ?? []), ...(specificationAttachments?.data ?? [])].at(0);
  if (!file) return [];
  const url = `${file.links.uri_full.replace('attachments/', 'attachments/rackspace/')}/download`;
  return [{ id, name, checked: false, url }];
}
