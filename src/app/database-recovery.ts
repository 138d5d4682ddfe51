import { Injectable, inject } from '@angular/core';
import { SyncService } from '../background/sync.service';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { isStorageFull } from '../core/storage-full';
import { DatabaseService } from '../data/database.service';
import type { User } from '../data/entities/accounts';
import { isCodeMissing } from '../platform/missing-code';
import { UtilityService } from '../ui/feedback/utility.service';

const SECTION = 'open-database';

/** The way on for a user whose database can't be opened, or can't be read any further. */
@Injectable({ providedIn: 'root' })
export class DatabaseRecovery {
  private readonly databaseService = inject(DatabaseService);
  private readonly syncService = inject(SyncService);
  private readonly logger = inject(LoggerService);
  private readonly utility = inject(UtilityService);

  async offer(user: User, error: unknown): Promise<void> {
    this.databaseService.hasFailed.set(!this.databaseService.isConnected());
    // Nothing is wrong with the file itself.
    if (isStorageFull(error) || isCodeMissing(error)) {
      await this.utility.handleError(error, SECTION);
      return;
    }
    void this.logger.error({ section: SECTION, error: serializeError(error) }, 'The database cannot be read.');
    if (await this.utility.confirm('message.dialog.beginAnew', null, true)) await this.beginAnew(user);
  }

  /** The user stays signed in, and the next start loads his data as for the first time. */
  private async beginAnew(user: User): Promise<void> {
    try {
      if (await this.isDamaged(user)) {
        await this.databaseService.setAside(user.username);
        await this.syncService.forgetSyncs(user);
      }
      location.reload();
    } catch (error) {
      await this.utility.handleError(error, SECTION);
    }
  }

  /** What kept a sound file from opening, such as another window that held it, may have passed. */
  private async isDamaged({ username }: User): Promise<boolean> {
    if (this.databaseService.isConnected()) return true;
    return this.databaseService.openDatabase(username).then(
      () => false,
      () => true,
    );
  }
}
