import { CapacitorHttp, type HttpOptions } from '@capacitor/core';
import { HttpFailure, type HttpResponse, NO_ANSWER, TIMED_OUT } from '../http-client';

/** The device parses JSON unasked. */
const toText = (data: unknown) => (typeof data === 'string' ? data : data == null ? '' : JSON.stringify(data));

/** `timeout` in seconds. */
export async function requestNatively(options: HttpOptions, timeout: number): Promise<HttpResponse> {
  const milliseconds = timeout * 1000;
  const start = Date.now();
  const limits = { connectTimeout: milliseconds, readTimeout: milliseconds };
  const answer = await CapacitorHttp.request({ ...options, ...limits, responseType: 'text' }).catch(error => {
    // The devices name a time-out differently, and partly in the user's language.
    const timedOut = Date.now() - start >= milliseconds;
    throw new HttpFailure(timedOut ? TIMED_OUT : NO_ANSWER, String(error?.message ?? error), options.url);
  });
  const data = toText(answer.data);
  const headers = Object.fromEntries(
    Object.entries(answer.headers).map(([name, value]) => [name.toLowerCase(), value]),
  );
  if (answer.status < 200 || answer.status > 299) throw new HttpFailure(answer.status, data, options.url, headers);
  return { status: answer.status, data, headers, url: options.url };
}
