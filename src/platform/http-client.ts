import { Injectable } from '@angular/core';

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
export type HttpHeaders = Record<string, string>;

export interface HttpRequest {
  method: HttpMethod;
  url: string;
  params?: Record<string, string>;
  body?: unknown;
  headers?: HttpHeaders;
  /** Seconds. */
  timeout: number;
}

export interface HttpResponse {
  status: number;
  /** The body as text. */
  data: string;
  headers: HttpHeaders;
  url: string;
}

/** A negative status means that no answer came. */
export class HttpFailure extends Error {
  constructor(
    readonly status: number,
    readonly error: string,
    readonly url: string,
    readonly headers: HttpHeaders = {},
    readonly statusText = '',
  ) {
    super(`Request failed with status ${status}`);
    this.name = 'HttpFailure';
  }
}

export const NO_ANSWER = -1;
export const TIMED_OUT = -4;

export abstract class NativeHttpClient {
  abstract send(request: HttpRequest): Promise<HttpResponse>;
}

export function withParams(url: string, params: Record<string, string> = {}): string {
  const query = new URLSearchParams(params).toString();
  return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url;
}

/** A fetch whose every failure is an `HttpFailure`. */
export async function exchange<T>(
  url: string,
  init: RequestInit,
  read: (response: Response) => Promise<T>,
): Promise<T> {
  let response: Response;
  let refusal: string;
  try {
    response = await fetch(url, init);
    if (response.ok) return await read(response);
    refusal = await response.text();
  } catch (error) {
    const timedOut = error instanceof DOMException && error.name === 'TimeoutError';
    throw new HttpFailure(timedOut ? TIMED_OUT : NO_ANSWER, String(error), url);
  }
  throw new HttpFailure(response.status, refusal, url, Object.fromEntries(response.headers), response.statusText);
}

@Injectable()
export class FetchHttpClient extends NativeHttpClient {
  send({ method, url, params, body, headers, timeout }: HttpRequest): Promise<HttpResponse> {
    const address = withParams(url, params);
    const signal = AbortSignal.timeout(timeout * 1000);
    const init = { method, headers, signal, body: body === undefined ? null : JSON.stringify(body) };
    return exchange(address, init, async response => ({
      status: response.status,
      data: await response.text(),
      headers: Object.fromEntries(response.headers),
      url: address,
    }));
  }
}
