import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { businessOutline, sync } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { SyncType } from '../../background/sync-info';
import { type Specification, SpecificationVersion } from '../../data/entities/projects';
import { allOf, is, live } from '../../data/sql/rules';
import { specificationJoins, type ShownSpecification } from '../../services/specifications/specification-joins';
import { SpecificationService } from '../../services/specifications/specification.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import type { ListColumn } from '../../ui/list/list-source';
import { DataPictureComponent } from '../../ui/picture/data-picture.component';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { CardListPageComponent } from '../card-list/card-list-page.component';
import { TablePreference } from '../card-list/table-preference';
import { statusKey } from '../specification-status';
import { SpecificationSync } from './specification-sync.service';

type SpecificationRow = ShownSpecification & { types?: string };

const typesOf = ({ types }: SpecificationRow) => types?.split(',').join(', ');

const EVENTS = ['database:opened', 'sync:finished', 'delete-objects:finished'] as const;

/** The buildings that the user works on, the most urgent first. */
@Component({
  selector: 'page-specifications',
  imports: [CardListPageComponent, DataPictureComponent, IonButton, IonIcon, TranslatePipe],
  template: `
    <app-card-list-page
      [list]="this"
      [preference]="preference"
      title="specifications.label"
      [columns]="columns"
      [cardFields]="cardFields"
      emptyText="specifications.message.info.noData"
      loadingText="specifications.message.info.loadingMore"
      (picked)="navigateToSpecification($event)"
    >
      <ion-button [attr.aria-label]="'specifications.buttons.sync' | translate" (click)="syncSpecifications()">
        <ion-icon slot="icon-only" [icon]="icons.sync" aria-hidden="true" />
      </ion-button>
      <ng-template let-row>
        <app-data-picture
          cover
          [class.empty]="!row.photo_file_path"
          [icon]="icons.building"
          [file]="row.photo_file_path"
        />
      </ng-template>
    </app-card-list-page>
  `,
  styles: `
    /* On phones it would take the place of the next cards. */
    @media (max-width: 767px), (max-height: 480px) {
      app-data-picture.empty {
        --app-picture-icon: 1.5rem;
        aspect-ratio: auto;
        min-height: 0;
        padding: var(--app-space-1);
      }
    }
  `,
})
export class SpecificationsPage extends SearchListBase<Specification, SpecificationRow> {
  readonly preference = new TablePreference('specifications');
  readonly icons = { sync, building: businessOutline };

  private readonly dates = inject(DateFormatPipe);
  private readonly dueDate: ListColumn<SpecificationRow> = {
    title: 'specifications.form.dueDate',
    value: ({ date_due }) => date_due && this.dates.transform(date_due, 'll'),
  };
  private readonly projectName: ListColumn<SpecificationRow> = {
    title: 'projects.form.name',
    value: 'project_name',
  };
  readonly cardFields: ListColumn<SpecificationRow>[] = [
    { title: 'forms.labels.id', value: 'id' },
    { title: 'specifications.form.types', value: typesOf },
    { title: 'specifications.form.requester', value: 'requester_fullname' },
    this.dueDate,
    { title: 'specifications.form.systemSet', value: 'system_set_value' },
    this.projectName,
  ];
  readonly columns: ListColumn<SpecificationRow>[] = [
    { title: 'specifications.form.name', value: 'name', width: 2 },
    { title: 'forms.labels.id', value: 'id' },
    { ...this.projectName, width: 2 },
    { title: 'specifications.form.requester', value: 'requester_fullname' },
    { title: 'specifications.form.systemSet', value: 'system_set_value', width: 1.5 },
    { title: 'specifications.form.types', value: typesOf, width: 2 },
    this.dueDate,
    { title: 'specifications.form.status.label', value: ({ is_open }) => statusKey(is_open), isKey: true },
  ];

  protected readonly dataSetService = inject(SpecificationService);
  private readonly router = inject(Router);
  private readonly specificationSync = inject(SpecificationSync);
  override relations = specificationJoins;
  override whereQuery = {
    ...allOf(live(), is('is_open', 1)),
    orderBy: { sort: 'date_due IS NULL, date_due, id' },
    groupBy: 'uuid',
  };

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers = EVENTS.map(name =>
      this.events.subscribe(name, payload => {
        if (payload?.sync_type !== SyncType.SINGLE_ENTITY) void this.reload();
      }),
    );
    void this.reload();
  }

  async navigateToSpecification({ uuid, version }: SpecificationRow): Promise<void> {
    if (version === SpecificationVersion.PS1) {
      this.utility.presentI18nToast('specifications.message.info.incompatibleSpecification', 'warning');
      return;
    }
    await this.router.navigate(['/specifications/detail', uuid]);
  }

  syncSpecifications(): Promise<void> {
    return this.specificationSync.request();
  }

  protected override async prepareRows(rows: SpecificationRow[]): Promise<SpecificationRow[]> {
    return firstValueFrom(this.dataSetService.attachSpecificationTypes(rows));
  }
}
