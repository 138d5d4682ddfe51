/*
 * Builds the routes of the main API over the shared back end. A hook resolves the user and viewer
 * before a handler runs, and handlers pass the viewer on wherever ownership matters. Named actions
 * and attachments have their own routes; other requests go to generic ones that look up a resource
 * by name and leave the work to `records` or `approvals`.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { actions } from './actions.ts';
import type { Approvals } from './approvals.ts';
import { Attachments } from './attachments.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { ListParams, Records } from './records.ts';
import { resources, type Resource, type Viewer } from './resources.ts';
import type { SignOn } from './sign-on.ts';
import type { Switches } from './switches.ts';

/**
 * The request hook fills these two. They stay unset on requests it skips, so handlers for
 * downloads must not read them.
 */
declare module 'fastify' {
  interface FastifyRequest {
    user: Row;
    viewer: Viewer;
  }
}

export interface BackEnd {
  records: Records;
  approvals: Approvals;
  signOn: SignOn;
  switches: Switches;
}

interface Params {
  name: string;
  uuid: string;
}

export function requireUser(app: FastifyInstance, signOn: SignOn): void {
  app.addHook('onRequest', async request => {
    // Browsers send preflight requests without credentials, and plain links to a file carry no
    // header. The query is cut off first, so a download address with parameters is skipped too.
    if (request.method === 'OPTIONS' || request.url.split('?')[0]!.endsWith('/download')) return;
    request.user = signOn.user(request.headers.authorization);
    request.viewer = signOn.viewer(request.user);
  });
}

/** List, read, create, change and delete for every resource that `find` knows, in one set of routes. */
export function resourceRoutes(
  app: FastifyInstance,
  { records, approvals, switches }: BackEnd,
  prefix: string,
  find: (name: string) => Resource | undefined,
): void {
  const params = (request: FastifyRequest) => request.params as Params;
  const query = (request: FastifyRequest) => request.query as ListParams;
  const resource = (request: FastifyRequest): Resource => {
    const found = find(params(request).name);
    if (!found) throw new Failure(404, `No resource "${params(request).name}"`);
    return found;
  };
  const save = (request: FastifyRequest) => {
    const { uuid } = params(request);
    const body = (request.body ?? {}) as Partial<Row>;
    const target = resource(request);
    const isStep = target.name === 'approvals';
    // Steps go through `approvals`, because deciding one also changes the record it belongs to.
    return {
      data: isStep ? approvals.saveStep(uuid, body, request.viewer) : records.save(target, uuid, body, request.viewer),
    };
  };

  app.get(`${prefix}/:name`, (request, reply) => {
    // Fastify labels a string as plain text unless told otherwise. The list is sent unwrapped, as
    // it brings its own `data` and `meta`.
    reply.type('application/json; charset=utf-8');
    return reply.send(records.list(resource(request), query(request), request.viewer));
  });
  app.get(`${prefix}/:name/deleted`, request => {
    const { since = '' } = request.query as { since?: string };
    // An unescaped plus arrives as a space, so it is put back before parsing.
    // "2016-01-01T00:00:00+02:00" becomes "2015-12-31 22:00:00", UTC in the form of the stored
    // stamps.
    const from = since && new Date(since.replaceAll(' ', '+'));
    return {
      data: records.deletedSince(resource(request).name, from ? from.toISOString().slice(0, 19).replace('T', ' ') : ''),
    };
  });
  app.get(`${prefix}/:name/:uuid`, request => {
    const { name } = resource(request);
    // `shape` works on lists, so the single record is wrapped and taken out again.
    return { data: records.shape(name, [records.find(name, params(request).uuid)], query(request))[0] };
  });
  app.post(`${prefix}/:name`, request => {
    const body = (request.body ?? {}) as Partial<Row>;
    return { data: records.create(resource(request), body, request.viewer, switches.keepsUuid) };
  });
  app.patch(`${prefix}/:name/:uuid`, save);
  app.put(`${prefix}/:name/:uuid`, save);
  app.delete(`${prefix}/:name/:uuid`, request => ({
    data: records.delete(resource(request).name, params(request).uuid),
  }));
}

export function mainApi(app: FastifyInstance, backEnd: BackEnd): void {
  requireUser(app, backEnd.signOn);
  app.get('/whoami', request => ({ data: request.user }));
  app.get('/standard-list-options', () => ({ data: backEnd.records.store.setting('stdLists') }));
  new Attachments(backEnd.records).routes(app);
  // A key holds the method, a space and the path. Fastify prefers fixed segments to parameters, so
  // these win over "/:name" whatever the order of registration.
  for (const [route, action] of Object.entries(actions)) {
    const [method = 'GET', url = ''] = route.split(' ');
    app.route({ method, url, handler: async request => ({ data: await action(request, backEnd) }) });
  }
  resourceRoutes(app, backEnd, '', name => resources[name]);
  // The same route set with another lookup: "/mobile-app/my-accounts" finds the resource
  // "mobile-app/my-accounts".
  resourceRoutes(app, backEnd, '/mobile-app', name => resources[`mobile-app/${name}`]);
}
