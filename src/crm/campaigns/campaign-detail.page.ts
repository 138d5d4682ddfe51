import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { parseJson } from '../../core/json';
import type { Campaign, Survey } from '../../data/entities/surveys';
import { CampaignSurveyService } from '../../services/surveys/campaign-survey.service';
import { CampaignService } from '../../services/surveys/campaign.service';
import { BasePage } from '../../ui/base/base-page';
import { readRecordParam } from '../../ui/base/record-param';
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
      @if (campaign(); as campaign) {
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
export class CampaignDetailPage extends BasePage {
  /** Undefined until it is read, null when there is no such campaign. */
  readonly campaign = signal<Campaign | null | undefined>(undefined);
  readonly isMissing = computed(() => this.campaign() === null);
  readonly fields = campaignFields<Campaign>();
  readonly surveyColumns: ListColumn<Survey>[] = [{ title: 'surveys.label', value: 'title' }];

  private readonly campaigns = inject(CampaignService);
  private readonly campaignSurveys = inject(CampaignSurveyService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);

  readonly visitId = parseJson<number | null>(this.route.snapshot.queryParamMap.get('visitId'), null);
  readonly backText = this.visitId ? 'visits.detail' : 'dashboard.home';
  readonly surveys = new MemoryList<Survey>(
    () => firstValueFrom(this.campaignSurveys.getSurveysByCampaignId(this.campaign()!.id!)),
    ({ title }) => title ?? '',
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.load();
  }

  async answerSurvey({ uuid }: Survey): Promise<void> {
    if (!this.visitId) return;
    await this.router.navigate(['/surveys/survey-questions', uuid, this.visitId, 'Visit', 'campaigns.detail']);
  }

  private async load(): Promise<void> {
    this.campaign.set(await readRecordParam(this.route, 'campaign', this.campaigns));
    if (this.campaign()) await this.surveys.reload();
  }
}
