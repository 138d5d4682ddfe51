/*
 * Downloads the contacts of the accounts on the device, and lists and checks them locally. The
 * download is split by account id, so it depends on which accounts are stored when it starts.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { Account, Contact } from '../../data/entities/accounts';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among, live } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';
import { hasValues } from '../common/has-values';
import { contactJoins } from '../common/joins';

/** The people who work at an account. */
@Injectable({ providedIn: 'root' })
export class AccountContactService extends RemoteModelService<Contact> {
  readonly modelType = Contact;
  readonly tableAlias = 'contact';
  readonly modelApiPath = 'contacts';
  override readonly modelStorageKey = 'account-contacts';

  override readonly rowParams = { appends: ['full_name', 'address_type'] };

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    // Accounts have to be downloaded first: a contact whose account isn't stored yet isn't asked
    // for in this run.
    const ids = await liveValues(this.databaseService, Account, 'id');
    return this.paramsBelow('account_id', 'integer', ids, since, { limit: 100, ...this.rowParams });
  }

  findLocalAccountContacts(accountId: number | null): Observable<Contact[]> {
    const ofAccount = allOf(live(), among('account_id', [accountId]));
    // The query starts at the call, not when someone subscribes. Its promise settles once, so
    // later changes need a new call.
    return streamOf(this.findLocalWhereP({ ...ofAccount, orderBy: { sort: 'full_name', order: 'ASC' } }, contactJoins));
  }

  validate(contact: Partial<Contact>): boolean {
    // Names the four fields a contact needs. Any other field may be missing.
    return hasValues(contact, 'language_id', 'account_id', 'first_name', 'last_name');
  }
}
