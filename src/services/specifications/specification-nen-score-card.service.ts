import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { sharedUuid } from '../../core/shared-uuid';
import { streamOf } from '../../core/streams';
import type { Nen2767ScoreItem } from '../../data/entities/catalog';
import { type SpecificationNen2767Score, SpecificationNenScoreCard } from '../../data/entities/projects';
import { isSame, noteNothingEdited } from '../../data/local-edits';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { allOf, among, is, joined, live } from '../../data/sql/rules';
import type { WithJoined } from '../common/joined-columns';
import { related } from '../common/joins';
import type { StoreOptions } from '../../sync/store-from-server';
import { BelowSpecificationService } from './below-specification.service';
import { Nen2767ScoreItemService } from './catalog/nen2767-score-item.service';
import { CLASSES, conditionOf, SCORES } from './defect-classes';
import { SpecificationNen2767ScoreService } from './specification-nen2767-score.service';

export type CardWithClassification = SpecificationNenScoreCard & { classification_id: number | null };

const SCORE = 'specification_nen2767_score';
const ITEM = 'nen2767_score_item';

const joins: LeftJoinSpec[] = [
  {
    table: 'specification_nen2767_scores',
    alias: SCORE,
    property: 'uuid',
    joinProperty: 'specification_nen2767_score_uuid',
  },
  related('nen2767_score_items', ITEM, 'nen2767_score_item_id'),
];

/** One defect of a scored base, with its extent at three stages. */
@Injectable({ providedIn: 'root' })
export class SpecificationNenScoreCardService extends BelowSpecificationService<SpecificationNenScoreCard> {
  readonly modelType = SpecificationNenScoreCard;
  readonly tableAlias = 'specification_nen_score_card';
  readonly modelApiPath = 'specification-nen-score-cards';
  override readonly modelStorageKey = 'specification-nen-score-card';
  protected readonly parents = 'scores';
  protected readonly parentColumn = 'specification_nen2767_score_uuid';
  protected override readonly remoteAppends = ['false'];

  private readonly nen2767ScoreItemService = inject(Nen2767ScoreItemService);
  private readonly scoreService = inject(SpecificationNen2767ScoreService);

  getSpecificationNenScoreCards(scoreUuid: string): Observable<CardWithClassification[]> {
    return streamOf(this.findCards(scoreUuid));
  }

  /** Fills a score with a card for every defect that the catalogue knows of its base. */
  async createNenScoreAndNenScoreCards(score: SpecificationNen2767Score): Promise<SpecificationNenScoreCard[]> {
    const items = await this.nen2767ScoreItemService.findLocalP({ base_id: score.base_id, deleted_at: null });
    const toCard = async (item: Nen2767ScoreItem) => ({
      uuid: await sharedUuid(score.uuid, item.id!),
      deleted_at: null,
      specification_nen2767_score_uuid: score.uuid,
      specification_nen2767_score_id: score.id,
      nen2767_score_item_id: item.id!,
      number: item.weight,
      description: item.description,
    });
    return this.upsertLocalP(await Promise.all(items.map(toCard)), noteNothingEdited);
  }

  /** Who graded these on another device may not have known what was graded here: the conditions follow from both. */
  override async storeFromServer(rows: object[], options?: StoreOptions): Promise<SpecificationNenScoreCard[]> {
    const uuids = (rows as { uuid: string }[]).map(({ uuid }) => uuid);
    const before = new Map((await this.findLocalWhereP(allOf(among('uuid', uuids)))).map(card => [card.uuid, card]));
    const stored = await super.storeFromServer(rows, options);
    const graded = stored.filter(card => {
      const old = before.get(card.uuid);
      return old && SCORES.some(name => !isSame(old[name], card[name]));
    });
    for (const [scoreUuid, cards] of Map.groupBy(graded, card => card.specification_nen2767_score_uuid!)) {
      await this.updateConditions(scoreUuid, new Set(cards.map(({ uuid }) => uuid)));
    }
    return stored;
  }

  private async updateConditions(scoreUuid: string, graded: Set<string>): Promise<void> {
    const score = await this.scoreService.findOneLocalP({ uuid: scoreUuid });
    const cards = Map.groupBy(await this.findCards(scoreUuid), ({ classification_id }) => classification_id);
    const conditions = CLASSES.filter(({ value }) => cards.get(value)?.some(({ uuid }) => graded.has(uuid)))
      .map(({ value, column }) => [column, Math.max(...cards.get(value)!.map(conditionOf))] as const)
      .filter(([column, condition]) => score?.[column] !== condition);
    if (conditions.length) await this.scoreService.updateLocal(scoreUuid, Object.fromEntries(conditions));
  }

  private async findCards(scoreUuid: string): Promise<CardWithClassification[]> {
    const rules = allOf(
      is('specification_nen2767_score_uuid', scoreUuid),
      live(),
      joined(SCORE),
      live(SCORE),
      joined(ITEM),
    );
    const cards = await this.findLocalWhereP({ ...rules, orderBy: { sort: 'number' } }, joins);
    return (cards as WithJoined<SpecificationNenScoreCard, typeof ITEM, Nen2767ScoreItem>[]).map(card =>
      Object.assign(card, { classification_id: card.nen2767_score_item_classification_id }),
    );
  }
}
