import { Injectable } from '@angular/core';
import { Nen2767ScoreItem } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

/** The defects that a score can grade, for each base of a building. */
@Injectable({ providedIn: 'root' })
export class Nen2767ScoreItemService extends LocalModelService<Nen2767ScoreItem> {
  readonly modelType = Nen2767ScoreItem;
  readonly tableAlias = 'nen2767_score_item';
}
