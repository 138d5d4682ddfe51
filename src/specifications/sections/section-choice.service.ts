import { inject, Injectable } from '@angular/core';
import type { Section } from '../../data/entities/catalog';
import type { Specification, SpecificationSection } from '../../data/entities/projects';
import { changedByUser } from '../../data/local-edits';
import { SpecificationSectionService } from '../../services/specifications/specification-section.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { NamedText } from '../texts/texts.modal';

type Edited = Partial<Pick<SpecificationSection, 'name' | 'description' | 'weight'>>;
export type StoredSection = Pick<SpecificationSection, 'uuid' | 'name' | 'description' | 'weight'>;

/** Gives a specification its own copies of the catalogue's sections. */
@Injectable({ providedIn: 'root' })
export class SectionChoice {
  private readonly service = inject(SpecificationSectionService);
  private readonly jobQueue = inject(JobQueueService);

  async add({ id }: Specification, sections: Section[]): Promise<void> {
    const copies = sections.map(section => ({
      specification_id: id!,
      section_id: section.id!,
      section_group_id: section.section_group_id,
      name: section.name,
      description: section.description,
      weight: section.sort_order,
    }));
    await this.jobQueue.create(this.service, copies);
  }

  async remove(rows: SpecificationSection[]): Promise<void> {
    await this.jobQueue.together(async step => {
      for (const row of rows) await step.remove(this.service, row);
    });
  }

  async rewrite(row: StoredSection, { name, description }: NamedText): Promise<void> {
    const changes = changesOf(row, { name, description });
    if (changes) await this.jobQueue.update(this.service, row.uuid, changes);
  }

  /** Stores the order of the sections with what was written into them. */
  async arrange(stored: StoredSection[], edited: StoredSection[]): Promise<void> {
    const before = new Map(stored.map(row => [row.uuid, row]));
    const changed = edited.flatMap(({ uuid, name, description }, at) => {
      const changes = changesOf(before.get(uuid)!, { name, description, weight: at + 1 });
      return changes ? [{ uuid, ...changes }] : [];
    });
    await this.jobQueue.together(step => step.updateKnown(this.service, changed));
  }
}

/** Only what was edited: the rest may be others' work. A new text brings back a section that was deleted meanwhile. */
function changesOf(row: StoredSection, edited: Edited): (Edited & { deleted_at?: null }) | null {
  const changes = changedByUser(edited, row);
  const names = Object.keys(changes);
  return names.length ? { ...changes, ...(names.some(name => name !== 'weight') && { deleted_at: null }) } : null;
}
