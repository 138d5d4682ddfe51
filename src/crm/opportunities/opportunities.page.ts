/*
 * Lists the opportunities that are not deleted, sorted by name, and opens the detail page of the
 * one that is tapped. The list component gets the page itself as its source: the query and the
 * relations decide what is read, the columns how a row is shown. The relations add the names of
 * phase, sales method and account to each row, as the record itself holds only their ids.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Opportunity } from '../../data/entities/links';
import { allOf, live } from '../../data/sql/rules';
import { related, stdList } from '../../services/common/joins';
import { OpportunityService } from '../../services/crm/opportunity.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import { ListPageComponent } from '../../ui/list/list-page.component';
import type { ListColumn } from '../../ui/list/list-source';

/**
 * The joined names are optional, because an id can be empty or point to a record that is not on
 * the device.
 */
type OpportunityRow = Opportunity & Partial<Record<'phase_value' | 'sales_method_value' | 'account_name', string>>;

/** The sales that the user works on. */
@Component({
  selector: 'page-opportunities',
  imports: [ListPageComponent],
  template: `
    <app-list-page
      [list]="this"
      title="opportunities.label"
      heading="opportunities.myOpportunities"
      emptyText="opportunities.message.info.noOpportunities"
      [columns]="columns"
      (picked)="navigateToOpportunity($event)"
    />
  `,
  // Long headings stand in one line beside the values.
  styles: ':host { --app-name-width: min(11.5em, 42%); }',
})
export class OpportunitiesPage extends SearchListBase<Opportunity, OpportunityRow> {
  readonly columns: ListColumn<OpportunityRow>[] = [
    { title: 'opportunities.form.name', value: 'name', width: 3 },
    { title: 'opportunities.form.potentialCustomer', value: 'account_name', width: 2 },
    { title: 'opportunities.form.phase', value: 'phase_value', width: 2 },
    { title: 'opportunities.form.salesMethod', value: 'sales_method_value', width: 2, tabletOnly: true },
    {
      title: 'opportunities.form.plannedClosingDate',
      // Keeps the day and drops a time behind it: "2024-12-30 00:00:00" becomes "2024-12-30".
      value: ({ planned_closing_date }) => planned_closing_date?.slice(0, 10),
      width: 2,
    },
    { title: 'opportunities.form.estimatedYearlyValue', value: 'estimated_yearly_value', width: 2 },
    {
      title: 'opportunities.form.commercialProbability',
      // Compared with null on purpose: 0 is a real chance and shows as "0 %", which a test for
      // truth would hide.
      value: ({ commercial_probability_percentage: percentage }) => (percentage === null ? '' : `${percentage} %`),
      width: 2,
    },
  ];

  protected readonly dataSetService = inject(OpportunityService);
  protected override readonly followsSyncs = true;
  private readonly router = inject(Router);
  override whereQuery = { ...allOf(live()), orderBy: { sort: 'name' } };
  /**
   * The prefix and the column together make the name that the columns above use: "phase" and
   * "value" give phase_value.
   */
  override relations = [
    { ...stdList('phase', 'phase_id'), columns: ['value'] },
    { ...stdList('sales_method', 'sales_method_id'), columns: ['value'] },
    { ...related('accounts', 'account', 'account_id'), columns: ['name'] },
  ];

  async navigateToOpportunity({ uuid }: OpportunityRow): Promise<void> {
    // Goes by uuid, as an opportunity has no id until the server has numbered it.
    await this.router.navigate(['/opportunities/detail', { opportunity_uuid: uuid }]);
  }
}
