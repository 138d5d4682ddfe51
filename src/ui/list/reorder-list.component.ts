import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, inject, Injector, input, output, TemplateRef, afterNextRender } from '@angular/core';
import { IonButton, IonIcon, IonReorder, IonReorderGroup, type ReorderEndCustomEvent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowDown, arrowUp } from 'ionicons/icons';
import { keyOf } from './list-source';

/**
 * Rows that the user puts in order, by drag or by button:
 * `<app-reorder-list [rows]="parts()" [disabled]="!isReordering()" (reordered)="parts.set($event)"><ng-template let-row>…`.
 * While it is disabled the rows show without handles.
 */
@Component({
  selector: 'app-reorder-list',
  imports: [IonButton, IonIcon, IonReorder, IonReorderGroup, NgTemplateOutlet, TranslatePipe],
  templateUrl: './reorder-list.component.html',
  styleUrl: './reorder-list.component.css',
})
export class ReorderListComponent<T extends object> {
  readonly rows = input.required<T[]>();
  readonly disabled = input(false);
  readonly reordered = output<T[]>();

  protected readonly rowTemplate = contentChild.required<TemplateRef<{ $implicit: T }>>(TemplateRef);
  protected readonly icons = { arrowUp, arrowDown };
  protected readonly keyOf = keyOf;
  private readonly injector = inject(Injector);

  protected drop({ detail }: ReorderEndCustomEvent): void {
    // The list draws the new order itself.
    detail.complete(false);
    this.move(detail.from, detail.to);
  }

  /** A moved row loses the focus, which whoever moves it by keyboard needs for the next step. */
  protected step(from: number, to: number, { currentTarget }: Event): void {
    this.move(from, to);
    afterNextRender(() => (currentTarget as HTMLElement).focus(), { injector: this.injector });
  }

  private move(from: number, to: number): void {
    const rows = [...this.rows()];
    rows.splice(to, 0, ...rows.splice(from, 1));
    this.reordered.emit(rows);
  }
}
