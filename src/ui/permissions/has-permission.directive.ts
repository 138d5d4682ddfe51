import { Directive, effect, type EmbeddedViewRef, inject, input, TemplateRef, ViewContainerRef } from '@angular/core';
import type { LogicalOperation } from '../../core/permission-walk';
import type { User } from '../../data/entities/accounts';
import { CurrentUser } from '../../services/users/current-user';

const COUNTRY_IDS: Record<string, number> = { BE: 21, NL: 152 };

/** Shows its content only to users who may see it. */
@Directive({ selector: '[hasPermission]' })
export class HasPermissionDirective {
  readonly hasPermission = input<string[]>([]);
  readonly hasPermissionOp = input<LogicalOperation>('AND');
  readonly hasPermissionHideForCountry = input<string[]>([]);
  readonly hasPermissionHideForRole = input<string[]>([]);

  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly container = inject(ViewContainerRef);
  private readonly currentUser = inject(CurrentUser).user;
  private content?: EmbeddedViewRef<unknown>;

  constructor() {
    effect(() => this.updateView());
  }

  private updateView(): void {
    const user = this.currentUser();
    if (user && this.checkPermission(user)) {
      this.content ??= this.container.createEmbeddedView(this.template);
    } else {
      this.container.clear();
      this.content = undefined;
    }
  }

  private checkPermission(user: User): boolean {
    if (this.hasPermissionHideForCountry().some(code => COUNTRY_IDS[code] === user.country_id)) return false;
    if (user.hasRoles(this.hasPermissionHideForRole())) return false;
    return user.hasPermissions(this.hasPermission(), this.hasPermissionOp());
  }
}
