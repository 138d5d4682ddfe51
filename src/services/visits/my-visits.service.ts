import { Injectable } from '@angular/core';
import { VisitService } from './visit.service';

/** The visits of a sales-force user who plans, but approves no plans. */
@Injectable({ providedIn: 'root' })
export class MyVisitsService extends VisitService {
  override readonly modelStorageKey = 'my-visits';

  override getMobileApiPath(): string {
    return 'mobile-app/my-visits';
  }
}
