import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { PermissionCheckerBase } from '../../services/users/permission.service';

/** In France nobody's position is recorded. */
@Injectable({ providedIn: 'root' })
export class VisitPermissions extends PermissionCheckerBase {
  isUserFromFrance(): Observable<boolean> {
    return this.isFromCountry('France');
  }

  hide(): Observable<boolean> {
    return this.isUserFromFrance();
  }
}
