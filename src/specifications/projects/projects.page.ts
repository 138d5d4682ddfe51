import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import type { Project } from '../../data/entities/projects';
import { allOf, live } from '../../data/sql/rules';
import { ProjectService, type ProjectWithValues } from '../../services/specifications/project.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import type { ListColumn } from '../../ui/list/list-source';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { CardListPageComponent } from '../card-list/card-list-page.component';
import { TablePreference } from '../card-list/table-preference';
import { currencyText } from './currency-text';

/** The building projects on the device, the latest changed first. */
@Component({
  selector: 'page-projects',
  imports: [CardListPageComponent],
  template: `
    <app-card-list-page
      [list]="this"
      [preference]="preference"
      title="projects.label"
      [columns]="columns"
      [cardFields]="cardFields"
      emptyText="projects.message.info.noData"
      loadingText="projects.message.info.loadingMore"
      (picked)="navigateToProject($event)"
    />
  `,
})
export class ProjectsPage extends SearchListBase<Project, ProjectWithValues> {
  readonly preference = new TablePreference('projects');

  private readonly dates = inject(DateFormatPipe);
  readonly columns: ListColumn<ProjectWithValues>[] = [
    { title: 'projects.form.name', value: 'name', width: 3 },
    { title: 'forms.labels.id', value: 'id', width: 2 },
    { title: 'forms.labels.owner', value: ({ owner }) => owner?.fullname, width: 2 },
    { title: 'projects.form.status', value: 'status', width: 2 },
    { title: 'projects.form.country', value: 'country', width: 2 },
  ];
  readonly cardFields: ListColumn<ProjectWithValues>[] = [
    { title: 'forms.labels.owner', value: ({ owner }) => owner?.fullname },
    { title: 'projects.form.status', value: 'status' },
    { title: 'projects.form.country', value: 'country' },
    {
      title: 'projects.form.totalPaintValue',
      value: project => currencyText(project.total_paint_value, project.total_paint_value_currency),
    },
    { title: 'projects.form.paintingDate', value: project => this.day(project.painting_start_date) },
    { title: 'forms.labels.createdAt', value: project => this.day(project.created_at) },
  ];

  protected readonly dataSetService = inject(ProjectService);
  private readonly router = inject(Router);
  override dataSetLimit = 6;
  override whereQuery = { ...allOf(live()), orderBy: { sort: 'updated_at', order: 'DESC' as const } };

  override updatePageContent(): void {}

  async navigateToProject({ uuid }: Project): Promise<void> {
    await this.router.navigate(['/projects/detail', uuid]);
  }

  private day(date: string | null): string | null {
    return date && this.dates.transform(date, 'LL');
  }

  protected override async prepareRows(rows: ProjectWithValues[]): Promise<ProjectWithValues[]> {
    return Promise.all(rows.map(row => firstValueFrom(this.dataSetService.addAdditionalInformation(row))));
  }
}
