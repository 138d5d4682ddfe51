import { inject } from '@angular/core';
import { localNow } from '../../core/dates';
import { LoggerService } from '../../core/logger.service';
import { readUserName } from '../../core/signed-in-user';
import { DeviceInformation } from '../../platform/device-information';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { UserService } from '../../services/users/user.service';

/** Maintenance that brings the data of an older version up to date. */
export abstract class AppHook {
  abstract readonly name: string;
  abstract readonly onceInALifetime: boolean;
  protected readonly logger = inject(LoggerService);
  protected readonly storage = inject(KeyValueStorage);
  private readonly device = inject(DeviceInformation);
  private readonly userService = inject(UserService);

  abstract run(): Promise<void>;

  /** A failed run leaves no mark, so the hook is tried again at the next start. */
  async boot(): Promise<void> {
    if (await this.allow()) {
      const details = { section: 'hook-processing', name: this.name };
      const start = Date.now();
      void this.logger.info(details, 'Running hook');
      await this.run();
      void this.logger.info({ ...details, time: `${Math.floor((Date.now() - start) / 1000)}s` }, 'Finished hook');
    }
    await this.storage.set(await this.key(), localNow());
  }

  async allow(): Promise<boolean> {
    await this.device.ready();
    if (this.onceInALifetime) return !(await this.storage.get(await this.key()));
    return !!(await readUserName(this.storage)) && this.userService.checkIsSyncedP();
  }

  private async key(): Promise<string> {
    return `${this.name}.${await readUserName(this.storage)}`;
  }
}
