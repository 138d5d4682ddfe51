import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import type { User } from '../../data/entities/accounts';
import { Project } from '../../data/entities/projects';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, isIn } from '../../sync/remote-queries';
import { StdListService } from '../standard-lists/std-list.service';
import { UserService } from '../users/user.service';
import { SpecificationService } from './specification.service';

/** What a list shows of a coded column: the name of the value, its column and its standard list. */
const codedValues = [
  ['country', 'country_id', 'SelectionCountries'],
  ['status', 'status_id', 'SelectionProjectStatus'],
  ['sales_region', 'region_of_sales_id', 'SelectionProjectRegionOfSales'],
  ['paint_lifecycle', 'paint_lifecycle_id', 'SelectionProjectPaintLifecycle'],
  ['funding', 'funding_id', 'SelectionProjectFunding'],
  ['industry_sector', 'industry_sector_id', 'SelectionProjectIndustrySector'],
  ['primary_vh_brand', 'primary_vh_brand_id', 'SelectionPrimaryVhBrands'],
  ['gross_development_value_currency', 'gross_development_value_currency_id', 'SelectionCurrencies'],
] as const;

export type ProjectWithValues = Project &
  Partial<Record<(typeof codedValues)[number][0], string | null>> & { owner?: User | null };

/** The building projects that the user's open specifications belong to. */
@Injectable({ providedIn: 'root' })
export class ProjectService extends RemoteModelService<Project> {
  readonly modelType = Project;
  readonly tableAlias = 'project';
  readonly modelApiPath: string = 'mobile-app/projects';
  override readonly modelStorageKey: string = 'projects';
  override readonly minTimeBetweenSync = 300;

  private readonly specificationService = inject(SpecificationService);
  private readonly stdListService = inject(StdListService);
  private readonly userService = inject(UserService);

  /** Always the whole selection: a specification may have come to an old project. */
  override async getRemoteParams(_since: string): Promise<RemoteFindParams> {
    const specifications = await this.specificationService.findLocalP();
    const ids = new Set(specifications.map(({ project_id }) => project_id));
    return { query: all(isIn('id', 'integer', [...ids])), appends: ['false'] };
  }

  /** A specification may have come since the last download, which need not be long ago. */
  override async synchroniseOneWayP(): Promise<void> {
    if (await this.isIncomplete()) await this.removeLatestSyncDate();
    await super.synchroniseOneWayP();
  }

  protected async isIncomplete(): Promise<boolean> {
    const ids = new Set((await this.specificationService.findLocalP()).map(({ project_id }) => project_id));
    return (await this.countWhereP(allOf(among('id', [...ids])))) < ids.size;
  }

  override addAdditionalInformation(project: Project): Observable<ProjectWithValues> {
    return streamOf(this.attachValues(project));
  }

  private async attachValues(project: Project): Promise<ProjectWithValues> {
    const ids = codedValues.map(([, column]) => project[column]);
    const items = await this.stdListService.findLocalWhereP(allOf(among('id', ids)));
    const valueOf = (id: number | null, list: string) =>
      items.find(item => item.type === list && item.id === id)?.value || null;
    const values = codedValues.map(([name, column, list]) => [name, valueOf(project[column], list)]);
    const owner = project.owner_id
      ? await this.userService.findOneLocalP({ id: project.owner_id, deleted_at: null })
      : null;
    return Object.assign(project, Object.fromEntries(values), { owner });
  }
}
