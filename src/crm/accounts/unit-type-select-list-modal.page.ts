/*
 * Lets the user pick a unit type from a list and answers with its name, id and uuid. The page is
 * itself the source of the picker's rows; a picked row leads to an answer, closing to none.
 */
import { Component, inject } from '@angular/core';
import type { UnitType } from '../../data/entities/tasks';
import { UnitTypeService } from '../../services/crm/unit-type.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { PickerComponent } from '../../ui/pickers/picker.component';

/**
 * Name and id can be null, so the uuid is the one value a caller can count on.
 */
export interface UnitTypePickResult {
  unit_type_name: string | null;
  unit_type_id: number | null;
  unit_type_uuid: string;
}

@Component({
  selector: 'page-unit-type-select-list-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="unitTypes.label"
      rowText="name"
      (picked)="onUnitTypeSelect($event)"
      (closed)="reply.close()"
    />
  `,
})
export class UnitTypeSelectListModalPage extends SearchListModalBase<UnitType> {
  readonly reply = reply<UnitTypePickResult>();
  protected readonly dataSetService = inject(UnitTypeService);

  onUnitTypeSelect({ name, id, uuid }: UnitType): Promise<void> {
    // The fields are renamed to those that a record such as a plan uses for its unit type.
    return this.reply.answer({ unit_type_name: name, unit_type_id: id, unit_type_uuid: uuid });
  }
}
