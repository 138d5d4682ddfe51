import type { DocumentGenerationRequest, ReportData, ReportDocument } from './report-records';

/** The generated document is stored in the name of the user, hence his own token. */
export const generationRequest = (
  data: ReportData,
  template: ReportDocument,
  attachments: ReportDocument[],
  userAuthorization: string,
): DocumentGenerationRequest => ({
  template: { source: 'url', url: template.url },
  data,
  document: {
    storage: 'crm',
    title: data.adviceNumber,
    description: `Specification report: ${data.adviceNumber}`,
    entity_uuid: data.uuid,
  },
  attachments,
  user: { authorization: userAuthorization },
});
