import { Injectable, inject } from '@angular/core';
import { type Account, OcfAccountType3 } from '../../data/entities/accounts';
import type { Survey } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { StoreSurveyService } from '../surveys/store-survey.service';
import { AccountService } from './account.service';

/** The shops that store visits go to, whoever owns them. */
@Injectable({ providedIn: 'root' })
export class AccountStoreService extends AccountService {
  override readonly modelStorageKey = 'account-stores';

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

  /** The survey to take in a store of this kind. */
  getSurveyByAccount(account: Account): Promise<Survey | null | undefined> {
    return this.storeSurveyService.findOneByAccount(account);
  }
}
