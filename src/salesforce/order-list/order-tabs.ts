/*
 * Defines the tabs of the order list and the query rules behind each. orderTabs picks the row of
 * tabs by the way orders reach the back office, and tabRules turns the value of the chosen tab
 * into conditions. Both rely on the numbers in TAB, so a new tab needs an entry there, a place in
 * a row and, unless it is a plain approval status, a case of its own.
 */
import { DirectOrderSendStatus, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import type { Rule, RuleGroup } from '../../data/sql/rule-query';
import { allOf, anyOf, is, where } from '../../data/sql/rules';
import type { Tab } from '../../ui/header/tab-bar.component';

/**
 * Most values are the status they select, which lets tabRules use them directly in a rule. They
 * come from two enums and two numbers of their own, so a new entry must not repeat a value: the
 * switch would take the first case that fits.
 */
export const TAB = {
  all: 0,
  completed: 1,
  draft: ApprovalStatus.OPEN,
  submitted: ApprovalStatus.IN_APPROVAL,
  approved: ApprovalStatus.APPROVED,
  rejected: ApprovalStatus.REJECTED,
  inCancellation: ApprovalStatus.IN_CANCELATION,
  cancelled: DirectOrderStatus.CANCELLED,
} as const;

/**
 * The text may differ from the name: tab('approved', 'submitted') keeps the value of approved but
 * is labelled as submitted.
 */
const tab = (name: keyof typeof TAB, text = name): Tab<number> => ({
  value: TAB[name],
  text: `orderList.filterBy.${text}`,
});

/** Orders that go to the back office's SAP system are approved, then sent. */
const sapTabs = [tab('all'), tab('draft'), tab('submitted'), tab('rejected'), tab('approved'), tab('completed')];
/** Orders that go out by e-mail are approved by being submitted. */
const emailTabs = [tab('all'), tab('draft'), tab('approved', 'submitted'), tab('cancelled')];

export function orderTabs(way: { isByEmail: boolean; isBySap: boolean; hasCancellations: boolean }): Tab<number>[] {
  // E-mail wins when both ways are permitted.
  const tabs = way.isByEmail ? emailTabs : way.isBySap ? sapTabs : [];
  // Builds a new array, so the shared constant rows stay as they are. An empty row stays empty
  // even when there are cancellations.
  return tabs.length && way.hasCancellations ? [...tabs, tab('inCancellation')] : tabs;
}

const approval = (status: number): Rule => is('approval_status_id', status);
const isCancellationSent = where('sent_cancellation_at', '!=', null);

/**
 * The rules in the returned list must all hold. An empty list sets no condition.
 */
export function tabRules(value: number, isByEmail: boolean): (Rule | RuleGroup)[] {
  switch (value) {
    case TAB.all:
      return [];
    case TAB.approved:
      // By e-mail an approved order leaves this tab once a cancellation is sent, but returns if
      // that cancellation is rejected. A rejected order without a cancellation date fits neither
      // branch. The other way, sent orders are left out because they belong to completed.
      return isByEmail
        ? [
            anyOf(
              allOf(is('sent_cancellation_at', null), approval(TAB.approved)),
              allOf(isCancellationSent, approval(TAB.rejected)),
            ),
          ]
        : [approval(TAB.approved), where('send_status_id', '!=', DirectOrderSendStatus.SENT)];
    case TAB.completed:
      return [approval(TAB.approved), is('send_status_id', DirectOrderSendStatus.SENT)];
    case TAB.cancelled:
      // An order still in cancellation is kept out, so it is listed under its own tab and not here
      // too.
      return [
        isCancellationSent,
        is('status_id', TAB.cancelled),
        where('approval_status_id', '!=', TAB.inCancellation),
      ];
    default:
      // Draft, rejected and the like: here the tab's value is the approval status itself.
      return [approval(value)];
  }
}
