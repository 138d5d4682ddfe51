import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { constants, createBrotliCompress } from 'node:zlib';

export interface BuiltApp {
  /** Of `index.html` and what it loads. */
  folder: string;
  /** Begins with "sfa-" for the sales-force edition. */
  version: string;
}

const COMPRESSED = /javascript|css|json|svg|wasm/;
/** Files of a development build that keep their names when their content changes. */
const REBUILT = /\/([a-z]+\.(js|css)|[\w-]+\.json)$/;
const FAST = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };

/** The built app on the address of its back ends; the version that its page states chooses the edition. */
export async function serveApp(app: FastifyInstance, { folder, version }: BuiltApp): Promise<void> {
  const page = (file = 'index.html') =>
    readFileSync(join(folder, file), 'utf8').replace(/(name="app-version" content=")[^"]*/, `$1${version}`);

  await app.register(async scope => {
    scope.addHook('onSend', async (request, reply, payload) => {
      const type = String(reply.getHeader('content-type'));
      const takesBrotli = /\bbr\b/.test(String(request.headers['accept-encoding']));
      if (!takesBrotli || !COMPRESSED.test(type) || typeof (payload as Readable)?.pipe !== 'function') return payload;
      reply.header('content-encoding', 'br').removeHeader('content-length');
      return (payload as Readable).pipe(createBrotliCompress(FAST));
    });
    await scope.register(fastifyStatic, {
      ...{ root: folder, serve: false, maxAge: '1h' },
      setHeaders: (reply, path) => {
        if (REBUILT.test(path)) reply.header('cache-control', 'no-cache');
      },
    });
    scope.get<{ Params: { '*': string } }>('/*', (request, reply) => {
      const file = request.params['*'];
      if (file === 'bench/index.html') return reply.type('text/html').send(page(file));
      if (file.includes('.') && existsSync(join(folder, file))) return reply.sendFile(file);
      // Every address of a screen is the one page. Some have a point in them too.
      const isScreen = request.headers.accept?.includes('text/html');
      return isScreen ? reply.type('text/html').send(page()) : reply.callNotFound();
    });
  });
}
