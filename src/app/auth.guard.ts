import { Injectable, inject, injectAsync } from '@angular/core';
import { type CanActivate, Router } from '@angular/router';

/** Lets everybody in at once and shows the login screen as soon as nobody turns out to be signed in. */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly authService = injectAsync(async () =>
    import('../services/users/auth.service').then(({ AuthService }) => AuthService),
  );

  canActivate(): boolean {
    void this.sendStrangersToLogin();
    return true;
  }

  private async sendStrangersToLogin(): Promise<void> {
    const authService = await this.authService();
    if (!(await authService.getAuthenticatedUserP())) await this.router.navigateByUrl('/login');
  }
}
