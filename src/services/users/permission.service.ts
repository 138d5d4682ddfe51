import { Injectable, inject } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { streamOf } from '../../core/streams';
import { StdListService } from '../standard-lists/std-list.service';
import { AuthService } from './auth.service';

/** Feature areas derive their own service and say when their content is hidden. */
@Injectable({ providedIn: 'root' })
export class PermissionCheckerBase {
  protected readonly authService = inject(AuthService);
  protected readonly stdListService = inject(StdListService);

  hasPermission<K extends string>(keys: readonly K[]): Observable<Record<K, boolean>> {
    const answer = (held: string[]) => Object.fromEntries(keys.map(key => [key, held.includes(key)]));
    return streamOf(this.authService.getAuthenticatedUserP()).pipe(
      map(user => answer(user?.getPermissions() ?? []) as Record<K, boolean>),
    );
  }

  can(key: string): Observable<boolean> {
    return this.hasPermission([key]).pipe(map(held => held[key]));
  }

  hasRole(roles: string | string[]): Observable<boolean> {
    return streamOf(this.authService.getAuthenticatedUserP()).pipe(map(user => !!user?.hasRoles(roles)));
  }

  async isFromCountryP(...names: string[]): Promise<boolean> {
    const countries = await this.stdListService.findLocalStdListP('SelectionCountries');
    const user = await this.authService.getAuthenticatedUserP();
    const ids = names.map(name => countries.find(({ value }) => value === name)?.id);
    return !!user?.country_id && ids.includes(user.country_id);
  }
}

@Injectable({ providedIn: 'root' })
export class PermissionService extends PermissionCheckerBase {
  hide(): Observable<boolean> {
    return of(true);
  }
}
