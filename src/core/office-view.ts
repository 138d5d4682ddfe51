import { environment } from './environment';

/** Where a document of the back end is shown that browsers can't show themselves. */
export const officeViewOf = (documentUrl: string): string =>
  `${environment.officeViewer.baseUrl}/op/view.aspx?src=${encodeURIComponent(documentUrl)}`;
