import { Injectable } from '@angular/core';
import type { Section } from '../../../data/entities/catalog';
import { UserSection } from '../../../data/entities/projects';
import { FavouriteService } from './favourite.service';

@Injectable({ providedIn: 'root' })
export class UserSectionService extends FavouriteService<UserSection> {
  readonly modelType = UserSection;
  readonly tableAlias = 'user_section';
  readonly modelApiPath = 'user-sections';
  override readonly modelStorageKey = 'user-section';
  protected readonly catalogColumn = 'section_id';

  async bookmarkSection(section: Pick<Section, 'id'>): Promise<UserSection> {
    return (await this.toggle(section.id))[0];
  }
}
