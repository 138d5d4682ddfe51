import { Component, inject, input, linkedSignal, resource } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CurrentUser } from '../../services/users/current-user';
import { UserService } from '../../services/users/user.service';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { MultiSelectFieldComponent } from '../../ui/form/multi-select-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { permissions } from '../../ui/permissions/permissions';

export interface TodoFilters {
  /** Ids of the owners; none stands for all. */
  users: number[];
  /** Local days, "YYYY-MM-DD". */
  endsAfter: string;
  /** Empty: until now, also tomorrow. */
  endsBefore: string;
}

/** Narrows the list by the day of the last change and, for who approves, by whose plans they are. */
@Component({
  selector: 'filter-todo-list',
  imports: [
    DateFieldComponent,
    FooterButtonComponent,
    IonContent,
    IonList,
    MultiSelectFieldComponent,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'common.filterBy' | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-list>
        @if (may().visit_plan_approval_brisco_app) {
          <app-multi-select-field
            [label]="'todoList.message.dialog.filterOptions.users' | translate"
            [choices]="userSelection.value()"
            [(value)]="chosen"
          />
        }
        <app-date-field
          [label]="'todoList.message.dialog.filterOptions.from' | translate"
          [max]="to() || '2100-01-01'"
          [value]="from()"
          (valueChange)="from.set($event)"
        />
        <app-date-field
          [label]="'todoList.message.dialog.filterOptions.to' | translate"
          [min]="from()"
          [value]="to()"
          (valueChange)="to.set($event)"
        />
      </ion-list>
    </ion-content>
    <app-footer-button
      [text]="'common.buttons.ok' | translate"
      (press)="reply.answer({ users: chosen(), endsAfter: from(), endsBefore: to() })"
    />
  `,
})
export class FilterTodoListComponent {
  readonly users = input<number[]>([]);
  readonly endsAfter = input('');
  readonly endsBefore = input('');
  readonly reply = reply<TodoFilters>();
  readonly may = permissions('visit_plan_approval_brisco_app');
  readonly chosen = linkedSignal(() => this.users());
  readonly from = linkedSignal(() => this.endsAfter());
  readonly to = linkedSignal(() => this.endsBefore());
  /** The user himself and those who report to him. */
  readonly userSelection = resource({
    loader: async () => {
      const own = this.currentUser.user()!;
      const people = [own, ...(await this.userService.getMinionList(own))];
      return people.map(({ id, fullname }) => ({ value: id!, text: fullname }));
    },
    defaultValue: [],
  });

  private readonly currentUser = inject(CurrentUser);
  private readonly userService = inject(UserService);
}
