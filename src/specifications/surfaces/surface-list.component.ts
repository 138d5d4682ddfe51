import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, TemplateRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { SpecificationSurface } from '../../data/entities/projects';
import type { BuildingPartWithSurfaces } from '../../services/specifications/surfaces/specification-surface.service';
import { ListEndComponent } from '../../ui/list/list-end.component';
import type { ListSource } from '../../ui/list/list-source';

/**
 * The building parts of a specification, each with its surfaces, as a template draws them: `<ng-template let-surface>`. A
 * second one, `<ng-template #action let-part>`, holds what stands beside the name of a part. Surfaces stand side by side
 * where they are given a `--app-surface-width`.
 */
@Component({
  selector: 'app-surface-list',
  imports: [ListEndComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './surface-list.component.html',
  styleUrl: './surface-list.component.css',
})
export class SurfaceListComponent<S extends SpecificationSurface = SpecificationSurface> {
  /** `new MemoryList(() => surfaceService.getSpecificationBuildingPartSurfacesP(specification.id), …)`. */
  readonly list = input.required<ListSource<BuildingPartWithSurfaces>>();
  /** Translation key. */
  readonly emptyText = input.required<string>();
  protected readonly surfaceTemplate =
    contentChild.required<TemplateRef<{ $implicit: S; part: BuildingPartWithSurfaces }>>(TemplateRef);
  protected readonly actionTemplate = contentChild<string, TemplateRef<{ $implicit: BuildingPartWithSurfaces }>>(
    'action',
    { read: TemplateRef },
  );
}
