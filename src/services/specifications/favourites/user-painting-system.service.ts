import { Injectable } from '@angular/core';
import type { PaintingSystem } from '../../../data/entities/catalog';
import { UserPaintingSystem } from '../../../data/entities/projects';
import { FavouriteService } from './favourite.service';

@Injectable({ providedIn: 'root' })
export class UserPaintingSystemService extends FavouriteService<UserPaintingSystem> {
  readonly modelType = UserPaintingSystem;
  readonly tableAlias = 'user_painting_system';
  readonly modelApiPath = 'user-painting-systems';
  override readonly modelStorageKey = 'user-painting-system';
  protected readonly catalogColumn = 'painting_system_id';

  async bookmarkPaintingSystem(paintingSystem: Pick<PaintingSystem, 'id'>): Promise<UserPaintingSystem> {
    return (await this.toggle(paintingSystem.id))[0];
  }
}
