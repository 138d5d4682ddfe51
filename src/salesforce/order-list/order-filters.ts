import { localToUtc } from '../../core/dates';
import type { Account, Address } from '../../data/entities/accounts';
import type { Rule } from '../../data/sql/rule-query';
import { among, is, where } from '../../data/sql/rules';

export interface OrderFilters {
  accounts: Account[];
  deliveryAddress: Address | null;
  /** "YYYY-MM-DD", or empty. */
  submissionDate: string;
}

export const NO_ORDER_FILTERS: OrderFilters = { accounts: [], deliveryAddress: null, submissionDate: '' };

export const submittedOn = (day: string): Rule[] => [
  where('submitted_at', '>=', localToUtc(`${day} 00:00:00`)),
  where('submitted_at', '<=', localToUtc(`${day} 23:59:59`)),
];

export function filterRules({ accounts, deliveryAddress, submissionDate }: OrderFilters): Rule[] {
  return [
    ...(accounts.length
      ? [
          among(
            'account_id',
            accounts.map(({ id }) => id),
          ),
        ]
      : []),
    ...(deliveryAddress ? [is('delivery_address_id', deliveryAddress.id)] : []),
    ...(submissionDate ? submittedOn(submissionDate) : []),
  ];
}
