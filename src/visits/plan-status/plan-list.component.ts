/*
 * Frames a list of plans with a header, tabs and a card, and leaves data and row layout to the
 * page that uses it. A projected filter button lands inside the card above the rows, and other
 * projected content, such as a footer button, goes below the scrolling area.
 */
import { Component, contentChild, input, model, output, TemplateRef } from '@angular/core';
import { IonContent } from '@ionic/angular';
import type { VisitPlan } from '../../data/entities/visits';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { type Tab, TabBarComponent } from '../../ui/header/tab-bar.component';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import type { ListSource } from '../../ui/list/list-source';

/**
 * A whole page of plans in tabs: its content is a template `<ng-template let-plan>` for the rows a filter button and a
 * footer button.
 */
@Component({
  selector: 'app-plan-list',
  imports: [CardComponent, IonContent, ListRowsComponent, PageColumnComponent, SalesHeaderComponent, TabBarComponent],
  template: `
    <app-sales-header [title]="title()" backHref="/sfa-quenta/agenda">
      <app-tab-bar below [tabs]="tabs()" [(value)]="tab" />
    </app-sales-header>
    <ion-content>
      <app-page-column wide>
        <app-card>
          <ng-content select="app-filter-button" />
          <app-list-rows
            [list]="list()"
            [rowTemplate]="row()"
            emptyText="visitPlanListQuenta.noPlans"
            (picked)="picked.emit($event)"
          />
        </app-card>
      </app-page-column>
    </ion-content>
    <ng-content />
  `,
  styles: ':host { display: contents; }',
})
export class PlanListComponent<P extends VisitPlan, V extends string> {
  readonly title = input.required<string>();
  readonly tabs = input.required<Tab<V>[]>();
  /**
   * Bound both ways: a tap on a tab reaches the parent, which has to supply the matching list, as
   * nothing here reloads it.
   */
  readonly tab = model.required<V>();
  readonly list = input.required<ListSource<P>>();
  readonly picked = output<P>();
  /**
   * Takes the first template in the projected content; let-plan receives the value of $implicit.
   * Without such a template, reading this throws.
   */
  protected readonly row = contentChild.required<TemplateRef<{ $implicit: P }>>(TemplateRef);
}
