import { inject, Injectable } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import { ContactUsage } from '../../data/entities/accounts';
import type { DirectOrder } from '../../data/entities/orders';
import { Country } from '../../data/entities/system';
import { Network } from '../../platform/network';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { AuthService } from '../../services/users/auth.service';
import { all, equal } from '../../sync/remote-queries';

/** Order handling in Hungary writes to the wholesaler, which takes an address to write to. */
@Injectable({ providedIn: 'root' })
export class WholesalerContactService {
  private readonly auth = inject(AuthService);
  private readonly contacts = inject(AccountContactService);
  private readonly logger = inject(LoggerService);
  private readonly network = inject(Network);

  async validateWholesalerEmailContactUsageOrders(order: DirectOrder): Promise<boolean> {
    const { account_id, wholesaler_id, uuid } = order;
    const details = {
      section: 'direct-order',
      subsection: 'validateWholesalerEmailContactUsageOrders',
      account_id: account_id ?? 'null',
      selected_wholesaler_id: wholesaler_id,
      direct_order_uuid: uuid ?? 'null',
    };
    const user = await this.auth.getAuthenticatedUserP();
    if (user?.country_id !== Country.HUNGARY) {
      const message = 'User is not from Hungary, NOT applying wholesaler email contact validation';
      void this.logger.debug(details, message);
      return true;
    }
    const address = { account_id: wholesaler_id, type_id: ContactUsage.TYPE_EMAIL };
    if (wholesaler_id && ((await this.contacts.findOneLocalP(address)) || (await this.isKnownToServer(wholesaler_id))))
      return true;
    const message =
      'There is no e-mail address (E-mail Contact) for Orders existing for the selected Wholesaler account.';
    void this.logger.warn(details, message);
    return false;
  }

  /** Not every user has contacts on the device. */
  private async isKnownToServer(accountId: number): Promise<boolean> {
    if (!this.network.online) return false;
    const isAddress = equal('type_id', 'integer', ContactUsage.TYPE_EMAIL);
    const query = all(equal('account_id', 'integer', accountId), isAddress);
    const found = await this.contacts.findRemoteP({ query }).catch(() => []);
    return found.length > 0;
  }
}
