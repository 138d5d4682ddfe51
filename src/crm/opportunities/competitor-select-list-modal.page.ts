/*
 * Lets the user search the competitors and pick one for whoever opened the modal. The picker reads
 * its rows from the page itself, which is passed in as the list. A tap answers the reply with the
 * chosen record, while closing ends it without an answer.
 */
import { Component, inject } from '@angular/core';
import type { Competitor } from '../../data/entities/links';
import { CompetitorService } from '../../services/crm/competitor.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { PickerComponent } from '../../ui/pickers/picker.component';

@Component({
  selector: 'page-competitor-select-list-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="competitors.label"
      rowText="name"
      loadingText="competitors.message.info.loadingMore"
      (picked)="onItemSelect($event)"
      (closed)="reply.close()"
    />
  `,
})
export class CompetitorSelectListModalPage extends SearchListModalBase<Competitor> {
  readonly reply = reply<{ competitor_name: string; competitor_id: number | null; competitor_uuid: string }>();
  protected readonly dataSetService = inject(CompetitorService);

  protected override prepareQuery(): Promise<void> {
    // No sync brings the competitors, so without this download the list could stay empty.
    return this.dataSetService.downloadOnce();
  }

  /**
   * The fields are renamed to the names that the reply declares.
   */
  onItemSelect({ name, id, uuid }: Competitor): Promise<void> {
    return this.reply.answer({ competitor_name: name, competitor_id: id, competitor_uuid: uuid });
  }
}
