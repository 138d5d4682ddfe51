/*
 * Sorts uncaught errors into three routes, tried in order: missing code goes to Feedback, while
 * HTTP failures and the rest go to the logger as details with a fixed message. Both services are
 * fetched from the injector when an error arrives, and their calls are not awaited because the
 * handler returns nothing.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { type ErrorHandler, Injectable, Injector, inject } from '@angular/core';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { isCodeMissing } from '../platform/missing-code';

const NO_DATABASE = 'ConnectionNotFoundError: Connection "default" was not found';

/** Errors that nobody caught: they are logged, and the app goes on. */
@Injectable()
export class GlobalErrorHandler implements ErrorHandler {
  private readonly injector = inject(Injector);

  handleError(error: unknown): void {
    if (isCodeMissing(error)) {
      void this.injector.get(Feedback).handleError(error);
      return;
    }
    // Looked up late: the logger may be what failed.
    const logger = this.injector.get(LoggerService);
    if (error instanceof HttpErrorResponse) {
      const { url, status } = error;
      const details = { section: 'server-error', url, error_status: status, error };
      void logger.error({ ...details, error_object_stringified: JSON.stringify(error) }, 'HTTP error intercepted.');
      return;
    }
    // Anything can be thrown: null becomes an empty object, since destructuring it would throw
    // here, and a thrown string leaves all three fields undefined.
    const { name, message, stack } = (error ?? {}) as Partial<Error>;
    const details = {
      section: 'app-error',
      error_name: name,
      error_message: message,
      error_stack: stack,
      error_object_stringified: JSON.stringify(serializeError(error)),
    };
    // The type is checked first because a thrown object may carry a message that is no string.
    if (typeof message === 'string' && message.includes(NO_DATABASE)) {
      void logger.warn(details, 'Connection "default" was not found');
    } else {
      void logger.error(details, 'App error intercepted.');
    }
  }
}
