import type { CanDeactivateFn } from '@angular/router';

export interface GuardedPage {
  /** May ask the user. */
  canLeavePage(): boolean | Promise<boolean>;
}

/** Keeps the user on a page until what he does there can be stored, or he gives it up. */
export const canLeavePageGuard: CanDeactivateFn<GuardedPage> = page => page.canLeavePage();
