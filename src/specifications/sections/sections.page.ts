import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import {
  addCircleOutline,
  checkbox,
  squareOutline,
  eyeOutline,
  removeCircleOutline,
  trashOutline,
} from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { oneAtATime } from '../../core/one-at-a-time';
import { Translator } from '../../core/translator';
import type { Section, SectionGroup } from '../../data/entities/catalog';
import { type GroupedSections, SectionGroupService } from '../../services/specifications/catalog/section-group.service';
import { SectionService } from '../../services/specifications/catalog/section.service';
import { UserSectionService } from '../../services/specifications/favourites/user-section.service';
import { SpecificationBuildingPartService } from '../../services/specifications/specification-building-part.service';
import {
  type SelectedSection,
  SpecificationSectionService,
} from '../../services/specifications/specification-section.service';
import { markup } from '../../ui/feedback/markup';
import { ListEndComponent } from '../../ui/list/list-end.component';
import { permissions } from '../../ui/permissions/permissions';
import { CatalogueList } from '../catalogue/catalogue-list';
import { CatalogueSearchComponent } from '../catalogue/catalogue-search.component';
import { HeartButtonComponent } from '../catalogue/heart-button.component';
import { ChoicePageComponent } from '../choice/choice-page.component';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { TextsModal } from '../texts/texts.modal';
import { GroupedList } from './grouped-list';
import { SectionChoice } from './section-choice.service';

const DIALOGS = 'sections.message.dialog';

/** The standard texts that the specification takes over, and its own copies of them. */
@Component({
  selector: 'page-sections',
  imports: [
    CatalogueSearchComponent,
    ChoicePageComponent,
    HeartButtonComponent,
    IonButton,
    IonIcon,
    ListEndComponent,
    TranslatePipe,
  ],
  templateUrl: './sections.page.html',
  styleUrls: ['../choice/choice-rows.css', './sections.page.css'],
})
export class SectionsPage extends SpecificationBasePage {
  readonly selectedSections = signal<GroupedSections<SelectedSection>[] | undefined>(undefined);
  readonly selected = computed(() => this.selectedSections()?.flatMap(({ sections }) => sections) ?? []);
  private readonly selectedIds = computed(() => new Set(this.selected().map(({ section_id }) => section_id)));

  readonly allSections = new CatalogueList<Section>(() => this.readOffered(), inject(UserSectionService));
  private readonly groups = signal<SectionGroup[]>([]);
  readonly availableSections = new GroupedList(this.allSections, this.groups);
  readonly emptyText = computed(() =>
    this.allSections.rows()?.length
      ? 'sections.message.info.noSectionsAvailable'
      : 'sections.message.info.noSpecificationSectionsAvailable',
  );
  readonly icons = {
    ...{ addCircleOutline, checkbox, squareOutline, eyeOutline },
    ...{ removeCircleOutline, trashOutline },
  };

  private readonly router = inject(Router);
  private readonly may = permissions('section_management_brisco_app');
  private readonly translator = inject(Translator);
  private readonly buildingParts = inject(SpecificationBuildingPartService);
  private readonly catalogue = inject(SectionService);
  private readonly sectionGroups = inject(SectionGroupService);
  private readonly sections = inject(SpecificationSectionService);
  private readonly choice = inject(SectionChoice);

  override async initialise(): Promise<void> {
    await super.initialise();
    if (!this.specification()) return;
    await this.attempt(() => Promise.all([this.readSelected(), this.allSections.reload()]), 'loading-sections');
  }

  isSelected({ id }: Section): boolean {
    return this.selectedIds().has(id!);
  }

  /** Adds a copy each time. */
  readonly performSelectSection = oneAtATime(async (section: Section) => {
    await this.attempt(async () => {
      const offered = this.allSections.rows()?.find(({ id }) => id && id === section.related_id);
      const related = offered && (await this.catalogue.readOfferedP(offered));
      const chosen = await this.catalogue.readOfferedP(section);
      const sections = related && (await this.asksForRelated(related)) ? [chosen, related] : [chosen];
      await this.choice.add(this.specification()!, sections);
      await this.readSelected();
      for (const added of sections) this.logAction('add', 'User has added a section', 'section', added);
    }, 'add-section');
  });

  async toggleSection(section: Section): Promise<void> {
    if (!this.isSelected(section)) return this.performSelectSection(section);
    const copies = this.selected().filter(({ section_id }) => section_id === section.id);
    return this.removeAfterQuestion('deleteSections', copies);
  }

  async performDeleteSpecificationSection(row: SelectedSection): Promise<void> {
    await this.removeAfterQuestion('deleteSection', [row]);
  }

  async showSectionInformation(section: Section): Promise<void> {
    const { code, name, description } = await this.catalogue.readOfferedP(section);
    await this.overlays.open(TextsModal, { title: 'sections.info', texts: [{ code, name, description }] });
  }

  async openSectionDetailPage(row: SelectedSection): Promise<void> {
    const { name, description, section_code: code } = row;
    await this.overlays.open(TextsModal, {
      title: 'sections.detail.title',
      texts: [{ code, name, description }],
      ...(this.may().section_management_brisco_app
        ? {
            save: async ([text]) => {
              await this.choice.rewrite(row, text);
              this.utility.presentI18nToast('sections.message.info.sectionSavedSucceed', 'success');
              await this.readSelected();
            },
          }
        : {}),
    });
  }

  async openSectionGroupDetailPage({ uuid }: SectionGroup): Promise<void> {
    const { uuid: specificationUuid } = this.specification()!;
    await this.router.navigate(['/specifications/detail', specificationUuid, 'sections', 'group-detail', uuid]);
  }

  private async asksForRelated({ name, description }: Section): Promise<boolean> {
    const [texts, additionalMessage] = await Promise.all([
      this.utility.getDialogTranslations(`${DIALOGS}.addRelatedSection`),
      this.translator.translate(`${DIALOGS}.addRelatedSection.additionalMessage`),
    ]);
    const text = this.catalogue.stripHtmlTagsAndEntities(description);
    const message = markup`${texts.message}<br /><b>${name}</b><br />${text}<br /><br />${additionalMessage}`;
    return this.utility.ask({ ...texts, message, mustAnswer: true });
  }

  private async removeAfterQuestion(dialog: string, rows: SelectedSection[]): Promise<void> {
    if (!rows.length || !(await this.utility.confirm(`${DIALOGS}.${dialog}`, rows[0].name, true))) return;
    await this.choice.remove(rows);
    await this.readSelected();
    for (const row of rows) this.logAction('remove', 'User has removed a section', 'specification-section', row);
  }

  private async readSelected(): Promise<void> {
    const rows = await this.sections.getSelectedSectionsP({ specificationId: this.specification()!.id });
    this.selectedSections.set(
      await firstValueFrom(this.sectionGroups.groupSections(rows, 'section_group_id', 'weight')),
    );
  }

  private async readOffered(): Promise<Section[]> {
    const specification_id = this.specification()!.id!;
    const links = await this.buildingParts.findLocalP({ specification_id, deleted_at: null });
    const ids = links.map(({ building_part_id }) => building_part_id);
    const sections = await firstValueFrom(this.catalogue.getUniqueSectionsByBuildingPartIds(ids));
    const groups = await firstValueFrom(this.sectionGroups.groupSections(sections));
    this.groups.set(groups);
    return groups.flatMap(group => group.sections);
  }
}
