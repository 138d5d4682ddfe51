/*
 * Lets the user search campaigns and pick several, then hands them back as the data of the
 * dismissed modal. The multi picker gets this instance as its list and keeps the picks itself;
 * this class narrows the query and passes the confirmed campaigns on.
 */
import { Component, inject, input } from '@angular/core';
import type { Campaign } from '../../data/entities/surveys';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { where } from '../../data/sql/rules';
import { CampaignService } from '../../services/surveys/campaign.service';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { MultiPickerComponent } from '../../ui/pickers/multi-picker.component';

/**
 * This is the shape of the data given to dismiss, which callers read from the closed modal.
 */
export interface CampaignChoice {
  campaigns: Campaign[];
}

/** Chooses campaigns. */
@Component({
  selector: 'select-campaign-popup',
  imports: [MultiPickerComponent],
  template: `
    <app-multi-picker
      [list]="this"
      rowText="name"
      title="advancedFilterQUENTA.selectCampaignPopup.label"
      placeholder="advancedFilterQUENTA.selectCampaignPopup.searchCampaign"
      emptyText="advancedFilterQUENTA.selectCampaignPopup.noCampaignsFound"
      buttonText="advancedFilterQUENTA.selectCampaignPopup.confirm"
      (added)="add($event)"
      (closed)="dismiss()"
    />
  `,
})
export class SelectCampaignPopup extends SearchListModalBase<Campaign> {
  readonly alreadySelected = input<(number | null)[]>([]);
  protected readonly dataSetService = inject(CampaignService);

  override getWhereQuery(): LocalRuleQuery {
    // Campaigns the caller already has are not offered, so the answer holds additions and not the
    // whole selection.
    return narrowed(super.getWhereQuery(), where('id', 'not in', this.alreadySelected()));
  }

  async add(campaigns: Campaign[]): Promise<void> {
    const choice: CampaignChoice = { campaigns };
    await this.modalController.dismiss(choice);
  }
}
