import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import { Section } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';
import type { Rule } from '../../../data/sql/rule-query';
import { allOf, among, anyOf, is, live, where } from '../../../data/sql/rules';
import { uniqueBy } from '../../common/included';
import { BuildingPartSectionService } from './building-part-section.service';
import { SectionGroupService } from './section-group.service';
import { textOfHtml, withoutHyphen } from './section-text';

/** The group of every system set that holds its standard comments. */
const COMMENTS = 'RM';

const OFFERED_COLUMNS = [
  'id',
  'uuid',
  'system_set_id',
  'section_group_id',
  'code',
  'name',
  'description',
  'related_id',
  'sort_order',
];

/** Standard texts that a specification can take over. */
@Injectable({ providedIn: 'root' })
export class SectionService extends LocalModelService<Section> {
  readonly modelType = Section;
  readonly tableAlias = 'section';

  private readonly bpSectionService = inject(BuildingPartSectionService);
  private readonly sectionGroupService = inject(SectionGroupService);

  getUniqueSectionsByBuildingPartIds(
    buildingPartIds: (number | null)[],
    search: string | null = null,
  ): Observable<Section[]> {
    return streamOf(this.findOffered(buildingPartIds, search));
  }

  getAvailableComments(systemSetId: number): Observable<string[]> {
    return streamOf(this.findComments(systemSetId));
  }

  removeSectionNameHyphens(section: Section): Section {
    section.name = withoutHyphen(section.name);
    section.description = withoutHyphen(section.description);
    return section;
  }

  stripHtmlTagsAndEntities(html: string | null | undefined): string {
    return textOfHtml(html);
  }

  private async findOffered(buildingPartIds: (number | null)[], search: string | null): Promise<Section[]> {
    const links = await this.bpSectionService.findLocalWhereP({
      ...allOf(live(), among('building_part_id', buildingPartIds)),
      selection: ['section_id'],
      groupBy: 'section_id',
    });
    const contains = (property: string): Rule => where(property, 'like', `%${search}%`);
    const ids = links.map(link => link.section_id);
    const sections = await this.findLocalWhereP({
      ...allOf(
        live(),
        among('id', ids),
        is('active', 1),
        ...(search ? [anyOf(contains('name'), contains('code'))] : []),
      ),
      selection: OFFERED_COLUMNS,
    });
    return uniqueBy(sections, 'code').map(section => this.removeSectionNameHyphens(section));
  }

  private async findComments(systemSetId: number): Promise<string[]> {
    const ofSet = { system_set_id: systemSetId, deleted_at: null };
    const group = await this.sectionGroupService.findOneLocalP({ ...ofSet, code: COMMENTS });
    if (!group) return [];
    const sections = await this.findLocalP({ ...ofSet, section_group_id: group.id });
    return sections.map(({ description }) => this.stripHtmlTagsAndEntities(description));
  }
}
