import { Component, inject, signal, type WritableSignal } from '@angular/core';
import { IonItem, IonToggle } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import type { Specification, SpecificationSurface } from '../../data/entities/projects';
import type { Writable } from '../../data/local-model.service';
import {
  type BuildingPartWithSurfaces,
  SpecificationSurfaceService,
} from '../../services/specifications/surfaces/specification-surface.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { EditButtonComponent } from '../../ui/form/edit-button.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { MemoryList } from '../../ui/list/memory-list';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { SurfaceListComponent } from '../surfaces/surface-list.component';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { type Codes, type Period, readCodes, writeCodes, yearsOf } from './scheme';
import { SchemeYearsComponent } from './scheme-years.component';

const DEFAULT_YEARS = 20;
const MOST_YEARS = 30;
const START_YEARS = 5;
const COLUMNS = ['maintenance_years', 'alternative_maintenance_years'] as const;

interface Scheme {
  column: (typeof COLUMNS)[number];
  codes: WritableSignal<Codes | null>;
  asRead: Codes | null;
  /** The period for which they were read. */
  read: Period;
}
type SurfaceWithSchemes = SpecificationSurface & { schemes: Scheme[] };

const asChoices = (values: number[]) => values.map(value => ({ value, text: String(value) }));

function changedSchemes(schemes: Scheme[], chosen: Period, hasMoved: boolean): Writable<SpecificationSurface> {
  const changed = schemes.filter(({ codes, asRead }) => asRead && (hasMoved || codes() !== asRead));
  return Object.fromEntries(changed.map(({ column, codes, read }) => [column, writeCodes(codes()!, read, chosen)]));
}

/** What is due on each surface in which year: the schemes of its painting systems. */
@Component({
  selector: 'page-maintenance-scheme',
  imports: [
    CardComponent,
    EditButtonComponent,
    FormModeDirective,
    IonItem,
    IonToggle,
    RecordPageComponent,
    SchemeYearsComponent,
    SelectFieldComponent,
    SurfaceListComponent,
    TranslatePipe,
  ],
  templateUrl: './maintenance-scheme.page.html',
  styleUrls: ['./maintenance-scheme.page.css', './scheme-codes.css'],
})
export class MaintenanceSchemePage extends SpecificationBasePage {
  readonly showAlternative = signal(false);
  readonly period = signal<Period>({ startYear: 0, numberOfYears: DEFAULT_YEARS });
  readonly startYears = signal<{ value: number; text: string }[]>([]);
  readonly codes = ['A', 'C', 'H'];
  readonly maintenanceYears = asChoices(Array.from({ length: MOST_YEARS }, (_, at) => at + 1));
  readonly list = new MemoryList<BuildingPartWithSurfaces>(
    () => this.loadMaintenanceScheme(),
    part => part.building_part_name ?? '',
    1,
  );

  private storedPeriod = this.period();
  private readonly surfaceService = inject(SpecificationSurfaceService);
  private readonly jobQueue = inject(JobQueueService);

  constructor() {
    super();
    askBeforeLosing(() => this.edited());
  }

  /** What is being edited stays. */
  override async initialise(): Promise<void> {
    if (this.editableMode()) return;
    await super.initialise();
    const { maintenance_start_year, maintenance_number_of_years } = this.specification() ?? {};
    const startYear = maintenance_start_year || dayjs(Date.now()).year();
    this.choose({ startYear, numberOfYears: maintenance_number_of_years || DEFAULT_YEARS });
    this.storedPeriod = this.period();
    this.startYears.set(asChoices(yearsOf({ startYear, numberOfYears: START_YEARS - 1 })));
    await this.list.reload();
  }

  /** A sync may have brought other codes since they were read. */
  async edit(): Promise<void> {
    await this.initialise();
    this.editableMode.set(true);
  }

  choose(changes: Partial<Period>): void {
    this.period.update(period => ({ ...period, ...changes }));
  }

  async save(): Promise<void> {
    await this.perform(async () => {
      await this.store();
      this.storedPeriod = this.period();
      await this.list.reload();
      this.editableMode.set(false);
      this.utility.presentI18nToast('maintenanceScheme.message.info.savedSucceed', 'success');
    });
  }

  private async loadMaintenanceScheme(): Promise<BuildingPartWithSurfaces[]> {
    const id = this.specification()?.id ?? null;
    const parts = await this.surfaceService.getSpecificationBuildingPartSurfacesP(id);
    for (const surface of parts.flatMap(({ surfaces }) => surfaces)) {
      const schemes = COLUMNS.map((column): Scheme => {
        const asRead = readCodes(surface[column]);
        return { column, codes: signal(asRead), asRead, read: this.storedPeriod };
      });
      Object.assign(surface, { schemes });
    }
    return parts;
  }

  /** What the user has changed of the specification and of its surfaces. */
  private edited() {
    const [chosen, stored] = [this.period(), this.storedPeriod];
    const ofSpecification: Writable<Specification> = {
      ...(chosen.startYear !== stored.startYear && { maintenance_start_year: chosen.startYear }),
      ...(chosen.numberOfYears !== stored.numberOfYears && { maintenance_number_of_years: chosen.numberOfYears }),
    };
    const hasMoved = Object.keys(ofSpecification).length > 0;
    const ofSurfaces = (this.list.rows() ?? [])
      .flatMap(part => part.surfaces as SurfaceWithSchemes[])
      .map(({ uuid, schemes }) => ({ uuid, ...changedSchemes(schemes, chosen, hasMoved) }))
      .filter(changes => Object.keys(changes).length > 1);
    return { ofSpecification, hasMoved, ofSurfaces };
  }

  private async store(): Promise<void> {
    const { ofSpecification, hasMoved, ofSurfaces } = this.edited();
    const { uuid } = this.specification()!;
    if (hasMoved) await this.specificationService.findOrFetch(uuid);
    await this.jobQueue.together(async step => {
      if (hasMoved) await step.update(this.specificationService, uuid, ofSpecification);
      await step.updateKnown(this.surfaceService, ofSurfaces);
    });
  }
}
