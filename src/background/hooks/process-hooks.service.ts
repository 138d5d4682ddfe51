import { Injectable, Injector, inject, type ProviderToken } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import { AddNewFieldToProductsTableHookService } from './add-new-field-to-products-table-hook.service';
import type { AppHook } from './app-hook';

@Injectable({ providedIn: 'root' })
export class ProcessHooksService {
  readonly hookRegister: ProviderToken<AppHook>[] = [AddNewFieldToProductsTableHookService];
  private readonly logger = inject(LoggerService);
  private readonly injector = inject(Injector);

  async process(): Promise<void> {
    try {
      for (const hook of this.hookRegister) await this.injector.get(hook).boot();
    } catch (error) {
      const details = { section: 'hook-processing', error: JSON.stringify(serializeError(error)) };
      void this.logger.error(details, 'Error at processing hooks');
    }
  }
}
