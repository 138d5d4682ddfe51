import { Component, inject, input, resource } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PaintingSystemSection, Section, VaruredidProduct } from '../../data/entities/catalog';
import { allOf, is } from '../../data/sql/rules';
import { PaintingSystemSectionService } from '../../services/specifications/catalog/painting-system-section.service';
import type { WithJoined } from '../../services/common/joined-columns';
import { related } from '../../services/common/joins';
import { CardComponent } from '../../ui/card/card.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { TextsModal } from '../texts/texts.modal';

type ShownSection = WithJoined<
  WithJoined<PaintingSystemSection, 'section', Section>,
  'varuredid_product',
  VaruredidProduct
>;

/** What a painting system consists of: its sections with their products and coats. */
@Component({
  selector: 'app-painting-system-sections',
  imports: [CardComponent, TranslatePipe],
  templateUrl: './painting-system-sections.component.html',
  styleUrl: './painting-system-sections.component.css',
})
export class PaintingSystemSectionsComponent {
  readonly systemId = input.required<number | null>();
  private readonly sectionsOfSystems = inject(PaintingSystemSectionService);
  private readonly overlays = inject(Overlays);

  readonly sections = resource({
    params: () => this.systemId() ?? undefined,
    loader: async ({ params: id }) =>
      (await this.sectionsOfSystems.findLocalWhereP(
        { ...allOf(is('painting_system_id', id)), orderBy: { sort: 'weight' } },
        [
          related('sections', 'section', 'section_id'),
          related('varuredid_products', 'varuredid_product', 'varuredid_product_id'),
        ],
      )) as ShownSection[],
  });

  async show({ section_name, section_description }: ShownSection): Promise<void> {
    const texts = [{ name: section_name, description: section_description }];
    await this.overlays.open(TextsModal, { title: 'paintingSystemSection.label', texts });
  }
}
