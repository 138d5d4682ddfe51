import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonIcon, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { Translator } from '../../core/translator';
import { Nen2767Classification } from '../../data/entities/catalog';
import { CLASSES, conditionOf } from '../../services/specifications/defect-classes';
import {
  type CardWithClassification,
  SpecificationNenScoreCardService,
} from '../../services/specifications/specification-nen-score-card.service';
import {
  baseOfScore,
  type ScoreWithBase,
  SpecificationNen2767ScoreService,
} from '../../services/specifications/specification-nen2767-score.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { EditPageBase } from '../../ui/base/edit-page-base';
import { RecordDraft } from '../../ui/base/record-draft';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { TabBarComponent } from '../../ui/header/tab-bar.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import type { Choice } from '../../ui/overlay/overlays.service';
import { amountOf, EXTENTS, extentOf, type Stage, STAGES } from './condition';
import { ConditionBadgeComponent } from './condition-badge.component';

type Conditions = Record<(typeof CLASSES)[number]['column'], number>;

/** Grades the defects of one base of a building: how far each extends, at three stages. */
@Component({
  selector: 'page-nen-item-detail',
  imports: [
    CardComponent,
    ConditionBadgeComponent,
    IonIcon,
    NoticeComponent,
    RecordPageComponent,
    SelectFieldComponent,
    TabBarComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './nen-item-detail.page.html',
  styleUrl: './nen-item-detail.page.css',
  host: { '(window:resize)': 'redraw()' },
})
export class NenItemDetailPage extends EditPageBase<ScoreWithBase> {
  protected readonly dataSetService = inject(SpecificationNen2767ScoreService);
  protected override readonly source = { path: 'nenItemUuid', joins: [baseOfScore] };
  protected readonly messages = {};

  readonly segment = signal<Nen2767Classification>(Nen2767Classification.MINOR);
  readonly conditions = signal<Conditions>({ minor: 0, major: 0, serious: 0 });
  readonly segments = computed(() =>
    CLASSES.map(({ column, ...tab }) => ({ ...tab, count: this.conditions()[column] })),
  );
  readonly shownCards = computed(() => this.cardsOf(this.segment()));
  /** On phones one card at a time shows its stages. */
  readonly opened = signal<CardWithClassification | null>(null);
  readonly extents = signal<Choice<string>[]>([]);
  readonly stages = STAGES;
  readonly icons = { open: chevronDown, close: chevronUp };

  private readonly cards = signal<RecordDraft<CardWithClassification>[]>([]);
  private readonly cardService = inject(SpecificationNenScoreCardService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly navigation = inject(NavController);
  private readonly translator = inject(Translator);
  private readonly address = inject(ActivatedRoute).snapshot.paramMap;
  readonly overviewHref = `/specifications/detail/${this.address.get('uuid')}/nen2767`;

  constructor() {
    super();
    this.editableMode.set(true);
  }

  toggleInfo(card: CardWithClassification): void {
    this.opened.update(opened => (opened === card ? null : card));
  }

  onSelectScore(card: CardWithClassification, stage: Stage, extent: string): void {
    const classification = this.segment();
    card[stage.key] = extent;
    card[stage.score] = amountOf(extent, classification, stage);
    const { column } = CLASSES.find(({ value }) => value === classification)!;
    const condition = Math.max(...this.cardsOf(classification).map(conditionOf));
    this.record![column] = condition;
    this.conditions.update(conditions => ({ ...conditions, [column]: condition }));
  }

  protected override async readRecord(): Promise<ScoreWithBase | null> {
    const score = await super.readRecord();
    if (!score) return null;
    const { minor, major, serious } = score;
    this.conditions.set({ minor: minor ?? 0, major: major ?? 0, serious: serious ?? 0 });
    this.extents.set(
      await Promise.all(EXTENTS.map(async value => ({ value, text: await this.translator.translate(value) }))),
    );
    const drafts = (await this.readCards(score)).map(card => new RecordDraft(card));
    for (const { record: card } of drafts) {
      for (const stage of STAGES) card[stage.key] = extentOf(card, card.classification_id!, stage);
    }
    this.cards.set(drafts);
    return score;
  }

  protected override entered(): unknown {
    return [super.entered(), this.cards().map(({ record }) => record)];
  }

  /** The work is done: the overview shows the conditions. */
  protected override async storeDraft(draft: RecordDraft<ScoreWithBase>): Promise<void> {
    const columns = this.cardService.getTableColumns();
    const cards = this.cards()
      .map(card => ({ uuid: card.record.uuid, ...card.changes(columns) }))
      .filter(changes => Object.keys(changes).length > 1);
    const changes = {
      ...draft.changes(this.dataSetService.getTableColumns()),
      ...(await this.conditionsWith(draft.record, cards)),
    };
    await this.jobQueue.together(async step => {
      // Its upload takes the cards along.
      await step.update(this.dataSetService, draft.record.uuid, changes);
      if (cards.length) await step.create(this.cardService, cards);
    });
    this.input.isStored();
    await this.navigation.navigateBack(this.overviewHref);
  }

  /** A sync may have brought worse defects since the page was opened. */
  private async conditionsWith(score: ScoreWithBase, edited: object[]): Promise<Partial<Conditions>> {
    const byUuid = new Map(edited.map(card => [(card as CardWithClassification).uuid, card]));
    const cards = (await this.readCards(score)).map(card => Object.assign(card, byUuid.get(card.uuid)));
    const graded = cards.filter(card => STAGES.some(({ score }) => score in (byUuid.get(card.uuid) ?? {})));
    const classes = CLASSES.filter(({ value }) => graded.some(card => card.classification_id === value));
    return Object.fromEntries(
      classes.map(({ value, column }) => [
        column,
        Math.max(...cards.filter(card => card.classification_id === value).map(conditionOf)),
      ]),
    );
  }

  /** A score that is opened for the first time gets its cards. */
  private async readCards(score: ScoreWithBase): Promise<CardWithClassification[]> {
    const read = () => firstValueFrom(this.cardService.getSpecificationNenScoreCards(score.uuid));
    const cards = await read();
    if (cards.length || !(await this.cardService.createNenScoreAndNenScoreCards(score)).length) return cards;
    return read();
  }

  private cardsOf(classification: Nen2767Classification): CardWithClassification[] {
    return this.cards()
      .map(({ record }) => record)
      .filter(({ classification_id }) => classification_id === classification);
  }
}
