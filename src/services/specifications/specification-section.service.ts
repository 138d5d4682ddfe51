import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import type { Section } from '../../data/entities/catalog';
import { SpecificationSection } from '../../data/entities/projects';
import { allOf, is, joined, live } from '../../data/sql/rules';
import type { WithJoined } from '../common/joined-columns';
import { related } from '../common/joins';
import { BelowSpecificationService } from './below-specification.service';

export type SelectedSection = WithJoined<SpecificationSection, 'section', Section>;

export interface SelectedSectionsQuery {
  specificationId: number | null;
  sectionGroupId?: number | null;
}

/** The sections of a specification: copies of the catalogue's that the user may rewrite. */
@Injectable({ providedIn: 'root' })
export class SpecificationSectionService extends BelowSpecificationService<SpecificationSection> {
  readonly modelType = SpecificationSection;
  readonly tableAlias = 'specification_section';
  readonly modelApiPath = 'specification-sections';
  override readonly modelStorageKey = 'specification-section';
  override readonly stepColumns = ['weight'];
  protected readonly parents = 'specifications';
  protected readonly parentColumn = 'specification_id';

  getSpecificationSections(specificationId: number): Observable<SpecificationSection[]> {
    const rules = allOf(live(), is('specification_id', specificationId));
    return streamOf(this.findLocalWhereP({ ...rules, orderBy: { sort: 'weight' } }));
  }

  /** Among equal weights a new section is the last, as it will be once the server has given it an id. */
  async getSelectedSectionsP({ specificationId, sectionGroupId }: SelectedSectionsQuery): Promise<SelectedSection[]> {
    const ofGroup = sectionGroupId ? [is('section_group_id', sectionGroupId)] : [];
    const rules = allOf(
      is('specification_id', specificationId),
      live(),
      joined('section'),
      live('section'),
      ...ofGroup,
    );
    const byId = { ...rules, orderBy: { sort: 'specification_section.id IS NULL, id, created_at' } };
    const sections = (await this.findLocalWhereP(byId, [
      related('sections', 'section', 'section_id'),
    ])) as SelectedSection[];
    return sections.sort((a, b) => (a.weight ?? -1) - (b.weight ?? -1));
  }
}
