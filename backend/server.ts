import cors from '@fastify/cors';
import multipart from '@fastify/multipart';
import fastify, { type FastifyError, type FastifyInstance } from 'fastify';
import { setTimeout as wait } from 'node:timers/promises';
import { Approvals } from './approvals.ts';
import { Clock } from './clock.ts';
import type { DemoData, DemoUser } from './demo/types.ts';
import { Failure } from './failure.ts';
import { mainApi, type BackEnd } from './main-api.ts';
import { documentApi, documentViewer } from './documents.ts';
import { caseApi, catalogApi, standardListApi } from './other-back-ends.ts';
import { Records } from './records.ts';
import { seedStore, signInUsers } from './seed.ts';
import { type BuiltApp, serveApp } from './serve-app.ts';
import { SignOn } from './sign-on.ts';
import { Store } from './store.ts';
import { remoteSwitches, Switches, type Fault, type ReceivedRequest } from './switches.ts';

declare module 'fastify' {
  interface FastifyRequest {
    noted?: ReceivedRequest;
    faults?: Fault[];
  }
}

export interface BackendOptions {
  /** 0, the default, takes a free one. */
  port?: number;
  data: DemoData;
  /** Keeps the records; one that already holds some is used as it is. */
  file?: string;
  /** Version that the app distribution offers. */
  latestVersion?: string;
  /** The built app, served on the same address. */
  app?: BuiltApp;
}

export interface RunningBackend {
  url: string;
  users: DemoUser[];
  store: Store;
  switches: Switches;
  close(): Promise<void>;
}

const BACK_ENDS = ['api', 'auth', 'catalog', 'cm', 'sls', 'dgs', 'apploggw', 'deco', 'op'];
const BODY_LIMIT = 100 * 1024 * 1024;

export async function startBackend({
  port = 0,
  data,
  file,
  latestVersion,
  app: builtApp,
}: BackendOptions): Promise<RunningBackend> {
  const store = new Store(file);
  const clock = new Clock();
  const seed = () => {
    store.clear();
    seedStore(store, data, clock.now());
  };
  if (signInUsers(store).length === 0) seed();
  const switches = new Switches(store, clock, seed);
  const records = new Records(store, clock);
  const approvals = new Approvals(records, switches);
  const backEnd: BackEnd = { records, switches, approvals, signOn: new SignOn(store) };

  const app = fastify({ bodyLimit: BODY_LIMIT, forceCloseConnections: true });
  acceptBodies(app);
  applySwitches(app, switches, clock);
  await app.register(cors, { origin: true, methods: ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'], maxAge: 86400 });
  await app.register(multipart, { limits: { fileSize: BODY_LIMIT } });
  app.setErrorHandler<FastifyError>((error, _request, reply) => {
    const status = error.statusCode ?? 500;
    if (status === 500 && !(error instanceof Failure)) console.error(error);
    return reply.status(status).send({ message: error.message, status_code: status });
  });

  await app.register(async scope => backEnd.signOn.routes(scope), { prefix: '/auth/auth' });
  await app.register(async scope => mainApi(scope, backEnd), { prefix: '/api' });
  await app.register(async scope => caseApi(scope, backEnd), { prefix: '/cm/cmapi' });
  await app.register(async scope => standardListApi(scope, backEnd), { prefix: '/sls/api/v1' });
  await app.register(async scope => catalogApi(scope, backEnd), { prefix: '/catalog' });
  await app.register(async scope => documentApi(scope, backEnd), { prefix: '/dgs/api/v1' });
  await app.register(async scope => documentViewer(scope), { prefix: '/op' });
  app.post('/apploggw/log', request => {
    switches.logs.push(request.body);
    return {};
  });
  app.get('/deco/apps/*', (request, reply) =>
    request.url.endsWith('/latest-version.json') ? { version: latestVersion ?? '1.0.0' } : reply.callNotFound(),
  );

  if (builtApp) await serveApp(app, builtApp);

  const url = await app.listen({ port, host: '127.0.0.1' });
  store.address = url;
  const close = async () => {
    await app.close();
    approvals.close();
    store.close();
  };
  return { url, users: signInUsers(store), store, switches, close };
}

/** Clients name JSON as content type also where they send nothing. */
function acceptBodies(app: FastifyInstance): void {
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (_request, body, done) => {
    try {
      done(null, body ? JSON.parse(body as string) : undefined);
    } catch (error) {
      done(Object.assign(error as Error, { statusCode: 400 }));
    }
  });
}

function applySwitches(app: FastifyInstance, switches: Switches, clock: Clock): void {
  const isTest = (url: string) => url.startsWith('/__test/');
  // The app's own files are installed on a device: it opens without a network.
  const isBackEnd = (path: string) => BACK_ENDS.includes(path.split('/')[1]!);

  app.addHook('onRequest', async (request, reply) => {
    if (isTest(request.url)) return;
    const path = request.url.split('?')[0]!;
    if (switches.isOffline && isBackEnd(path)) {
      reply.hijack();
      request.raw.socket.destroy();
    } else if (request.method !== 'OPTIONS') {
      const { method, query } = request;
      request.noted = switches.note({ method, path, query: query as Record<string, string> });
      request.faults = switches.take(method, path);
    }
  });
  app.addHook('preHandler', async (request, reply) => {
    if (request.noted) Object.assign(request.noted, { body: request.body, user: request.user?.['username'] });
    for (const { delay, status, body } of request.faults ?? []) {
      if (delay) await wait(delay);
      if (status) return reply.status(status).send(body ?? { message: 'Failed on request', status_code: status });
    }
  });
  app.addHook('onSend', async (request, reply, payload) => {
    reply.header('date', clock.date().toUTCString());
    if (request.faults?.some(fault => fault.loseAnswer)) request.raw.socket.destroy();
    return payload;
  });
  app.addHook('onResponse', async (request, reply) => {
    if (request.noted) request.noted.status = reply.statusCode;
  });

  for (const name of remoteSwitches) {
    app.post(`/__test/${name}`, (request, reply) => {
      const result = (switches[name] as (argument?: unknown) => unknown)(request.body);
      return reply.send({ data: result ?? null });
    });
  }
}
