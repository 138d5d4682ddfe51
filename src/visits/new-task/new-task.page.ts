/*
 * Builds a new task in one mutable object, stores it and answers the opener with it. ngOnInit
 * links the task to an account or visit and then enters the signed-in user as owner and creator.
 * The object is changed in place, so methods that change it after waiting call redraw. createTask
 * validates first and does the rest inside perform.
 */
import { Component, inject, input, type OnInit } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { Task, TaskStatus } from '../../data/entities/tasks';
import { ModelClassName } from '../../services/common/model-classes';
import { TaskService } from '../../services/crm/task.service';
import { AuthService } from '../../services/users/auth.service';
import { BasePage } from '../../ui/base/base-page';
import { NeededDirective } from '../../ui/form/needed.directive';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { userPicker } from '../../ui/pickers/record-pickers';
import { TaskFieldsComponent } from './task-fields.component';

/**
 * The added fields, such as category_value and owner_fullname, are texts to show beside the ids
 * that the task stores.
 */
type TaskForm = Task & Partial<Record<`${'category' | 'priority' | 'duration'}_value` | 'owner_fullname', string>>;

/** Creates a task for an account or a visit. */
@Component({
  selector: 'page-new-task',
  imports: [
    FooterButtonComponent,
    IonContent,
    IonList,
    NeededDirective,
    PickFieldComponent,
    PopupHeaderComponent,
    TaskFieldsComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './new-task.page.html',
})
export class NewTaskPage extends BasePage implements OnInit {
  /**
   * The task is passed as a function because this field is initialised before task; reading it
   * directly here would give undefined.
   */
  readonly reply = reply<TaskForm>(() => this.task);
  readonly account_id = input<number>();
  readonly visit_id = input<number>();
  readonly task: TaskForm = Object.assign(new Task(), {
    completion_percentage: 0,
    status_id: TaskStatus.PLANNED,
    account_id: 0,
    project_id: 0,
    description: '',
  });

  private readonly taskService = inject(TaskService);
  private readonly authService = inject(AuthService);

  async ngOnInit(): Promise<void> {
    // This runs before the first wait, so the link to the account or visit is there even when no
    // user is found.
    this.setTaskable();
    const user = await this.authService.getAuthenticatedUserP();
    if (!user) return;
    Object.assign(this.task, { owner_id: user.id, created_by_id: user.id, owner_fullname: user.fullname });
    this.redraw();
  }

  async onOwnerSelect(): Promise<void> {
    const owner = await pickRecord(this.overlays, userPicker);
    // Closing the picker without a choice keeps the former owner. The creator stays the same
    // whoever becomes the owner.
    if (owner) Object.assign(this.task, { owner_id: owner.id, owner_fullname: owner.fullname });
    this.redraw();
  }

  async createTask(): Promise<void> {
    // A second tap while the first is still being stored would otherwise create the task twice.
    if (this.isBusy()) return;
    if (!this.taskService.validate(this.task)) {
      this.tellMissing('tasks.message.info.validate');
      return;
    }
    await this.perform(async () => {
      // Keeps the first 16 characters and sets the seconds to zero: '2026-03-05 14:30:27' becomes
      // '2026-03-05 14:30:00'. Doing it again on a retry changes nothing.
      this.task.due_datetime = `${this.task.due_datetime?.slice(0, 'YYYY-MM-DD HH:mm'.length)}:00`;
      // Storing comes first: if it fails, neither the success toast nor the answer follows.
      await this.taskService.storeAndLog(this.task);
      this.utility.presentI18nToast('tasks.message.info.createSucceed', 'success');
      await this.reply.answer(this.task);
    }, 'new-task');
  }

  private setTaskable(): void {
    const [accountId, visitId] = [this.account_id(), this.visit_id()];
    // An account wins when both ids are given, and an id of 0 counts as not given. With neither,
    // the error is logged and the page still opens.
    if (accountId) Object.assign(this.task, { taskable_id: accountId, taskable_type: ModelClassName.ACCOUNT });
    else if (visitId) Object.assign(this.task, { taskable_id: visitId, taskable_type: ModelClassName.VISIT });
    else {
      const message = 'You have to inform a visit or account id in order to create a task';
      void this.logger.error({ section: 'new-task' }, message);
    }
  }
}
