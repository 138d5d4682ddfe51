import { Injectable, Injector, inject, type ProviderToken } from '@angular/core';
import { Events } from '../core/events';
import { Feedback } from '../core/feedback';
import { readUserName, userKey } from '../core/signed-in-user';
import type { User } from '../data/entities/accounts';
import type { RemoteRule, RemoteRuleQuery } from '../data/remote-params';
import type { RuleGroup } from '../data/sql/rule-query';
import { KeyValueStorage } from '../platform/key-value-storage';
import { AccountAccountGroupService } from '../services/accounts/account-account-group.service';
import { AccountGroupService } from '../services/accounts/account-group.service';
import { AccountService } from '../services/accounts/account.service';
import { MyAccountsService } from '../services/accounts/my-accounts.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { ProductColorService } from '../services/products/product-color.service';
import { ProductProductColorService } from '../services/products/product-product-color.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { AppName, AppStateService } from '../services/users/app-state.service';
import { AuthService } from '../services/users/auth.service';
import { VisitService } from '../services/visits/visit.service';
import { equal } from '../sync/remote-queries';

interface ChecksDeletions {
  removeRemoteDeletedLocalData(localQuery?: RuleGroup, remoteQuery?: RemoteRule | RemoteRuleQuery): Promise<void>;
}

interface DeletionStep {
  service(edition?: AppName): ProviderToken<ChecksDeletions>;
  /** Which of the server's rows count for this user. */
  remoteQuery?(user: User): RemoteRule | RemoteRuleQuery;
}

const checkOf = (service: ProviderToken<ChecksDeletions>): DeletionStep => ({ service: () => service });

const deletionSteps: DeletionStep[] = [
  // The CRM edition also keeps stores and accounts of others, which the list of the user's own does not name.
  { service: edition => (edition === AppName.BRC ? AccountService : MyAccountsService) },
  checkOf(VisitService),
  { ...checkOf(SpecificationService), remoteQuery: ({ id }) => equal('owner_id', 'integer', id) },
  checkOf(DirectOrderService),
  checkOf(DirectOrderProductService),
  checkOf(AccountGroupService),
  checkOf(AccountAccountGroupService),
  checkOf(ProductColorService),
  checkOf(ProductProductColorService),
];

/** Finds records that were deleted on the server, one model at a time; the next one's index outlives the app. */
@Injectable({ providedIn: 'root' })
export class DeleteObjectsService {
  private readonly events = inject(Events);
  private readonly storage = inject(KeyValueStorage);
  private readonly feedback = inject(Feedback);
  private readonly authService = inject(AuthService);
  private readonly appState = inject(AppStateService);
  private readonly injector = inject(Injector);

  toDeleteLength(): number {
    return deletionSteps.length;
  }

  async deleteLocalObjects(index: number): Promise<void> {
    const key = userKey(await readUserName(this.storage), 'todelete.tmp');
    const step = deletionSteps[index];
    if (step) await this.check(step);
    if (deletionSteps[index + 1]) {
      await this.storage.set(key, String(index + 1));
    } else {
      await this.storage.remove(key);
      this.feedback.presentI18nToast('deleteObjects.messages.finish', 'success');
      this.events.publish('delete-objects:finished');
    }
    this.events.publish('delete-objects:update');
  }

  private async check({ service, remoteQuery }: DeletionStep): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    const model = this.injector.get(service(this.appState.state.appInfo?.name));
    await model.removeRemoteDeletedLocalData(undefined, user ? remoteQuery?.(user) : undefined);
  }
}
