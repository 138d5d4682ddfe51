import { booleanAttribute, Component, contentChild, input, output, signal, TemplateRef } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { IonButton, IonIcon, IonItem } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addOutline, reorderThree, storefrontOutline, trashOutline } from 'ionicons/icons';
import { CardComponent } from '../../ui/card/card.component';
import { ReorderListComponent } from '../../ui/list/reorder-list.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { type ShownStore, StoreRowComponent } from './store-row.component';

/**
 * The stores to visit on one day, in the order of the visits. Further buttons of a row are an `<ng-template let-store>`:
 * `<app-ordered-stores [stores]="visits()" [canEdit]="canEdit()" (add)="…" (removed)="…" (reordered)="…" />`.
 */
@Component({
  selector: 'app-ordered-stores',
  imports: [
    CardComponent,
    IonButton,
    IonIcon,
    IonItem,
    NgTemplateOutlet,
    NoticeComponent,
    ReorderListComponent,
    StoreRowComponent,
    TranslatePipe,
  ],
  templateUrl: './ordered-stores.component.html',
  styleUrl: './ordered-stores.component.css',
})
export class OrderedStoresComponent<T extends ShownStore> {
  /** Undefined until they are read. */
  readonly stores = input.required<T[] | undefined>();
  readonly canEdit = input(false);
  readonly canRemove = input<(store: T) => boolean>(() => true);
  /** A tap on a row leads somewhere. */
  readonly opens = input(false, { transform: booleanAttribute });
  readonly showsLastVisit = input(false, { transform: booleanAttribute });
  /** Key of what stands for a store that is not on the device. */
  readonly goneText = input('accounts.message.info.noAccess');
  readonly add = output();
  readonly removed = output<T>();
  readonly reordered = output<T[]>();
  readonly picked = output<T>();
  readonly isReordering = signal(false);
  readonly icons = { add: addOutline, delete: trashOutline, order: reorderThree, stores: storefrontOutline };
  protected readonly actions = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef);
}
