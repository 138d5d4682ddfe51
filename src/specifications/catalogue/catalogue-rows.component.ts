import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, output, TemplateRef } from '@angular/core';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import type { CatalogueList, CatalogueRow } from './catalogue-list';
import { HeartButtonComponent } from './heart-button.component';

/** Keys of what stands in place of no rows. */
export interface EmptyTexts {
  none: string;
  noMatch: string;
  noFavourite: string;
}

/** Name, code and heart of each row. A template `<ng-template let-row>` holds further buttons. */
@Component({
  selector: 'app-catalogue-rows',
  imports: [HeartButtonComponent, ListRowsComponent, NgTemplateOutlet],
  template: `
    <app-list-rows
      [list]="list()"
      [rowTemplate]="row"
      [actionsTemplate]="actions"
      [emptyText]="emptyText()"
      loadingText="common.loading"
      (picked)="picked.emit($event)"
    />
    <ng-template #row let-row>
      <div>
        <h3>{{ row.name }}</h3>
        <p>{{ row.code }}</p>
      </div>
    </ng-template>
    <ng-template #actions let-row>
      @if (buttons(); as template) {
        <ng-container [ngTemplateOutlet]="template" [ngTemplateOutletContext]="{ $implicit: row }" />
      }
      <app-heart-button [isOn]="list().isFavourite(row)" (press)="list().toggleFavourite(row)" />
    </ng-template>
  `,
  styles: `
    :host {
      --app-row-width: 16ch;
    }

    div {
      padding-block: var(--app-space-2);
      overflow-wrap: anywhere;
    }

    h3,
    p {
      margin: 0;
    }

    h3 {
      font-size: var(--app-text-body);
      font-weight: 600;
    }

    p {
      font-size: var(--app-text-small);
      color: var(--app-text-muted);
    }
  `,
})
export class CatalogueRowsComponent<T extends CatalogueRow> {
  readonly list = input.required<CatalogueList<T>>();
  readonly emptyTexts = input.required<EmptyTexts>();
  readonly picked = output<T>();
  protected readonly buttons = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef, { descendants: false });

  protected readonly emptyText = computed(() => {
    const { none, noMatch, noFavourite } = this.emptyTexts();
    if (this.list().onlyFavourites()) return noFavourite;
    return this.list().searchTerm ? noMatch : none;
  });
}
