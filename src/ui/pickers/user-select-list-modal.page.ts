import { Component, inject } from '@angular/core';
import type { User } from '../../data/entities/accounts';
import { UserService } from '../../services/users/user.service';
import { SearchListModalBase } from '../base/search-list-modal-base';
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
      (closed)="dismiss()"
    />
  `,
})
export class UserSelectListModalPage extends SearchListModalBase<User> {
  protected readonly dataSetService = inject(UserService);
  override dataSetLimit = 10;
  override searchPropertyName = 'fullname';

  async onUserSelect({ fullname, id, uuid }: User): Promise<void> {
    const result: UserPickResult = { owner_fullname: fullname, owner_id: id, owner_uuid: uuid };
    await this.modalController.dismiss(result);
  }
}
