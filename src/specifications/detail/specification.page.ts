import { Component } from '@angular/core';
import type { ShownSpecification } from '../../services/specifications/specification-joins';
import { FieldCardComponent, type ShownField } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { SpecificationBasePage } from '../tabs/specification-base.page';

/** What the specification is about. */
@Component({
  selector: 'page-specification',
  imports: [FieldCardComponent, RecordPageComponent],
  template: `
    <app-record-page
      title="specifications.tabs.detail"
      backHref="/specifications/specifications"
      backText="specifications.label"
      [page]="this"
    >
      @if (specification(); as specification) {
        <app-field-card title="specifications.labels.projectAddress" [record]="specification" [fields]="address" />
      }
    </app-record-page>
  `,
})
export class SpecificationPage extends SpecificationBasePage {
  readonly address: ShownField<ShownSpecification>[] = [
    { label: 'projects.form.street', value: 'project_street' },
    { label: 'projects.form.city', value: 'project_city' },
    { label: 'projects.form.province', value: 'project_province' },
    { label: 'projects.form.country', value: 'project_country_value' },
    { label: 'projects.form.postalCode', value: 'project_postalcode' },
    { label: 'projects.form.district', value: 'project_district' },
    { label: 'projects.form.state', value: 'project_state' },
  ];
}
