import type { Account, Address, Contact } from '../../data/entities/accounts';
import type { StandardListItem } from '../../data/entities/system';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import type { WithJoined } from '../../services/common/joined-columns';
import { mainAddress, mainContact, stdList } from '../../services/common/joins';
import type { ShownField } from '../../ui/card/field-card.component';
import { storeAddress } from '../store-row/store-row.component';

type Item = Pick<StandardListItem, 'i18n_key'>;
export type StoreDetail = WithJoined<
  WithJoined<WithJoined<Account, 'address', Address>, 'contact', Contact>,
  'status' | 'region',
  Item
>;

export const detailJoins: LeftJoinSpec[] = [
  mainAddress('id'),
  { ...mainContact('id'), columns: ['full_name', 'phone'] },
  { ...stdList('status', 'status_id'), columns: ['i18n_key'] },
  { ...stdList('region', 'address.region_of_sales_id'), columns: ['i18n_key'] },
];

const field = (name: string, value: ShownField<StoreDetail>['value'], isKey = false): ShownField<StoreDetail> => ({
  ...{ label: `storeList.detail.form.${name}`, value, isKey },
  emptyText: 'common.na',
});

export const storeFields = {
  place: [
    field('status', 'status_i18n_key', true),
    field('storeNumber', 'smd_id'),
    field('region', 'region_i18n_key', true),
    field('province', 'address_province'),
    field('city', 'address_city'),
    field('district', 'address_district'),
    field('cityClass', 'address_city_class'),
    field('address', storeAddress),
  ],
  more: [
    field('dealerNumber', 'parent_id'),
    field('dealerName', 'parent_name'),
    field('contactPerson', 'contact_full_name'),
    field('contactNumber', 'contact_phone'),
    field('accountId', 'id'),
    field('remark', 'remarks'),
  ],
};
