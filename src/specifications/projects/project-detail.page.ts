import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { user } from '../../services/common/joins';
import { ProjectService, type ProjectWithValues } from '../../services/specifications/project.service';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent, type ShownField } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { amountText } from './currency-text';

type ShownProject = ProjectWithValues & { user_fullname?: string | null };
type DateColumn = 'painting_start_date' | 'painting_end_date' | 'suggested_repaint_date';

/** All that the device knows of a building project. */
@Component({
  selector: 'page-project-detail',
  imports: [CardComponent, FieldCardComponent, RecordPageComponent, TranslatePipe],
  template: `
    <app-record-page title="projects.detail" backHref="/projects" backText="projects.label" [page]="this">
      @if (project(); as project) {
        <app-field-card [title]="project.name ?? ''" [record]="project" [fields]="header" />
        <app-field-card title="projects.labels.general" [record]="project" [fields]="general" />
        <app-card [title]="'projects.labels.description' | translate">
          <p>{{ project.description || ('projects.message.noDescription' | translate) }}</p>
        </app-card>
        <app-field-card title="projects.labels.address" [record]="project" [fields]="address" />
      }
    </app-record-page>
  `,
  styles: `
    p {
      margin: 0;
      padding: 0 var(--app-space-4) var(--app-space-4);
      white-space: pre-line;
    }
  `,
})
export class ProjectDetailPage extends ShownRecordBase<ShownProject> {
  protected readonly dataSetService = inject(ProjectService);
  protected readonly source = { path: 'uuid', joins: [{ ...user('user', 'owner_id'), columns: ['fullname'] }] };

  readonly project = this.record;

  private readonly dates = inject(DateFormatPipe);
  private readonly paintValue: ShownField<ShownProject> = {
    label: 'projects.form.totalPaintValue',
    value: project => amountText(project.total_paint_value, project.total_paint_value_currency),
  };
  readonly header: ShownField<ShownProject>[] = [
    { label: 'forms.labels.owner', value: 'user_fullname' },
    this.paintValue,
    { label: 'projects.form.paintLifecycle', value: 'paint_lifecycle' },
  ];
  readonly general: ShownField<ShownProject>[] = [
    { label: 'projects.form.primaryBrand', value: 'primary_vh_brand' },
    { label: 'projects.form.status', value: 'status', emptyText: 'common.na' },
    { label: 'projects.form.projectExternalId', value: 'external_id' },
    this.dateField('projects.form.paintingStartDate', 'painting_start_date'),
    this.dateField('projects.form.paintingEndDate', 'painting_end_date'),
    this.dateField('projects.form.suggestedRepaintDate', 'suggested_repaint_date'),
    { label: 'projects.form.industrySector', value: 'industry_sector' },
    { label: 'projects.form.funding', value: 'funding' },
    { label: 'projects.form.paintDevelopment', value: 'paint_development' },
    { label: 'projects.form.salesRegion', value: 'sales_region' },
    { label: 'projects.form.latitude', value: 'lat' },
    { label: 'projects.form.longitude', value: 'lon' },
    {
      label: 'projects.form.grossDevelopmentValue',
      value: project => amountText(project.gross_development_value, project.gross_development_value_currency),
    },
  ];
  readonly address: ShownField<ShownProject>[] = [
    { label: 'projects.form.street', value: 'street' },
    { label: 'projects.form.postalCode', value: 'postalcode' },
    { label: 'projects.form.city', value: 'city' },
    { label: 'projects.form.district', value: 'district' },
    { label: 'projects.form.province', value: 'province' },
    { label: 'projects.form.state', value: 'state' },
    { label: 'projects.form.country', value: 'country', emptyText: 'common.na' },
  ];

  protected override async readRecord(): Promise<ShownProject | null> {
    const project = await super.readRecord();
    return project && firstValueFrom(this.dataSetService.addAdditionalInformation(project));
  }

  private dateField(label: string, column: DateColumn): ShownField<ShownProject> {
    return { label, value: project => this.dates.transform(project[column], 'LL') };
  }
}
