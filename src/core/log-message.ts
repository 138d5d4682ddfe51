import dayjs from 'dayjs';

export enum LogLevel {
  ERROR,
  WARN,
  INFO,
  DEBUG,
  TRACE,
}

const LEVEL_NAMES = ['error', 'warn', 'info', 'debug', 'trace'];

export class LogMessage {
  readonly date = new Date();
  isCollapsed: boolean;

  constructor(
    readonly level: LogLevel,
    readonly message: string,
    readonly params: unknown = {},
  ) {
    this.isCollapsed = level !== LogLevel.ERROR;
  }

  get info(): string {
    return `${dayjs(this.date).format('h:mm:ss A')} - ${this.message}`;
  }

  get paramInfo(): unknown {
    return typeof this.params === 'object' ? JSON.stringify(this.params, null, 4) : this.params;
  }

  get levelName(): string {
    return LEVEL_NAMES[this.level];
  }
}

/** Callers pass the details and the message in either order, or only one of the two. */
export function readArguments(first: unknown, second: unknown): { message: string; params: unknown } {
  if (typeof second === 'string' && second) return { message: second, params: first };
  if (typeof second === 'object' && second) return { message: String(first), params: second };
  if (second) return { message: String(first), params: null };
  if (typeof first === 'string') return { message: first, params: null };
  if (typeof first === 'object') return { message: 'Object logged', params: first };
  return { message: 'Unknown thing logged', params: { thing: first } };
}
