import { Injectable, inject } from '@angular/core';
import { type Account, type Address, OcfAccountType3 } from '../../data/entities/accounts';
import type { Survey } from '../../data/entities/surveys';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { StoreSurveyService } from '../surveys/store-survey.service';
import { included } from '../common/included';
import { AccountService } from './account.service';
import { AddressService } from './address.service';

/** The shops that store visits go to, whoever owns them. */
@Injectable({ providedIn: 'root' })
export class AccountStoreService extends AccountService {
  override readonly modelStorageKey = 'account-stores';

  private readonly addressService = inject(AddressService);
  private readonly storeSurveyService = inject(StoreSurveyService);

  override getMobileApiPath(): string {
    return 'mobile-app/account-stores';
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return {
      include: this.apiIncludes,
      appends: ['parent_name'],
      query: all(equal('ocf_account_type_3_id', 'integer', OcfAccountType3.SSO), changedSince(since)),
    };
  }

  /** Who visits stores downloads no other addresses. Some answers carry only the text and place of one. */
  override async syncIncludesP(data: OneOrMany<Writable<Account>>): Promise<OneOrMany<Account>> {
    const addresses = asList(data)
      .flatMap(store => included<Partial<Address>>(store, 'primaryAddress'))
      .filter(({ uuid, id }) => uuid && id);
    await this.addressService.storeFromServer(addresses);
    return data as OneOrMany<Account>;
  }

  /** The survey to take in a store of this kind. */
  getSurveyByAccount(account: Pick<Account, 'store_type_id'>): Promise<Survey | null | undefined> {
    return this.storeSurveyService.findOneByAccount(account);
  }
}
