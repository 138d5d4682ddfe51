/*
 * Turns posted report data into a PDF kept as an attachment of a specification, and sends a
 * viewer's address on to the download it names. The specification is looked up first, because the
 * version number, the entity link and the owner of the new record come from it. The record is
 * created before its file, since the file is stored under the uuid that creation returns. Both
 * routes share one pattern for download paths.
 */
import type { FastifyInstance, FastifyReply } from 'fastify';
import { pdf } from './demo/pdf.ts';
import { type ReportData, reportLines } from './demo/report-text.ts';
import { REPORT } from './demo/reports.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { BackEnd } from './main-api.ts';
import { resources } from './resources.ts';
import type { Store } from './store.ts';

interface GenerateRequest {
  template?: { url?: string };
  data?: ReportData;
  document?: { title?: string; description?: string; entity_uuid?: string };
  attachments?: { name: string }[];
}

/**
 * Captures the segment before "/download" and skips an optional "rackspace/":
 * "/api/attachments/abc/download" gives "abc".
 */
const FILE = /\/attachments\/(?:rackspace\/)?([^/]+)\/download$/;

/** Refusals are bare text, which the app takes apart. */
function refuse(reply: FastifyReply, message: string, explanation: string): FastifyReply {
  const problem = JSON.stringify({ message, properties: { explanation } });
  return reply.status(400).type('text/plain').send(`ERROR: ${problem}`);
}

function earlierVersions(store: Store, specification: Row): number {
  const ofSpecification = `${store.column('attachments', 'entity_uuid', true)} = ?`;
  // The query narrows by specification; the type is compared afterwards on the rows, so other
  // attachments do not raise the version.
  return store.rows('attachments', ofSpecification, specification.uuid).filter(row => row['type_id'] === REPORT).length;
}

/** Makes a document of the texts it gets and leaves it with the specification. */
export function documentApi(app: FastifyInstance, { records }: BackEnd): void {
  const { store } = records;
  app.post('/document/generate', (request, reply) => {
    if (!request.headers.authorization) throw new Failure(401, 'Unauthenticated');
    const { template, data = {}, document, attachments = [] } = (request.body ?? {}) as GenerateRequest;
    // A missing document, a missing uuid and an unknown uuid end in the same refusal.
    const specification = document?.entity_uuid && store.get('specifications', document.entity_uuid);
    if (!specification) return refuse(reply, 'Unknown entity', 'The specification of the document does not exist.');
    const file = FILE.exec(template?.url ?? '')?.[1];
    // Counted before the new record exists, or it would count itself: one earlier report gives
    // version 2.
    const version = earlierVersions(store, specification) + 1;
    const lines = reportLines(data, {
      template: String((file && store.get('attachments', file)?.['title']) || template?.url || ''),
      attachments: attachments.map(({ name }) => name),
      version,
    });
    const values: Partial<Row> = {
      entity: 'specifications',
      entity_uuid: specification.uuid,
      title: document.title,
      description: document.description,
      path: `${document.title}-${version}.pdf`,
      type_id: REPORT,
      meta: [{ format: 'pdf' }, { version }],
    };
    // No user is resolved on this route, so the specification's owner takes the place of the
    // viewer, with id 0 if there is none.
    const viewer = { id: specification.owner_id ?? 0, team: [], country: null };
    const report = records.create(resources['attachments']!, values, viewer, false);
    store.setFile(report.uuid, { mime: 'application/pdf', content: pdf(lines) });
    return { data: { warnings: [] } };
  });
}

/** Stands in for the outside viewer, which cannot reach a back end on this machine. It opens files of this one only. */
export function documentViewer(app: FastifyInstance): void {
  app.get('/view.aspx', (request, reply) => {
    const { src = '' } = request.query as { src?: string };
    // `URL.parse` gives null for text that is no address, which then fails the host comparison.
    // Only the path is used for the redirect, so the browser stays on this host.
    const address = URL.parse(src);
    if (address?.host !== request.host || !FILE.test(address.pathname)) throw new Failure(400, 'Not a file of ours');
    return reply.redirect(address.pathname);
  });
}
