import { Component, inject } from '@angular/core';
import type { User } from '../../data/entities/accounts';
import { UserService } from '../../services/users/user.service';
import { SearchListModalBase } from '../base/search-list-modal-base';
import { reply } from '../overlay/reply';
import { PickerComponent } from './picker.component';

export interface UserPickResult {
  owner_fullname: string;
  owner_id: number | null;
  owner_uuid: string;
}

@Component({
  selector: 'page-user-select-list-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="users.label"
      rowText="fullname"
      loadingText="users.message.info.loadingMore"
      (picked)="onUserSelect($event)"
      (closed)="reply.close()"
    />
  `,
})
export class UserSelectListModalPage extends SearchListModalBase<User> {
  readonly reply = reply<UserPickResult>();
  protected readonly dataSetService = inject(UserService);
  override dataSetLimit = 10;
  override searchPropertyName = 'fullname';

  onUserSelect({ fullname, id, uuid }: User): Promise<void> {
    return this.reply.answer({ owner_fullname: fullname, owner_id: id, owner_uuid: uuid });
  }
}
