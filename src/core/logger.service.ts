import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DeviceInformation } from '../platform/device-information';
import { KeyValueStorage } from '../platform/key-value-storage';
import { localNow } from './dates';
import { environment } from './environment';
import { LogLevel, LogMessage, readArguments } from './log-message';
import { maskSecrets } from './mask';
import { type AuthToken, authorization, TOKEN_KEY, USER_KEY } from './signed-in-user';

const KEPT_MESSAGES = 200;
/** A gateway that does not answer must not hold the later entries back for ever. */
const PATIENCE_MS = 30_000;
const TAG_STYLES = [
  '#ffffff;background:#8b0000',
  '#ffffff;background:#ff8c00',
  '#000000;background:#03c03c',
  '#000000;background:#999999',
];
const TEXT_STYLE = 'color:#cccccc;background:#000000';

export const shortId = (): string => crypto.randomUUID().slice(0, 8);

@Injectable({ providedIn: 'root' })
export class LoggerService {
  private readonly storage = inject(KeyValueStorage);
  private readonly device = inject(DeviceInformation);
  readonly written = new Subject<LogMessage>();
  private readonly logMessages: LogMessage[] = [];
  /** One entry at a time: a busy log must not take the connections that a sync needs. */
  private sending = Promise.resolve();

  error = (first: unknown, second: unknown = null): Promise<string> => this.write(LogLevel.ERROR, first, second);
  warn = (first: unknown, second: unknown = null): Promise<string> => this.write(LogLevel.WARN, first, second);
  info = (first: unknown, second: unknown = null): Promise<string> => this.write(LogLevel.INFO, first, second);
  log = (first: unknown, second: unknown = null): Promise<string> => this.write(LogLevel.INFO, first, second);
  debug = (first: unknown, second: unknown = null): Promise<string> => this.write(LogLevel.DEBUG, first, second);

  getLogger(): LogMessage[] {
    return this.logMessages;
  }

  private async write(level: LogLevel, first: unknown, second: unknown): Promise<string> {
    const { message, params } = readArguments(first, second);
    const entry = new LogMessage(level, message, maskSecrets(params));
    const logId = shortId();
    this.logMessages.push(entry);
    if (this.logMessages.length > KEPT_MESSAGES) this.logMessages.shift();
    this.written.next(entry);
    this.print(entry);
    if (environment.apploggw.enabled) {
      this.sending = this.sending.then(() => this.sendRemote(entry, logId)).catch(error => console.error(error));
    }
    return logId;
  }

  private print({ level, levelName, message, params }: LogMessage): void {
    const line = `[${localNow()}] %c${levelName.toUpperCase()}%c ${message} `;
    const details = typeof params === 'object' && params ? [params] : [];
    console.log(line, `color:${TAG_STYLES[level]}`, TEXT_STYLE, ...details);
  }

  /** A failure is shown on the console only, else it would log itself for ever. */
  private async sendRemote(entry: LogMessage, logId: string): Promise<void> {
    const token = await this.storage.get<AuthToken>(TOKEN_KEY);
    if (!token) return console.warn('No token found, cannot remote log');
    const headers = { 'Content-Type': 'application/json', Authorization: authorization(token) };
    const body = JSON.stringify(await this.remoteEntry(entry, logId, headers));
    const url = `${environment.apploggw.baseUrl}/log`;
    await fetch(url, { method: 'POST', headers, body, signal: AbortSignal.timeout(PATIENCE_MS) });
  }

  private async remoteEntry({ levelName, message, params }: LogMessage, logId: string, headers: object) {
    const { platform, model, uuid, osVersion, isVirtual } = await this.device.details();
    const version = await this.device.appVersion().catch(() => '');
    if (!version) console.warn('No version found');
    const user = await this.storage.get<{ username: string }>(USER_KEY);
    const name = await this.device.appName();
    return {
      name,
      level: levelName,
      environment: isVirtual ? 'dev' : environment.environment,
      message,
      params: {
        ...(params as object),
        username: user?.username ?? 'UNKNOWN',
        app_version: version || 'UNKNOWN',
        app_name: name,
        device_platform: platform,
        device_model: model,
        device_uuid: uuid,
        device_version: osVersion,
        log_id: logId,
      },
      auth_token: (maskSecrets(headers) as Record<string, string>)['Authorization'],
    };
  }
}
