import type { Account } from '../data/entities/accounts';

/** Records with every value that their table requires. */
export const anAccount = (values: Partial<Account> = {}): Partial<Account> => ({
  name: 'Van Dijk Verf',
  industry_id: 1,
  status_id: 110001,
  approval_status_id: 580001,
  sap_id: '',
  axaptaid: '',
  general_email: '',
  general_phone: '',
  fax: '',
  website: '',
  searchterm: '',
  vat_number: '',
  ...values,
});
