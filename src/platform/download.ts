import { PATIENCE } from './file-transfer';
import { exchange, type HttpHeaders } from './http-client';
import type { TransferProgress } from './sqlite/sql-store';

/** Reads a whole file; a broken transfer rejects and leaves nothing behind. */
export async function downloadBytes(
  url: string,
  onProgress: TransferProgress = () => undefined,
  headers: HttpHeaders = {},
): Promise<Uint8Array<ArrayBuffer>> {
  const silence = new AbortController();
  const giveUp = () => silence.abort(new DOMException('The server has gone silent', 'TimeoutError'));
  let patience = setTimeout(giveUp, PATIENCE * 1000);
  const hear: TransferProgress = (...progress) => {
    clearTimeout(patience);
    patience = setTimeout(giveUp, PATIENCE * 1000);
    onProgress(...progress);
  };
  try {
    return await exchange(url, { headers, signal: silence.signal }, response => readBytes(response, hear));
  } finally {
    clearTimeout(patience);
  }
}

async function readBytes(response: Response, onProgress: TransferProgress): Promise<Uint8Array<ArrayBuffer>> {
  // The length counts the bytes as sent, which says nothing about a compressed file.
  const compressed = response.headers.has('content-encoding');
  const total = compressed ? null : Number(response.headers.get('content-length')) || null;
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let received = 0;
  for (const reader = response.body?.getReader(); reader;) {
    const { done, value } = await reader.read();
    if (done) break;
    chunks.push(value);
    received += value.length;
    onProgress(received, total);
  }
  if (total && received < total) throw new Error('Download ended early');
  return new Uint8Array(await new Blob(chunks).arrayBuffer());
}
