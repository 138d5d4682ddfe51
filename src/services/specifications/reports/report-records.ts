/** An optional part of the report. */
export interface ReportChapter {
  /** How the main back end names it. */
  id: string;
  name: string;
  /** How the document generation names it. */
  dgs_param: string;
  value: boolean;
}

/** A template or an attachment, as it is offered for a report. */
export interface ReportDocument {
  id: number;
  name: string;
  checked: boolean;
  url: string;
  selected?: boolean;
}

interface DocumentFiles {
  data: { links: { uri_full: string } }[];
}

/** The templates and attachments that belong to a system set, with the addresses of their files. */
export interface SpecificationDocument {
  id: number;
  name: string;
  system_set_id: number;
  type_id: number;
  templates?: DocumentFiles;
  specificationAttachments?: DocumentFiles;
}

/** Forwarded whole; the app itself reads only these members. */
export interface ReportData {
  id?: number;
  uuid?: string;
  adviceNumber?: string;
  [member: string]: unknown;
}

export interface DocumentGenerationRequest {
  template: { source: 'url'; url: string };
  data: ReportData;
  document: { storage: 'crm'; title?: string; description: string; entity_uuid?: string };
  attachments: ReportDocument[];
  user: { authorization: string };
}

export interface DgsWarning {
  type: string;
  summary: string;
  description: string;
}

export interface GenerationAnswer {
  warnings?: DgsWarning[];
}

export interface ReportEmail {
  to: string;
  cc: string;
  bcc: string;
  subject: string;
  content: string;
  report_uuid: string;
}
