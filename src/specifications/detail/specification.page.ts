import { Component, computed, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { type Specification, SpecificationType } from '../../data/entities/projects';
import { SpecificationCustomerLogoService } from '../../services/attachments/specification-customer-logo.service';
import { SpecificationPhotoService } from '../../services/attachments/specification-photo.service';
import type { ShownSpecification } from '../../services/specifications/specification-joins';
import { VaruredidPermissionsService } from '../../services/specifications/varuredid-permissions.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { CurrentUser } from '../../services/users/current-user';
import { UserService } from '../../services/users/user.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { RecordDraft } from '../../ui/base/record-draft';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent, type ShownField } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { MultiSelectFieldComponent } from '../../ui/form/multi-select-field.component';
import { NumberFieldComponent } from '../../ui/form/number-field.component';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { StdListSelectComponent } from '../../ui/form/std-list-select.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import type { Choice } from '../../ui/overlay/overlays.service';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { PageSubject } from '../../ui/toolbar/page-subject';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { type ShownPicture, SpecificationPictureComponent } from './specification-picture.component';

const HEADER = 'on_specification_header_brisco_app';

/** Types that some countries do without. */
const NOT_EVERYWHERE = [SpecificationType.NEN, SpecificationType.WARRANTY, SpecificationType.MAINTENANCE_SCHEME];

/** What the specification is about. All of it can be changed at any time; the pictures are stored at once. */
@Component({
  selector: 'page-specification',
  imports: [
    CardComponent,
    DateFieldComponent,
    FieldCardComponent,
    FooterButtonComponent,
    MultiSelectFieldComponent,
    NumberFieldComponent,
    RecordPageComponent,
    SelectFieldComponent,
    ShownValueComponent,
    SpecificationPictureComponent,
    StdListSelectComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './specification.page.html',
  styleUrl: './specification.page.css',
})
export class SpecificationPage extends SpecificationBasePage {
  readonly draft = signal<RecordDraft<ShownSpecification> | null>(null);
  readonly typeIds = signal<string[]>([]);
  readonly types = signal<Choice<string>[]>([]);
  readonly photo = computed(() => this.pictureOf('photo'));
  readonly logo = computed(() => this.pictureOf('customer_logo'));
  readonly photos = inject(SpecificationPhotoService);
  readonly logos = inject(SpecificationCustomerLogoService);

  readonly header: ShownField<ShownSpecification>[] = [
    {
      label: 'projects.form.name',
      value: 'project_name',
      emptyText: 'common.na',
      permission: `show_specification_project_name_${HEADER}`,
    },
    {
      label: 'forms.labels.owner',
      value: 'owner_fullname',
      permission: `show_specification_owner_full_name_field_${HEADER}`,
    },
    { label: 'projects.labels.address', value: 'project_street', permission: `show_specification_address_${HEADER}` },
    { label: 'specifications.form.totalPaintValue', value: 'total_paint_value' },
    { label: 'specifications.form.paintLifecycle', value: 'project_paint_lifecycle_value' },
  ];
  readonly address: ShownField<ShownSpecification>[] = [
    { label: 'projects.form.street', value: 'project_street' },
    { label: 'projects.form.city', value: 'project_city' },
    { label: 'projects.form.province', value: 'project_province' },
    { label: 'projects.form.country', value: 'project_country_value' },
    { label: 'projects.form.postalCode', value: 'project_postalcode' },
    { label: 'projects.form.district', value: 'project_district' },
    { label: 'projects.form.state', value: 'project_state' },
  ];

  private readonly input = askBeforeLosing(
    () => this.draft()?.changes(this.specificationService.getTableColumns()) ?? {},
  );
  private readonly subject = inject(PageSubject, { optional: true });
  private readonly navigation = inject(NavController);
  private readonly currentUser = inject(CurrentUser);
  private readonly users = inject(UserService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly stdLists = inject(StdListService);
  private readonly varuredidPermissions = inject(VaruredidPermissionsService);

  override async initialise(): Promise<void> {
    // Fields whose choices come later are drawn twice.
    const [types] = await Promise.all([this.readTypes(), super.initialise()]);
    const specification = this.specification();
    this.types.set(types);
    this.draft.set(specification ? new RecordDraft(specification) : null);
    this.typeIds.set(specification?.getTypeIds() ?? []);
  }

  chooseTypes(ids: string[]): void {
    this.typeIds.set(ids);
    this.specification()!.setTypeIds(ids);
  }

  async saveSpecification(): Promise<void> {
    if (this.holdsFaults()) return;
    const draft = this.draft()!;
    await this.perform(async () => {
      const { uuid, name, id } = draft.record;
      const current = await this.specificationService.checkForRemoteDeletedSpecification(uuid);
      if (!current) {
        const key = 'specifications.message.info.specificationNotFound';
        this.utility.presentI18nToast(key, 'warning', true, 'OK', { name, id });
        this.input.isStored();
        // It may come back one day: this page must not be there any more.
        await this.navigation.navigateRoot('/specifications');
        return;
      }
      draft.follow(current as ShownSpecification, ['is_open']);
      await draft.save(this.specificationService, this.jobQueue);
      this.subject?.name.set(draft.record.name);
      await this.tellSaved(current);
    }, 'save-specification');
  }

  private async tellSaved({ owner_id }: Specification): Promise<void> {
    const info = 'specifications.message.info';
    if (!owner_id || owner_id === this.currentUser.user()?.id) {
      return this.utility.presentI18nToast(`${info}.savedSucceed`, 'success');
    }
    const owner = (await this.users.findOneLocalP({ id: owner_id }))?.fullname ?? owner_id;
    this.utility.presentI18nToast(`${info}.handedOver`, 'warning', true, 'OK', { owner });
  }

  private pictureOf(alias: 'photo' | 'customer_logo'): ShownPicture {
    const specification = this.specification();
    return { uuid: specification?.[`${alias}_uuid`] ?? null, file: specification?.[`${alias}_file_path`] ?? null };
  }

  private async readTypes(): Promise<Choice<string>[]> {
    const [items, isReduced] = await Promise.all([
      this.stdLists.findLocalStdListP('SelectionSpecificationTypes'),
      firstValueFrom(this.varuredidPermissions.isUserFromUK()),
    ]);
    return items
      .filter(({ id }) => !isReduced || !NOT_EVERYWHERE.includes(id!))
      .map(({ id, i18n_key }) => ({ value: String(id), text: i18n_key! }));
  }
}
