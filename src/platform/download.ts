import type { TransferProgress } from './sqlite/sql-store';

/** Reads a whole file; a broken transfer rejects and leaves nothing behind. */
export async function downloadBytes(url: string, onProgress: TransferProgress): Promise<Uint8Array> {
  const response = await fetch(url);
  if (!response.ok || !response.body) throw new Error(`Download failed with status ${response.status}`);
  const total = Number(response.headers.get('content-length')) || null;
  const chunks: Uint8Array[] = [];
  let received = 0;
  for (const reader = response.body.getReader(); ; ) {
    const { done, value } = await reader.read();
    if (done) break;
    chunks.push(value);
    received += value.length;
    onProgress(received, total);
  }
  if (total && received < total && !response.headers.get('content-encoding')) throw new Error('Download ended early');
  const bytes = new Uint8Array(received);
  let offset = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, offset);
    offset += chunk.length;
  }
  return bytes;
}
