import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { parseJson } from '../../../core/json';
import { streamOf } from '../../../core/streams';
import { Section } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';
import { uniqueBy } from '../../common/included';
import { SectionGroupService } from './section-group.service';
import { textOfHtml, withoutHyphen } from './section-text';

/** The group of every system set that holds its standard comments. */
const COMMENTS = 'RM';

type Offered = Pick<Section, 'id' | 'section_group_id' | 'code' | 'name' | 'related_id' | 'sort_order'>;

/** There may be thousands: as one text they arrive many times sooner than as rows. */
const OFFERED = `
  SELECT json_group_array(json_object(
    'id', id, 'section_group_id', section_group_id, 'code', code, 'name', name, 'related_id', related_id,
    'sort_order', sort_order)) AS found
  FROM sections WHERE deleted_at IS NULL AND active = 1 AND id IN (
    SELECT section_id FROM building_part_section
    WHERE deleted_at IS NULL AND building_part_id IN (SELECT value FROM json_each(?)))`;

/** Standard texts that a specification can take over. */
@Injectable({ providedIn: 'root' })
export class SectionService extends LocalModelService<Section> {
  readonly modelType = Section;
  readonly tableAlias = 'section';

  private readonly sectionGroupService = inject(SectionGroupService);

  getUniqueSectionsByBuildingPartIds(
    buildingPartIds: (number | null)[],
    search: string | null = null,
  ): Observable<Section[]> {
    return streamOf(this.findOffered(buildingPartIds, search));
  }

  /** An offered section with its text. */
  async readOfferedP({ id }: Pick<Section, 'id'>): Promise<Section> {
    return this.removeSectionNameHyphens((await this.findOneLocalP({ id }))!);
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
    const [{ found }] = await this.databaseService.getConnection().query(OFFERED, [JSON.stringify(buildingPartIds)]);
    const sections = parseJson<Offered[]>(found, []);
    const term = search?.toLowerCase() ?? '';
    const isFound = ({ name, code }: Offered) => [name, code].some(text => text?.toLowerCase().includes(term));
    const unique = uniqueBy(term ? sections.filter(isFound) : sections, 'code');
    return this.convertObjectsIntoT(unique).map(section => this.removeSectionNameHyphens(section));
  }

  private async findComments(systemSetId: number): Promise<string[]> {
    const ofSet = { system_set_id: systemSetId, deleted_at: null };
    const group = await this.sectionGroupService.findOneLocalP({ ...ofSet, code: COMMENTS });
    if (!group) return [];
    const sections = await this.findLocalP({ ...ofSet, section_group_id: group.id });
    return sections.map(({ description }) => this.stripHtmlTagsAndEntities(description));
  }
}
