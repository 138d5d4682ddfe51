import { Injectable } from '@angular/core';
import type { RemoteFindParams } from '../../data/remote-params';
import { hideDeletedRows } from '../../sync/deletion-check';
import { AddressService } from './address.service';

/** The addresses of a sales-force user's accounts, as the server selects them. */
@Injectable({ providedIn: 'root' })
export class MyAddressesService extends AddressService {
  override readonly modelStorageKey = 'my-addresses';

  override getMobileApiPath(): string {
    return 'mobile-app/my-addresses';
  }

  override async getRemoteParams(): Promise<RemoteFindParams> {
    return { limit: 1000, appends: ['address'] };
  }

  /** Nothing can be delivered to one that the office has deleted. */
  override async synchroniseOneWayP(): Promise<void> {
    await super.synchroniseOneWayP();
    await hideDeletedRows(this);
  }
}
