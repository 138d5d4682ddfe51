import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { User } from '../../data/entities/accounts';
import { AttendeeType, type Visit } from '../../data/entities/visits';
import { ModelClassName } from '../../services/common/model-classes';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { UserService } from '../../services/users/user.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { StdListSelectComponent } from '../../ui/form/std-list-select.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';

const TYPES = [AttendeeType.OPTIONAL, AttendeeType.REQUIRED, AttendeeType.ORGANIZER];

/** Adds a colleague to a visit. */
@Component({
  selector: 'modal-visit-attendee',
  imports: [FooterButtonComponent, IonToolbar, StdListSelectComponent, TickPickerComponent, TranslatePipe],
  template: `
    <app-tick-picker
      [list]="this"
      [title]="'attendees.form.label' | translate"
      searchText="forms.placeholders.search"
      emptyText="common.empty"
      loadingText="attendees.message.info.loadingMore"
      rowText="fullname"
      [isTicked]="isChosen"
      (picked)="chosen.set($event.id)"
      (closed)="reply.close()"
    >
      <ion-toolbar>
        <app-std-list-select label="attendees.form.attendeeType" type="SelectionAttendeeTypes" [(value)]="type" />
        <h2>{{ 'attendees.form.chooseAnAttendee' | translate }}</h2>
      </ion-toolbar>
      <app-footer-button
        [text]="'buttons.save' | translate"
        [disabled]="isBusy()"
        [lacks]="!chosen()"
        (press)="save()"
      />
    </app-tick-picker>
  `,
  styles: `
    h2 {
      margin: 0;
      padding: var(--app-space-3) var(--app-space-4) var(--app-space-2);
      font-size: var(--app-text-heading);
      font-weight: 600;
    }
  `,
})
export class VisitAttendeeModal extends SearchListModalBase<User> implements OnInit {
  readonly reply = reply(() => [this.chosen(), this.type()]);
  readonly visit = input.required<Pick<Visit, 'id' | 'uuid'>>();
  readonly type = signal<number | number[] | null | undefined>(null);
  readonly chosen = signal<number | null>(null);
  override searchPropertyName = 'fullname';
  protected readonly dataSetService = inject(UserService);

  private readonly attendees = inject(VisitAttendeeService);
  private readonly stdLists = inject(StdListService);

  readonly isChosen = ({ id }: User): boolean => id === this.chosen();

  async ngOnInit(): Promise<void> {
    const [first] = await firstValueFrom(this.stdLists.findStdListByIds(TYPES));
    this.type.set(first?.id);
  }

  async save(): Promise<void> {
    await this.perform(async () => {
      const { id, uuid } = this.visit();
      await this.attendees.upsertLocalP({
        attendable_type: ModelClassName.USER,
        attendable_id: this.chosen(),
        attendee_type_id: this.type() as number | null,
        targetable_type: ModelClassName.VISIT,
        targetable_id: id,
        targetable_uuid: uuid,
      });
      this.utility.presentI18nToast('attendees.message.info.savedSucceed', 'success');
      await this.reply.answer();
    }, 'visit-attendee');
  }
}
