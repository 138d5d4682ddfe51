import { Injectable, inject } from '@angular/core';
import { SyncService } from '../background/sync.service';
import { isStorageFull } from '../core/failure';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { DatabaseService } from '../data/database.service';
import type { User } from '../data/entities/accounts';
import { isDamage } from '../data/write-lock';
import { isCodeMissing } from '../platform/missing-code';
import { SqlStore } from '../platform/sqlite/sql-store';
import { UtilityService } from '../ui/feedback/utility.service';

const SECTION = 'open-database';

/** The way on for a user whose database can't be opened, or can't be read any further. */
@Injectable({ providedIn: 'root' })
export class DatabaseRecovery {
  private readonly databaseService = inject(DatabaseService);
  private readonly store = inject(SqlStore);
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
    if (await this.utility.confirm('message.dialog.beginAnew', null, true)) await this.beginAnew(user, error);
  }

  /** The user stays signed in, and the next start loads his data as for the first time. */
  private async beginAnew(user: User, error: unknown): Promise<void> {
    try {
      if (await this.isDamaged(user, error)) {
        await this.databaseService.setAside(user.username);
        await this.syncService.forgetSyncs(user);
      }
      location.reload();
    } catch (error) {
      await this.utility.handleError(error, SECTION);
    }
  }

  /** What kept a sound file from opening, such as another window that held it, may have passed, or still last. */
  private async isDamaged({ username }: User, error: unknown): Promise<boolean> {
    if (this.databaseService.isConnected()) return isDamage(error);
    await this.store.takeOver();
    return this.databaseService.openDatabase(username).then(
      () => false,
      () => true,
    );
  }
}
