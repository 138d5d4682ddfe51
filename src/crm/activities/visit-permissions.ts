/*
 * Asks whether the user's country is France and gives the answer as a stream; the visit steps use
 * it to leave out the position.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { PermissionCheckerBase } from '../../services/users/permission.service';

/** In France nobody's position is recorded. */
@Injectable({ providedIn: 'root' })
export class VisitPermissions extends PermissionCheckerBase {
  isUserFromFrance(): Observable<boolean> {
    return streamOf(this.isFromCountryP('France'));
  }

  hide(): Observable<boolean> {
    return this.isUserFromFrance();
  }
}
