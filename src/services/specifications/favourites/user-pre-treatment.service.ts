import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import type { PreTreatment } from '../../../data/entities/catalog';
import { UserPreTreatment } from '../../../data/entities/projects';
import { FavouriteService } from './favourite.service';

@Injectable({ providedIn: 'root' })
export class UserPreTreatmentService extends FavouriteService<UserPreTreatment> {
  readonly modelType = UserPreTreatment;
  readonly tableAlias = 'user_pre_treatment';
  readonly modelApiPath = 'user-pre-treatments';
  override readonly modelStorageKey = 'user-pre-treatment';
  protected readonly catalogColumn = 'pre_treatment_id';

  bookmarkPreTreatment(preTreatment: Pick<PreTreatment, 'id'>): Observable<UserPreTreatment> {
    return streamOf(this.toggle(preTreatment.id).then(([mark]) => mark));
  }
}
