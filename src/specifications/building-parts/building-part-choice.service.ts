import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { sharedUuid } from '../../core/shared-uuid';
import type { BuildingPart } from '../../data/entities/catalog';
import type { Specification, SpecificationNen2767Score } from '../../data/entities/projects';
import { Country } from '../../data/entities/system';
import { noteNothingEdited } from '../../data/local-edits';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { SpecificationNen2767ScoreService } from '../../services/specifications/specification-nen2767-score.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { CurrentUser } from '../../services/users/current-user';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { UploadStep } from '../../sync/job-queue/upload-step';

/** Adds building parts to a specification and takes them out, with what hangs on them. */
@Injectable({ providedIn: 'root' })
export class BuildingPartChoice {
  private readonly links = inject(SpecificationBuildingPartService);
  private readonly scores = inject(SpecificationNen2767ScoreService);
  private readonly surfaces = inject(SpecificationSurfaceService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly currentUser = inject(CurrentUser);

  async add(specification: Specification, { id, base_id }: BuildingPart): Promise<void> {
    const specificationId = specification.id!;
    await this.jobQueue.together(async step => {
      const known = await this.find(step, specificationId, id);
      if (known && !known.deleted_at) return;
      const syncNenScore = !!(await this.addScore(step, specification, base_id));
      const overrides = { eventParams: { options: { syncNenScore, specificationId } } };
      if (known) {
        await step.update(this.links, known.uuid, { deleted_at: null }, overrides);
        // Its old surfaces were to be deleted on the server with it.
        const surfaces = await step.join(this.surfaces).findLocalP({ specification_building_part_uuid: known.uuid });
        for (const surface of surfaces) await step.upload(surface);
        return;
      }
      const { owner_id } = specification;
      const uuid = await sharedUuid(specification.uuid, 'building part', id!);
      const link = {
        uuid,
        specification_id: specificationId,
        building_part_id: id!,
        owner_id,
        created_by_id: owner_id,
      };
      await step.create(this.links, link, overrides);
    });
  }

  async remove(specification: Specification, { id }: BuildingPart): Promise<void> {
    await this.jobQueue.together(async step => {
      // Older versions of the app made one on each device that added the part.
      const links = step.join(this.links);
      const chosen = { specification_id: specification.id!, building_part_id: id, deleted_at: null };
      for (const link of await links.findLocalP(chosen)) await step.remove(this.links, link);
    });
  }

  /** For a specification whose parts were chosen before their condition was asked for. */
  async scoreChosenParts(specification: Specification): Promise<void> {
    if (!(await this.scores.readParents()).has(specification.id)) return;
    const parts = await firstValueFrom(this.links.getBuildingParts(specification.id!));
    await this.jobQueue.together(async step => {
      for (const { base_id } of parts) {
        const score = await this.addScore(step, specification, base_id);
        if (score) await step.upload(score);
      }
    });
  }

  /** The condition is noted once for each base, however many of its parts are chosen. */
  private async addScore(
    step: UploadStep,
    specification: Specification,
    baseId: number | null,
  ): Promise<SpecificationNen2767Score | undefined> {
    const isScored = specification.hasNen && this.currentUser.user()?.country_id !== Country.UNITED_KINGDOM;
    if (!isScored || !baseId) return undefined;
    const scores = step.join(this.scores);
    const score = { base_id: baseId, specification_id: specification.id! };
    if (await scores.findOneLocalP({ ...score, deleted_at: null })) return undefined;
    const uuid = await sharedUuid(specification.uuid, baseId);
    return (await scores.upsertLocalP([{ ...score, uuid, deleted_at: null }], noteNothingEdited))[0];
  }

  private find(step: UploadStep, specification_id: number, building_part_id: number | null) {
    return step.join(this.links).findOneLocalP({ specification_id, building_part_id });
  }
}
