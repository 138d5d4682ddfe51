import { Injector } from '@angular/core';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { DeviceFiles } from './device-files';
import { FileTransfer } from './file-transfer';
import { HttpFailure, TIMED_OUT } from './http-client';
import { provideTestPlatform } from './testing';

let server: Server | undefined;

async function serve(listener: RequestListener): Promise<string> {
  server = createServer(listener);
  await new Promise<void>(resolve => server!.listen(0, '127.0.0.1', resolve));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`;
}

function setUp() {
  const injector = Injector.create({ providers: provideTestPlatform() as [] });
  return { files: injector.get(DeviceFiles), transfer: injector.get(FileTransfer) };
}

afterEach(() => {
  server?.closeAllConnections();
  server?.close();
});

it('sends a file with its form fields', async () => {
  const { files, transfer } = setUp();
  const url = await serve(async (request, response) => {
    const headers = { 'content-type': request.headers['content-type']! };
    const body = Buffer.concat(await request.toArray());
    const form = await new Response(body, { headers }).formData();
    const file = form.get('file') as File;
    const { authorization } = request.headers;
    response.end(JSON.stringify([authorization, form.get('entity'), file.name, file.type, await file.text()]));
  });
  await files.write('file:///data/a.png', new Blob(['picture']));

  const answer = await transfer.upload({
    filePath: 'file:///data/a.png',
    url,
    fileName: 'a.png',
    mimeType: 'image/png',
    params: { entity: 'visit' },
    headers: { Authorization: 'Bearer x' },
  });

  expect(JSON.parse(answer)).toEqual(['Bearer x', 'visit', 'a.png', 'image/png', 'picture']);
});

it('stores a download only when it is complete', async () => {
  const { files, transfer } = setUp();
  const answers: RequestListener[] = [
    (_, response) => response.writeHead(404).end('gone'),
    (_, response) => {
      response.writeHead(200, { 'content-length': 10 }).write('half');
      setTimeout(() => response.destroy(), 50);
    },
    (_, response) => response.writeHead(200, { 'content-length': 5 }).end('whole'),
  ];
  const url = await serve((request, response) => answers.shift()!(request, response));
  const filePath = 'file:///data/b';
  const progress: unknown[] = [];
  const download = () => transfer.download({ url, filePath, onProgress: (...figures) => progress.push(figures) });

  await expect(download()).rejects.toMatchObject({ status: 404, error: 'gone' });
  await expect(download()).rejects.toBeInstanceOf(HttpFailure);
  expect(await files.exists(filePath)).toBe(false);

  await download();
  expect(await (await files.read(filePath)).text()).toBe('whole');
  expect(progress.at(-1)).toEqual([5, 5]);
});

it('gives up on a server that has gone silent', async () => {
  const { files, transfer } = setUp();
  const { timeout } = AbortSignal;
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(milliseconds =>
    timeout.call(AbortSignal, Math.ceil(milliseconds / 2000)),
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const filePath = 'file:///data/c.png';
  await files.write(filePath, new Blob(['picture']));
  const silent = { status: TIMED_OUT };

  const url = await serve((request, response) => {
    if (request.method === 'POST') return;
    response.writeHead(200, { 'content-length': 10 }).write('half');
    setImmediate(() => vi.advanceTimersByTimeAsync(130_000));
  });
  await expect(transfer.upload({ filePath, url, fileName: 'c.png', mimeType: 'image/png' })).rejects.toMatchObject(
    silent,
  );
  await expect(transfer.download({ url, filePath: 'file:///data/d' })).rejects.toMatchObject(silent);
  expect(await files.exists('file:///data/d')).toBe(false);
});
