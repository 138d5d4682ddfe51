import { Component, inject, type OnInit, signal } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { User } from '../../data/entities/accounts';
import { stdList, user } from '../../services/common/joins';
import { AuthService } from '../../services/users/auth.service';
import { UserService } from '../../services/users/user.service';
import { BasePage } from '../../ui/base/base-page';
import { FieldCardComponent, type ShownField } from '../../ui/card/field-card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';

type Profile = User & Partial<Record<'region_i18n_key' | 'language_i18n_key' | 'manager_fullname', string>>;

const emptyText = 'common.na';

/** The signed-in user's own data, to read. */
@Component({
  selector: 'user-detail',
  imports: [AppToolbarComponent, FieldCardComponent, IonContent, IonHeader, PageColumnComponent, TranslatePipe],
  template: `
    <ion-header><app-toolbar [title]="'userDetail.label' | translate" /></ion-header>
    <ion-content>
      <app-page-column wide><app-field-card [record]="user()" [fields]="fields" /></app-page-column>
    </ion-content>
  `,
})
export class UserDetailPage extends BasePage implements OnInit {
  private readonly authService = inject(AuthService);
  private readonly userService = inject(UserService);

  readonly user = signal<Profile>(new User());
  readonly fields: ShownField<Profile>[] = [
    { label: 'userDetail.form.firstName', value: 'firstname', emptyText },
    { label: 'userDetail.form.lastName', value: 'lastname', emptyText },
    { label: 'userDetail.form.username', value: 'username', emptyText },
    { label: 'userDetail.form.position', value: 'position', emptyText },
    { label: 'userDetail.form.region', value: 'region_i18n_key', isKey: true, emptyText },
    { label: 'userDetail.form.province', value: 'province', emptyText },
    { label: 'userDetail.form.city', value: 'city', emptyText },
    { label: 'userDetail.form.phoneNumber', value: 'phoneno1', emptyText },
    { label: 'userDetail.form.language', value: 'language_i18n_key', isKey: true, emptyText },
    { label: 'userDetail.form.manager', value: 'manager_fullname', emptyText },
  ];

  async ngOnInit(): Promise<void> {
    const signedIn = await this.authService.getAuthenticatedUserP();
    const stored = await this.userService.findOneLocalP({ id: signedIn?.id ?? 0 }, [
      { ...stdList('region', 'region_id'), columns: ['i18n_key'] },
      { ...stdList('language', 'language_id'), columns: ['i18n_key'] },
      { ...user('manager', 'manager_id'), columns: ['fullname'] },
    ]);
    if (stored) this.user.set(stored);
  }
}
