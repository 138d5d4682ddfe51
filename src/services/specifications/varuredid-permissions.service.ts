/*
 * Tells, as a stream, whether to hide parts of the specifications, judged by the user's country.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { PermissionCheckerBase } from '../users/permission.service';

/** Some countries work without parts of the specifications. */
@Injectable({ providedIn: 'root' })
export class VaruredidPermissionsService extends PermissionCheckerBase {
  /**
   * 'Demo' is asked for as well, so the name covers only one of the two.
   */
  isUserFromUK(): Observable<boolean> {
    return streamOf(this.isFromCountryP('United Kingdom', 'Demo'));
  }

  hide(): Observable<boolean> {
    return this.isUserFromUK();
  }
}
