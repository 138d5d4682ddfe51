import { Injectable, inject } from '@angular/core';
import {
  type HttpHeaders,
  type HttpMethod,
  HttpFailure,
  type HttpRequest,
  type HttpResponse,
  NativeHttpClient,
  NO_ANSWER,
} from '../platform/http-client';
import { environment } from './environment';
import { Events } from './events';
import { isSignedOut } from './failure';
import { LoggerService } from './logger.service';
import { maskSecrets } from './mask';

const DEFAULT_TIMEOUT = 120;
const WEB_PAGE = /^\s*</;
/** A gateway without a back end behind it says so to every request. */
const OF_ANYBODY = [403, 404];
const EMPTY_ANSWER = 'There was an error with the request: null';

/** The one door to the back ends: a shared time-out, and every request in the log before it is sent. */
@Injectable({ providedIn: 'root' })
export class HttpNativeService {
  private readonly client = inject(NativeHttpClient);
  private readonly logger = inject(LoggerService);
  private readonly events = inject(Events);
  private timeout = DEFAULT_TIMEOUT;

  /** Seconds by which the clock of the server that answered last may be behind the device's. */
  serverDelay = 0;

  /** `timeout` in seconds is for work with a limit of its own, whatever others have set meanwhile. */
  get = (
    url: string,
    params: Record<string, string> = {},
    headers: HttpHeaders = {},
    timeout?: number,
  ): Promise<HttpResponse> => this.send('GET', url, headers, { params }, timeout);

  post = (url: string, body: unknown, headers: HttpHeaders = {}, timeout?: number): Promise<HttpResponse> =>
    this.send('POST', url, headers, { body }, timeout);

  put = (url: string, body: unknown, headers: HttpHeaders = {}): Promise<HttpResponse> =>
    this.send('PUT', url, headers, { body });

  patch = (url: string, body: unknown, headers: HttpHeaders = {}): Promise<HttpResponse> =>
    this.send('PATCH', url, headers, { body });

  async delete(
    url: string,
    params: Record<string, string> = {},
    headers: HttpHeaders = {},
  ): Promise<HttpResponse | void> {
    try {
      return await this.send('DELETE', url, headers, { params });
    } catch (error) {
      if (error instanceof HttpFailure && error.error === EMPTY_ANSWER) return;
      throw error;
    }
  }

  setRequestTimeout(seconds = DEFAULT_TIMEOUT): void {
    this.timeout = seconds;
  }

  /** That a record is gone or forbidden holds only if the back end itself says so: it knows its user then. */
  async confirm(error: unknown, headers: HttpHeaders = {}): Promise<unknown> {
    const base = `${environment.api.baseUrl}/${environment.api.prefix}/`;
    const url = `${base}whoami`;
    const isDoubtful = error instanceof HttpFailure && OF_ANYBODY.includes(error.status) && error.url.startsWith(base);
    if (!isDoubtful || error.url === url) return error;
    const isThere = await this.client.send({ method: 'GET', url, headers, timeout: DEFAULT_TIMEOUT }).then(
      ({ data }) => !WEB_PAGE.test(data),
      () => false,
    );
    return isThere ? error : new HttpFailure(NO_ANSWER, error.error, error.url);
  }

  /** A refused token concerns more than the one who asked. */
  private async exchange(request: HttpRequest): Promise<HttpResponse> {
    try {
      const response = await this.client.send(request);
      // Back ends send none: it comes from the network on the way, which wants the user to sign in first.
      if (WEB_PAGE.test(response.data)) throw new HttpFailure(NO_ANSWER, 'Answered by a web page', request.url);
      return response;
    } catch (error) {
      if (isSignedOut(error)) this.events.publish('request:unauthorized');
      throw await this.confirm(error, request.headers);
    }
  }

  private async send(
    method: HttpMethod,
    url: string,
    headers: HttpHeaders,
    data: { params?: Record<string, string>; body?: unknown },
    timeout = this.timeout,
  ): Promise<HttpResponse> {
    const details = JSON.stringify(maskSecrets(data.params ?? data.body));
    void this.logger.info(
      {
        section: 'Http-Native',
        url,
        method,
        headers: JSON.stringify(maskSecrets(headers)),
        [method === 'GET' || method === 'POST' ? 'parameters' : 'body']: details,
      },
      'HTTP Native request.',
    );
    const response = await this.exchange({ method, url, headers, timeout, ...data });
    const answeredAt = Date.parse(response.headers['date'] ?? '');
    if (answeredAt) this.serverDelay = Math.max(0, Math.ceil((Date.now() - answeredAt) / 1000));
    return response;
  }
}
