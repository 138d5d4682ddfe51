import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { chevronForward, createOutline } from 'ionicons/icons';
import { CLASSES } from '../../services/specifications/defect-classes';
import {
  baseOfScore,
  type ScoreWithBase,
  SpecificationNen2767ScoreService,
} from '../../services/specifications/specification-nen2767-score.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { BuildingPartChoice } from '../building-parts/building-part-choice.service';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { ConditionBadgeComponent } from './condition-badge.component';
import { NenItemConclusionPage } from './nen-item-conclusion.modal';

/** The condition of a building at a glance: of each of its bases, by the weight of the defects. */
@Component({
  selector: 'page-nen2767',
  imports: [CardComponent, ConditionBadgeComponent, IonIcon, NoticeComponent, RecordPageComponent, TranslatePipe],
  templateUrl: './nen2767.page.html',
  styleUrl: './nen2767.page.css',
})
export class NEN2767Page extends SpecificationBasePage {
  /** Undefined until they are read. */
  readonly specificationNen2767Scores = signal<ScoreWithBase[] | undefined>(undefined);
  readonly classes = [CLASSES[0], CLASSES[2], CLASSES[1]];
  readonly icons = { open: chevronForward, edit: createOutline };

  private readonly scoreService = inject(SpecificationNen2767ScoreService);
  private readonly buildingParts = inject(BuildingPartChoice);
  private readonly jobQueue = inject(JobQueueService);
  private readonly router = inject(Router);

  override async initialise(): Promise<void> {
    await super.initialise();
    const specification = this.specification();
    // On a full disk, too, the noted conditions can be read.
    if (specification) await this.attempt(() => this.buildingParts.scoreChosenParts(specification));
    await this.attempt(() => this.loadSpecificationNenItemScores());
  }

  async loadSpecificationNenItemScores(): Promise<void> {
    const specification = this.specification();
    if (!specification) return;
    const ofSpecification = { specification_id: specification.id, deleted_at: null };
    this.specificationNen2767Scores.set(await this.scoreService.findLocalP(ofSpecification, [baseOfScore]));
  }

  async navigateToNemItem({ uuid }: ScoreWithBase): Promise<void> {
    await this.router.navigate(['/specifications/detail', this.specification()!.uuid, 'nen2767', uuid]);
  }

  async showConclusion({ uuid, conclusion }: ScoreWithBase): Promise<void> {
    await this.overlays.open(NenItemConclusionPage, {
      conclusion,
      save: async (conclusion: string | null) => {
        const scoreOnly = { eventParams: { options: { syncNenCards: false } } };
        await this.jobQueue.update(this.scoreService, uuid, { conclusion }, scoreOnly);
        await this.loadSpecificationNenItemScores();
      },
    });
  }
}
