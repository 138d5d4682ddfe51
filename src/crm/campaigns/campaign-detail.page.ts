/*
 * Shows a campaign with its surveys. The visitId query parameter decides how the page behaves:
 * with it the surveys can be picked and answered for that visit, without it they are only listed.
 * Loading goes in two steps, because the surveys are looked up by the id of the campaign just
 * read.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { parseJson } from '../../core/json';
import type { Campaign, Survey } from '../../data/entities/surveys';
import { CampaignSurveyService } from '../../services/surveys/campaign-survey.service';
import { CampaignService } from '../../services/surveys/campaign.service';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { RecordCardComponent } from '../../ui/card/record-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import type { ListColumn } from '../../ui/list/list-source';
import { MemoryList } from '../../ui/list/memory-list';
import { campaignFields } from './campaign-fields';

/** A sales campaign with its surveys, which can be answered when a visit led here. */
@Component({
  selector: 'page-campaign-detail',
  imports: [FieldCardComponent, RecordCardComponent, RecordPageComponent],
  template: `
    <app-record-page title="campaigns.detail" backHref="/" [backText]="backText" [page]="this">
      @if (record(); as campaign) {
        <app-field-card title="campaigns.detail" [record]="campaign" [fields]="fields" />
        <app-record-card
          title="surveys.label"
          emptyText="surveys.message.noSurveys"
          [readOnly]="!visitId"
          [list]="surveys"
          [columns]="surveyColumns"
          (picked)="answerSurvey($event)"
        />
      }
    </app-record-page>
  `,
})
export class CampaignDetailPage extends ShownRecordBase<Campaign> {
  protected readonly dataSetService = inject(CampaignService);
  protected readonly source = { param: 'campaign' };

  readonly fields = campaignFields<Campaign>();
  readonly surveyColumns: ListColumn<Survey>[] = [{ title: 'surveys.label', value: 'title' }];

  private readonly campaignSurveys = inject(CampaignSurveyService);
  private readonly router = inject(Router);

  /**
   * The parameter is JSON text, so "30" becomes the number 30, and null stands for no visit. This
   * field must stay above backText, which reads it while the fields are being set.
   */
  readonly visitId = parseJson<number | null>(inject(ActivatedRoute).snapshot.queryParamMap.get('visitId'), null);
  readonly backText = this.visitId ? 'visits.detail' : 'dashboard.home';
  /**
   * The function runs only when the list is read, and load starts that after a campaign was found;
   * the assertion on the record depends on this order.
   */
  readonly surveys = new MemoryList<Survey>(
    () => firstValueFrom(this.campaignSurveys.getSurveysByCampaignId(this.record()!.id!)),
    ({ title }) => title ?? '',
  );

  async answerSurvey({ uuid }: Survey): Promise<void> {
    // The card is read-only without a visit, but the method checks again for itself, because the
    // path below cannot be built without a visit's id.
    if (!this.visitId) return;
    await this.router.navigate(['/surveys/survey-questions', uuid, this.visitId, 'Visit', 'campaigns.detail']);
  }

  override async load(): Promise<void> {
    await super.load();
    // If no campaign was found, there is no id to look up surveys by, so the list is left alone.
    if (this.record()) await this.surveys.reload();
  }
}
