/*
 * Shows one case without any editing of its own. The class hands its base a service, the query
 * parameter that carries the case and the joins to read it with, and groups the remaining values
 * into lists of label and column for the field cards. Those columns are the joined texts, not the
 * keys that the case itself stores.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { caseJoins } from '../../services/crm/case-joins';
import { CaseService } from '../../services/crm/case.service';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent, type ShownField } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import type { ShownCase } from './case-columns';

/** What a customer complains about, and who deals with it. */
@Component({
  selector: 'page-case-detail',
  imports: [CardComponent, FieldCardComponent, RecordPageComponent, ShownValueComponent, TranslatePipe],
  templateUrl: './case-detail.page.html',
  styles: '.wide { grid-column: 1 / -1; }',
})
export class CaseDetailPage extends ShownRecordBase<ShownCase> {
  protected readonly dataSetService = inject(CaseService);
  /**
   * The name has to match the query parameter of whoever opens the page, as in
   * `?case={"uuid":"k1"}`.
   */
  protected readonly source = { param: 'case', joins: caseJoins };

  /**
   * Without the joins these columns would be absent: the case keeps the uuid of each symptom in
   * `symptom_level_1_sid` and so on.
   */
  readonly symptomFields: ShownField<ShownCase>[] = [
    { label: 'cases.form.symptomL1', value: 'symptom_level_1_value' },
    { label: 'cases.form.symptomL2', value: 'symptom_level_2_value' },
    { label: 'cases.form.symptomL3', value: 'symptom_level_3_value' },
  ];
  readonly peopleFields: ShownField<ShownCase>[] = [
    { label: 'cases.form.owner', value: 'owner_fullname' },
    { label: 'cases.form.reporter', value: 'reporter_fullname' },
    { label: 'cases.form.assignee', value: 'assigned_user_fullname' },
  ];
  readonly contactFields: ShownField<ShownCase>[] = [
    { label: 'cases.form.account', value: 'account_name' },
    { label: 'cases.form.address', value: 'address_address' },
  ];
}
