/*
 * Uploads building parts, NEN scores and surfaces of a specification, followed by the records that
 * hang on them. A method sends its own record first, then reads the dependants from the device and
 * sends those, so a failure above stops what is below. A surface may first bring back its building
 * part. Options decide how far the work goes: the scores of a part go up on request, cards and
 * filters unless they are refused.
 */
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { isNetworkFailure } from '../../core/failure';
import type {
  SpecificationBuildingPart,
  SpecificationNen2767Score,
  SpecificationSurface,
} from '../../data/entities/projects';
import type { Attachment } from '../../data/entities/tasks';
import { SpecificationSurfacePhotoService } from '../../services/attachments/specification-surface-photo.service';
import { BuildingPartService } from '../../services/specifications/catalog/building-part.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import { SpecificationNenScoreCardService } from '../../services/specifications/specification-nen-score-card.service';
import { SpecificationNen2767ScoreService } from '../../services/specifications/specification-nen2767-score.service';
import { SpecificationSurfaceFilterService } from '../../services/specifications/surfaces/specification-surface-filter.service';
import { SpecificationSurfacePreTreatmentService } from '../../services/specifications/surfaces/specification-surface-pre-treatment.service';
import { SpecificationSurfaceService } from '../../services/specifications/surfaces/specification-surface.service';
import { findOnServer } from '../../sync/find-on-server';
import { uploadEach } from '../../sync/upload-all';
import type { SingleEntitySyncOptions } from './single-entity-options';

interface BuildingPartOptions extends SingleEntitySyncOptions {
  syncNenScore?: boolean;
  specificationId?: number;
}

interface ScoreOptions extends SingleEntitySyncOptions {
  /**
   * Left out means yes: the cards stay behind only on an explicit `false`.
   */
  syncNenCards?: boolean;
}

interface SurfaceOptions extends SingleEntitySyncOptions {
  syncSpecificationSurfaceFilters?: boolean;
}

/** The parts of a specification with what belongs to them. */
@Injectable({ providedIn: 'root' })
export class SpecificationUploadService {
  private readonly buildingPartService = inject(SpecificationBuildingPartService);
  private readonly catalogParts = inject(BuildingPartService);
  private readonly scoreService = inject(SpecificationNen2767ScoreService);
  private readonly cardService = inject(SpecificationNenScoreCardService);
  private readonly surfaceService = inject(SpecificationSurfaceService);
  private readonly filterService = inject(SpecificationSurfaceFilterService);
  private readonly preTreatmentService = inject(SpecificationSurfacePreTreatmentService);
  private readonly photoService = inject(SpecificationSurfacePhotoService);

  async singleEntitySyncSpecificationBuildingPart(
    buildingPart: SpecificationBuildingPart,
    options: BuildingPartOptions = {},
  ): Promise<void> {
    const { syncNenScore, specificationId } = options;
    await this.buildingPartService.singleEntitySync(buildingPart, options);
    // The id works as a switch here: without one, or with 0, no scores follow. The search below
    // goes by the id on the building part itself.
    if (!syncNenScore || !specificationId) return;
    // Scores are found by `base_id`, which is read from the catalogue part; if the device lacks
    // that part, the work ends with the building part.
    const part = await this.catalogParts.findOneLocalP({ id: buildingPart.building_part_id });
    if (!part) return;
    // The specification may have got another id since the job was queued.
    const ofBase = { base_id: part.base_id, specification_id: buildingPart.specification_id };
    for (const score of await this.scoreService.findLocalP(ofBase)) {
      // Cards are left out: a part with two scores sends the part and the two scores.
      await this.singleEntitySyncSpecificationNenScore(score, { syncNenCards: false });
    }
  }

  async singleEntitySyncSpecificationNenScore(
    score: SpecificationNen2767Score,
    options: ScoreOptions = {},
  ): Promise<void> {
    await this.scoreService.singleEntitySync(score, options);
    if (options.syncNenCards === false) return;
    const cards = await this.cardService.findLocalP({ specification_nen2767_score_uuid: score.uuid });
    for (const card of cards) await this.cardService.singleEntitySync(card);
  }

  async singleEntitySyncSpecificationSurface(
    surface: SpecificationSurface,
    options: SurfaceOptions = {},
  ): Promise<void> {
    const { uuid } = surface;
    // Must come before the surface, which refers to the part by uuid. A deleted surface does not
    // need its part, so that stays as it is.
    if (!surface.deleted_at) await this.keepBuildingPart(surface);
    // The part may have been made anew, with another uuid.
    await this.surfaceService.singleEntitySync((await this.surfaceService.findOneLocalP({ uuid })) ?? surface, options);
    if (options.syncSpecificationSurfaceFilters !== false) {
      const filters = await this.filterService.findLocalP({ specification_surface_uuid: uuid });
      for (const filter of filters) await this.filterService.singleEntitySync(filter);
    }
    // No option holds these back, unlike the filters.
    const chosen = await this.preTreatmentService.getSpecificationSurfacePreTreatmentsP({
      specificationSurfaceUuid: uuid,
    });
    for (const preTreatment of chosen) await this.preTreatmentService.singleEntitySync(preTreatment, options);
    // Known ones come back with their surface, new ones have jobs of their own.
    const ofSurface = this.photoService.getSpecificationSurfacePhotos({ specificationSurfaceUuid: uuid });
    // A photo without `remote_uuid` is left to its own job and would otherwise be sent from two
    // places.
    const known = (await firstValueFrom(ofSurface)).filter(({ remote_uuid }) => remote_uuid);
    const upload = async (photo: Attachment) => void (await this.photoService.singleEntitySync(photo, options));
    // The last argument is true for errors other than a failed connection, so trouble with one
    // photo can be told from a lost network.
    await uploadEach(known, upload, error => !isNetworkFailure(error));
  }

  /** False when the device has none. */
  async restoreSurface(uuid: string): Promise<boolean> {
    // Clearing `deleted_at` before the upload also lets `keepBuildingPart` run, so a part that was
    // deleted as well comes back first.
    const surface = await this.surfaceService.updateLocal(uuid, { deleted_at: null });
    if (surface) await this.singleEntitySyncSpecificationSurface(surface);
    return !!surface;
  }

  /** Another device may have taken the part out meanwhile: what was entered for its surfaces would show nowhere. */
  private async keepBuildingPart(surface: SpecificationSurface): Promise<void> {
    const part = await this.buildingPartService.findOneLocalP({ uuid: surface.specification_building_part_uuid });
    // Three cases: a part missing on the device is left alone; one deleted here is brought back;
    // one still here is written again just when the surface has changes and the server no longer
    // has the part. The server is asked last, so an unchanged surface causes no such request.
    if (!part || !(part.deleted_at || (surface.needsSync() && (await this.isGone(part))))) return;
    const kept = await this.buildingPartService.updateLocal(part.uuid, { deleted_at: null });
    // Awaited, so the part is sent before the surface that needs it.
    if (kept) await this.buildingPartService.singleEntitySync(kept);
  }

  private async isGone({ uuid }: SpecificationBuildingPart): Promise<boolean> {
    // `null` means that the server has no such record. A failed lookup becomes `undefined`, and
    // `undefined === null` is false, so a lost connection does not make the part count as gone.
    return (await findOnServer(this.buildingPartService, { uuid }).catch(() => undefined)) === null;
  }
}
