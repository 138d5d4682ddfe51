import { HttpErrorResponse } from '@angular/common/http';
import { Injector } from '@angular/core';
import { LoggerService } from '../core/logger.service';
import { GlobalErrorHandler } from './global-error-handler';

const noDatabase = new Error('ConnectionNotFoundError: Connection "default" was not found');

test.each([
  [new HttpErrorResponse({ status: 404, url: '/assets/i18n/xx.json' }), 'error', 'server-error'],
  [noDatabase, 'warn', 'app-error'],
  [new TypeError('x is undefined'), 'error', 'app-error'],
  [undefined, 'error', 'app-error'],
])('%s is logged at level %s in section %s', (error, level, section) => {
  const logger = { error: vi.fn(), warn: vi.fn() };
  const injector = Injector.create({
    providers: [{ provide: GlobalErrorHandler }, { provide: LoggerService, useValue: logger }],
  });
  injector.get(GlobalErrorHandler).handleError(error);
  expect(logger[level as 'error' | 'warn']).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ section }),
    expect.any(String),
  );
  expect(logger.error.mock.calls.length + logger.warn.mock.calls.length).toBe(1);
});
