import { Component, computed, inject, signal } from '@angular/core';
import { IonButton, IonIcon, IonSearchbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { reorderThree } from 'ionicons/icons';
import type { SectionGroup } from '../../data/entities/catalog';
import { SectionGroupService } from '../../services/specifications/catalog/section-group.service';
import {
  type SelectedSection,
  SpecificationSectionService,
} from '../../services/specifications/specification-section.service';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { EditButtonComponent } from '../../ui/form/edit-button.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { ReorderListComponent } from '../../ui/list/reorder-list.component';
import { permissions } from '../../ui/permissions/permissions';
import { RichTextFieldComponent } from '../../ui/rich-text/rich-text-field.component';
import { RichTextComponent } from '../../ui/rich-text/rich-text.component';
import { FilterByPropertiesPipe } from '../../ui/pipes/filter-by-properties.pipe';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { SectionChoice, type StoredSection } from './section-choice.service';

/** The sections of one group with their texts, to read, to rewrite and to put in order. */
@Component({
  selector: 'group-detail',
  imports: [
    CardComponent,
    EditButtonComponent,
    FilterByPropertiesPipe,
    IonButton,
    IonIcon,
    IonSearchbar,
    RecordPageComponent,
    ReorderListComponent,
    RichTextComponent,
    RichTextFieldComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './section-group-detail.page.html',
  styleUrl: './section-group-detail.page.css',
})
export class SectionGroupDetailPage extends SpecificationBasePage {
  readonly sectionGroup = signal<SectionGroup | null | undefined>(undefined);
  override readonly isMissing = computed(() => [this.specification(), this.sectionGroup()].includes(null));
  readonly sections = signal<SelectedSection[]>([]);
  readonly reordering = signal(false);
  readonly searchTerm = signal('');
  readonly may = permissions('section_grouping_brisco_app');
  readonly backRoutePath = computed(() => `/specifications/detail/${this.specification()?.uuid}/sections`);
  readonly searched = ['name', 'description'];
  readonly icons = { reorderThree };

  private readonly input = askBeforeLosing(() => this.sections());
  private stored: StoredSection[] = [];
  private readonly sectionGroups = inject(SectionGroupService);
  private readonly sectionService = inject(SpecificationSectionService);
  private readonly choice = inject(SectionChoice);

  override async initialise(): Promise<void> {
    // What is being typed stays.
    if (this.editableMode()) return;
    await super.initialise();
    const uuid = this.activatedRoute.snapshot.paramMap.get('groupUuid')!;
    this.sectionGroup.set(await this.sectionGroups.findOneLocalP({ uuid }));
    await this.readSections();
  }

  edit(): void {
    this.editableMode.set(true);
  }

  /** Whoever has put the sections in order wants them to stay so. */
  async toggleReordering(): Promise<void> {
    if (this.reordering()) return this.save();
    this.searchTerm.set('');
    this.reordering.set(true);
  }

  async save(): Promise<void> {
    await this.perform(async () => {
      await this.choice.arrange(this.stored, this.sections());
      this.editableMode.set(false);
      this.reordering.set(false);
      await this.readSections();
      this.utility.presentI18nToast('sections.message.info.sectionsSavedSucceed', 'success');
    });
  }

  private async readSections(): Promise<void> {
    const [specification, group] = [this.specification(), this.sectionGroup()];
    if (!specification || !group) return;
    const query = { specificationId: specification.id, sectionGroupId: group.id };
    const sections = await this.sectionService.getSelectedSectionsP(query);
    this.stored = sections.map(({ uuid, name, description, weight }) => ({ uuid, name, description, weight }));
    this.sections.set(sections);
    this.input.isStored();
  }
}
