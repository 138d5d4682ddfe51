/*
 * Puts a list of records into a titled card and passes events up without acting on them: add and
 * picked only tell the parent, which opens pages or stores records itself. Rows are drawn by
 * ListRowsComponent, either from columns or from a template in the card's content; columns win
 * when both are given. The list is the parent's own source, so loading it remains the parent's
 * task.
 */
import { booleanAttribute, Component, computed, contentChild, input, output, TemplateRef } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { add } from 'ionicons/icons';
import { ListRowsComponent } from '../list/list-rows.component';
import type { ListColumn, ListSource } from '../list/list-source';
import { CardComponent } from './card.component';

/**
 * A card that lists what belongs to a record:
 * `<app-record-card title="tasks.label" canAdd [list]="tasks" [columns]="taskColumns" (add)="newTask()" (picked)="open($event)" />`.
 * Rows of another look are an `<ng-template let-row>`; a template `#actions` holds buttons that stand beside a row.
 */
@Component({
  selector: 'app-record-card',
  imports: [CardComponent, IonButton, IonIcon, ListRowsComponent, TranslatePipe],
  template: `
    <app-card [title]="title() | translate">
      @if (canAdd()) {
        <ion-button
          action
          fill="outline"
          [attr.aria-label]="('buttons.add' | translate) + ': ' + (title() | translate)"
          (click)="add.emit()"
        >
          <ion-icon slot="icon-only" [icon]="icon" aria-hidden="true" />
        </ion-button>
      }
      <app-list-rows
        [list]="list()"
        [columns]="columns()"
        [rowTemplate]="rowTemplate()"
        [actionsTemplate]="actionsTemplate()"
        [emptyText]="emptyText()"
        [readOnly]="readOnly()"
        (picked)="picked.emit($event)"
      />
    </app-card>
  `,
  styles: `
    :host {
      --app-notice-space: var(--app-space-3);
      --app-notice-icon: none;
    }
  `,
})
export class RecordCardComponent<T extends object> {
  readonly title = input.required<string>();
  readonly list = input.required<ListSource<T>>();
  readonly columns = input<ListColumn<T>[]>([]);
  /**
   * Handed on as it is, whereas the title is translated here.
   */
  readonly emptyText = input('common.empty');
  readonly canAdd = input(false, { transform: booleanAttribute });
  readonly readOnly = input(false, { transform: booleanAttribute });
  readonly add = output();
  readonly picked = output<T>();
  /**
   * This is the imported icon, not the output of the same name, which would need this.add.
   */
  readonly icon = add;
  /**
   * Found by its reference name, so its place among the templates does not matter.
   */
  protected readonly actionsTemplate = contentChild<string, TemplateRef<{ $implicit: T }>>('actions', {
    read: TemplateRef,
  });
  /** With columns the only template is that of the buttons. */
  protected readonly rowTemplate = computed(() => (this.columns().length ? undefined : this.template()));
  /**
   * Takes the first template in the content whatever its name. Without columns, a row template
   * must therefore stand before the one for the buttons.
   */
  private readonly template = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef);
}
