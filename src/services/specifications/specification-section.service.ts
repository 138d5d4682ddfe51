import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import type { Section } from '../../data/entities/catalog';
import { SpecificationSection } from '../../data/entities/projects';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, is, joined, live } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import type { WithJoined } from '../common/joined-columns';
import { related } from '../common/joins';
import { SpecificationService } from './specification.service';

export type SelectedSection = WithJoined<SpecificationSection, 'section', Section>;

export interface SelectedSectionsQuery {
  specificationId: number | null;
  sectionGroupId?: number | null;
}

/** The sections of a specification: copies of the catalogue's that the user may rewrite. */
@Injectable({ providedIn: 'root' })
export class SpecificationSectionService extends RemoteModelService<SpecificationSection> {
  readonly modelType = SpecificationSection;
  readonly tableAlias = 'specification_section';
  readonly modelApiPath = 'specification-sections';
  override readonly modelStorageKey = 'specification-section';

  private readonly specificationService = inject(SpecificationService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const ids = await this.specificationService.findOpenIds();
    return { query: all(isIn('specification_id', 'integer', ids), changedSince(since)) };
  }

  getSpecificationSections(specificationId: number): Observable<SpecificationSection[]> {
    const rules = allOf(live(), is('specification_id', specificationId));
    return this.findLocalWhere({ ...rules, orderBy: { sort: 'weight' } });
  }

  getSelectedSections(query: SelectedSectionsQuery): Observable<SelectedSection[]> {
    return streamOf(this.getSelectedSectionsP(query));
  }

  async getSelectedSectionsP({ specificationId, sectionGroupId }: SelectedSectionsQuery): Promise<SelectedSection[]> {
    const ofGroup = sectionGroupId ? [is('section_group_id', sectionGroupId)] : [];
    const rules = allOf(
      is('specification_id', specificationId),
      live(),
      joined('section'),
      live('section'),
      ...ofGroup,
    );
    const byId = { ...rules, orderBy: { sort: 'id' } };
    const sections = (await this.findLocalWhereP(byId, [
      related('sections', 'section', 'section_id'),
    ])) as SelectedSection[];
    return sections.sort((a, b) => (a.weight ?? -1) - (b.weight ?? -1));
  }
}
