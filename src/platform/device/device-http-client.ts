import { Injectable } from '@angular/core';
import { type HttpRequest, type HttpResponse, NativeHttpClient, withParams } from '../http-client';
import { requestNatively } from './native-request';

@Injectable()
export class DeviceHttpClient extends NativeHttpClient {
  send({ method, url, params, body, headers, timeout }: HttpRequest): Promise<HttpResponse> {
    const data = body === undefined ? undefined : JSON.stringify(body);
    return requestNatively({ method, url: withParams(url, params), headers, data }, timeout);
  }
}
