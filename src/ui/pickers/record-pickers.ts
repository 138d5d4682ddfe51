import type { Account, User } from '../../data/entities/accounts';
import { AccountService } from '../../services/accounts/account.service';
import { UserService } from '../../services/users/user.service';
import type { RecordPicker } from './record-picker.modal';

export const accountPicker: RecordPicker<Account> = {
  service: AccountService,
  title: 'accounts.label',
  loadingText: 'accounts.message.info.loadingMore',
  text: 'name',
};

export const userPicker: RecordPicker<User> = {
  service: UserService,
  title: 'users.label',
  loadingText: 'users.message.info.loadingMore',
  text: 'fullname',
};
