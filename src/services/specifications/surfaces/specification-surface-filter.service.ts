import { Injectable } from '@angular/core';
import { SpecificationSurfaceFilter } from '../../../data/entities/projects';
import { BelowSpecificationService } from '../below-specification.service';

/** The filter options under which a surface's painting system was chosen. */
@Injectable({ providedIn: 'root' })
export class SpecificationSurfaceFilterService extends BelowSpecificationService<SpecificationSurfaceFilter> {
  readonly modelType = SpecificationSurfaceFilter;
  readonly tableAlias = 'specification_surface_filter';
  readonly modelApiPath = 'specification-surface-filters';
  override readonly modelStorageKey = 'specification-surface-filter';
  protected readonly parents = 'surfaces';
  protected readonly parentColumn = 'specification_surface_uuid';
}
