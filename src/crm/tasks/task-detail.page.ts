import { Component, computed, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { checkmarkCircle, playCircle } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { shownTime } from '../../core/dates';
import { type Task, TaskStatus } from '../../data/entities/tasks';
import type { Writable } from '../../data/local-model.service';
import { addNotes } from '../../data/merge-notes';
import { ModelClassName } from '../../services/common/model-classes';
import { taskDetailJoins, TaskService } from '../../services/crm/task.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { EditPageBase } from '../../ui/base/edit-page-base';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { AuthorshipComponent } from '../../ui/form/authorship.component';
import { EditButtonComponent } from '../../ui/form/edit-button.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { NeededDirective } from '../../ui/form/needed.directive';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { StdListFieldComponent } from '../../ui/form/std-list-field.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { accountPicker, userPicker } from '../../ui/pickers/record-pickers';
import { TaskFieldsComponent } from '../../visits/new-task/task-fields.component';
import { FinishTaskModalPage } from './finish-task.modal';

type ShownTask = Task &
  Partial<
    Record<
      | `${'owner' | 'created_by' | 'modified_by'}_fullname`
      | 'account_linked_name'
      | 'calendar_event_subject'
      | 'parent_task_subject'
      | 'status_value',
      string
    >
  >;

/** One to-do about an account or a visit: shown, edited, started and finished. */
@Component({
  selector: 'page-task-detail',
  imports: [
    AuthorshipComponent,
    CardComponent,
    EditButtonComponent,
    FormModeDirective,
    IonButton,
    IonIcon,
    NeededDirective,
    PickFieldComponent,
    RecordPageComponent,
    ShownValueComponent,
    StdListFieldComponent,
    TaskFieldsComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './task-detail.page.html',
  styles: `
    .steps {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-space-2);
    }
  `,
})
export class TaskDetailPage extends EditPageBase<ShownTask> {
  protected readonly dataSetService = inject(TaskService);
  protected readonly messages = { invalid: 'tasks.message.info.validate', saved: 'tasks.message.info.saveSucceed' };
  protected override readonly savedEvent = 'tasks:changed';
  protected override readonly source = { param: 'task', joins: taskDetailJoins };

  protected override readonly followed: (keyof ShownTask)[] = [
    'status_id',
    'status_value',
    'start_datetime',
    'completion_datetime',
  ];

  readonly status = TaskStatus;
  readonly linkType = ModelClassName;
  readonly icons = { start: playCircle, finish: checkmarkCircle };
  readonly shownTime = shownTime;
  /** The field stays while its text is being deleted: answered once for a record, as it was read. */
  readonly hadNotes = computed(() => !!this.draft()?.record.notes);

  private readonly stdLists = inject(StdListService);

  async onOwnerSelect(task: ShownTask): Promise<void> {
    const owner = await pickRecord(this.overlays, userPicker);
    if (owner) Object.assign(task, { owner_id: owner.id, owner_fullname: owner.fullname });
    this.redraw();
  }

  async onAccountSelect(task: ShownTask): Promise<void> {
    const account = await pickRecord(this.overlays, accountPicker);
    if (account) Object.assign(task, { taskable_id: account.id, account_linked_name: account.name });
    this.redraw();
  }

  async startTask(): Promise<void> {
    await this.takeStep(task => firstValueFrom(this.dataSetService.startTask(task)));
  }

  async finishTask(): Promise<void> {
    const answer = await this.overlays.open(FinishTaskModalPage);
    const { record } = this;
    if (!answer || !record) return;
    // The question begins empty: what was noted before stays above.
    if (answer.notes) record.notes = addNotes(record.notes, answer.notes);
    await this.takeStep(task => firstValueFrom(this.dataSetService.finishTask(task)));
    this.events.publish(this.savedEvent);
  }

  /** Edits that are not saved yet are stored first. */
  private takeStep(step: (task: Writable<Task>) => Promise<Task>): Promise<void> {
    return this.performStep('status_id', async draft => {
      const { uuid } = await draft.save(this.dataSetService);
      draft.accept(await step({ uuid }));
      const status = await this.stdLists.findStdListByIdP(draft.record.status_id);
      draft.accept({ status_value: status?.value });
    });
  }
}
