/*
 * Shows the category, priority, duration and due date of a task that the surrounding form owns.
 * The list fields receive the task itself as their record, and the date is bound straight to its
 * due_datetime_iso, so there is no output to listen to. The mark for a needed date looks at
 * due_datetime instead, so the two properties have to agree.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isCoatings } from '../../data/entities/accounts';
import type { Task } from '../../data/entities/tasks';
import { CurrentUser } from '../../services/users/current-user';
import { DateTimeFieldComponent } from '../../ui/form/date-time-field.component';
import { NeededDirective } from '../../ui/form/needed.directive';
import { StdListFieldComponent } from '../../ui/form/std-list-field.component';

/** What a task is, how urgent, how long and until when: fields of the form around them. */
@Component({
  selector: 'app-task-fields',
  // The task is a plain object, which other fields change too.
  // eslint-disable-next-line @angular-eslint/prefer-on-push-component-change-detection
  changeDetection: ChangeDetectionStrategy.Eager,
  imports: [DateTimeFieldComponent, NeededDirective, StdListFieldComponent, TranslatePipe],
  template: `
    <app-std-list-field
      label="tasks.form.category"
      type="SelectionTasksCategory"
      prefix="category"
      [needed]="task().category_id"
      [record]="task()"
    />
    <app-std-list-field
      label="tasks.form.priority"
      type="SelectionTasksPriority"
      prefix="priority"
      [needed]="task().priority_id"
      [record]="task()"
    />
    @if (isCoating()) {
      <app-std-list-field
        label="tasks.form.duration"
        type="SelectionTaskDuration"
        prefix="duration"
        [record]="task()"
      />
    }
    <app-date-time-field
      [label]="'tasks.form.dueDate' | translate"
      [needed]="task().due_datetime"
      [(value)]="task().due_datetime_iso"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class TaskFieldsComponent {
  /**
   * The parent's own object, not a copy: an edit here changes it in place, and the signal does not
   * report that.
   */
  readonly task = input.required<Task>();

  private readonly user = inject(CurrentUser).user;

  /**
   * False as long as no user is known, which hides the duration field. That field carries no
   * needed mark, so leaving it hidden does not ask the user for anything.
   */
  protected isCoating(): boolean {
    const user = this.user();
    return !!user && isCoatings(user);
  }
}
