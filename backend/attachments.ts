/*
 * Lists, takes in and hands out the files that belong to records. An upload is read into memory,
 * then a row is created and the bytes are stored under the uuid of that row, where the download
 * looks for them. The routes use request.parts, so the app needs Fastify's multipart plugin.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { DemoFile, Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { Records } from './records.ts';
import { resources } from './resources.ts';

/** One grey dot, for attachments of the demo data that have no file of their own. */
const PICTURE: DemoFile = {
  mime: 'image/png',
  content: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNoAAAAggCBd81ytgAAAABJRU5ErkJggg==',
    'base64',
  ),
};

interface Upload extends DemoFile {
  name: string;
  fields: Record<string, string>;
}

/**
 * Each file is read to its end inside the loop, since the next part can't arrive before that.
 * Fields may come before or after the file, and of several files the last one counts.
 */
async function readUpload(request: FastifyRequest): Promise<Upload> {
  const fields: Record<string, string> = {};
  let file: Pick<Upload, 'name' | 'mime' | 'content'> | undefined;
  for await (const part of request.parts()) {
    if (part.type === 'file') file = { name: part.filename, mime: part.mimetype, content: await part.toBuffer() };
    else fields[part.fieldname] = String(part.value);
  }
  if (!file) throw new Failure(422, 'The file is missing');
  return { ...file, fields };
}

export class Attachments {
  private readonly records: Records;

  constructor(records: Records) {
    this.records = records;
  }

  routes(app: FastifyInstance): void {
    const download = (resource: string) => (request: FastifyRequest, reply: FastifyReply) => {
      const { uuid } = request.params as { uuid: string };
      this.records.find(resource, uuid);
      // A record without stored content is answered with the grey dot instead of an error.
      const { mime, content } = this.records.store.file(uuid) ?? PICTURE;
      return reply.type(mime).send(typeof content === 'string' ? content : Buffer.from(content));
    };
    app.get('/attachments/:uuid/download', download('attachments'));
    app.get('/attachments/rackspace/:uuid/download', download('attachments'));
    app.get('/documents/:uuid/download', download('documents'));
    // The uuid alone selects the attachments; the name in the path plays no part here, unlike in
    // the upload below.
    app.get('/:name/:uuid/attachments', request => {
      const { uuid } = request.params as { uuid: string };
      return { data: this.of(uuid) };
    });
    app.post('/:name/:uuid/attachments', async request => {
      const { name, uuid } = request.params as { name: string; uuid: string };
      return { data: this.add(request, name, uuid, await readUpload(request)) };
    });
  }

  private of(uuid: string): Row[] {
    const { store } = this.records;
    const column = store.column('attachments', 'entity_uuid', true);
    return store.rows('attachments', `deleted_at IS NULL AND ${column} = ?`, uuid);
  }

  private add(request: FastifyRequest, entity: string, uuid: string, { fields, name, ...file }: Upload): Row {
    // The name comes from the path, so it is checked before anything is looked up or stored.
    if (!resources[entity]) throw new Failure(404, `No resource "${entity}"`);
    this.records.find(entity, uuid);
    // An upload without created_at adds no such key, which leaves the creation time to the
    // records.
    const values = {
      entity,
      entity_uuid: uuid,
      path: name,
      type_id: Number(fields['attachment_type_id']),
      meta: fields['attachment_meta'],
      ...(fields['created_at'] && { created_at: fields['created_at'] }),
    };
    const row = this.records.create(resources['attachments']!, values, request.viewer, false);
    // The row must exist first, because its uuid is the key of the file. What is left in file is
    // the type and the content.
    this.records.store.setFile(row.uuid, file);
    return row;
  }
}
