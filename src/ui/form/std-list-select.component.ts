/*
 * Loads the items of one standard list and lets the user choose among them, or shows the chosen
 * ones as text separated by commas. `type` drives the loading, `items` feeds the options, and
 * `chosen` filters the same items for the reading view. A change is written to the `value` model,
 * which hands it on to the parent.
 */
import { Component, computed, inject, input, model, resource } from '@angular/core';
import { IonItem, IonSelect, IonSelectOption } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';

/** Chooses one or, with `multiple`, several items of a short standard list in place; the value holds their ids. */
@Component({
  selector: 'app-std-list-select',
  imports: [IonItem, IonSelect, IonSelectOption, ShownValueComponent, TranslatePipe],
  template: `
    @if (isEdited()) {
      <ion-item lines="full">
        <ion-select
          labelPlacement="stacked"
          [multiple]="multiple()"
          [label]="label() | translate"
          [placeholder]="placeholder() | translate"
          [okText]="'buttons.ok' | translate"
          [cancelText]="'buttons.cancel' | translate"
          [value]="value()"
          (ionChange)="value.set($event.detail.value)"
        >
          @for (item of items(); track item.uuid) {
            <ion-select-option [value]="item.id">{{ item.i18n_key! | translate }}</ion-select-option>
          }
        </ion-select>
      </ion-item>
    } @else {
      <app-shown-value [label]="label() | translate">
        @for (item of chosen(); track item.uuid; let isLast = $last) {
          {{ item.i18n_key! | translate }}{{ isLast ? '' : ', ' }}
        }
      </app-shown-value>
    }
  `,
  styles: 'ion-select::part(text) { white-space: normal; }',
})
export class StdListSelectComponent {
  /** A translation key. */
  readonly label = input.required<string>();
  readonly type = input.required<string>();
  /** A translation key. */
  readonly placeholder = input('–');
  readonly multiple = input(false);
  /**
   * One id, or an array of ids with `multiple`: the event's value is stored as it comes, so its
   * shape follows that input.
   */
  readonly value = model<number | number[] | null>();
  readonly isEdited = isBeingEdited();
  /**
   * Until the loader has answered, the resource's value is undefined and what the service already
   * knows of this type stands in. The fields used here are declared further down, which works
   * because a computed runs when it is first read, not when it is created.
   */
  readonly items = computed(() => this.stored.value() ?? this.stdLists.alreadyKnown(this.type()));
  /**
   * Wrapping and flattening treats one id and several alike: 3 becomes [3], [5, 3] stays [5, 3],
   * and null becomes [null], which matches no numeric id. The result follows the order of the
   * list, not that of the ids.
   */
  readonly chosen = () => this.items().filter(({ id }) => [this.value()].flat().includes(id));

  private readonly stdLists = inject(StdListService);
  /**
   * Loads anew whenever `type` changes, since `params` reads that signal.
   */
  private readonly stored = resource({
    params: () => this.type(),
    loader: ({ params }) => this.stdLists.findLocalStdListP(params),
  });
}
