import { firstValueFrom } from 'rxjs';
import { demoData } from '../../../backend/testing';
import { DatabaseService } from '../../data/database.service';
import { Account } from '../../data/entities/accounts';
import { Campaign, CampaignStatus, CampaignSurvey } from '../../data/entities/surveys';
import { anAccount } from '../../testing/builders';
import { ModelClassName } from '../common/model-classes';
import { storeServerRows } from '../common/server-rows';
import { startSignedIn } from '../testing';
import { CampaignSurveyService } from './campaign-survey.service';
import { CampaignTargetService } from './campaign-target.service';
import { CampaignVisitService } from './campaign-visit.service';
import { CampaignService } from './campaign.service';
import { SurveyQuestionService } from './survey-question.service';

const stamps = { created_at: '2024-05-01 10:00:00', updated_at: '2024-05-01 10:00:00' };
const campaign = (id: number, name: string, status_id = CampaignStatus.ACTIVE) => ({
  ...{ uuid: `campaign-${id}`, id, name, status_id, ...stamps },
  ...{ type_id: 1, country_id: 1, visibility_id: 1, approval_status_id: 1 },
});
const target = (id: number, campaign_id: number, targetable_id = 4) => ({
  ...{ uuid: `target-${id}`, id, campaign_id, targetable_id, ...stamps },
  ...{ targetable_type: ModelClassName.ACCOUNT, status_id: 6200001 },
});
const visit = (id: number, campaign_id: number) => ({ uuid: `visit-${id}`, id, campaign_id, ...stamps });

async function start(permissions: string[]) {
  const data = demoData({
    campaigns: [campaign(1, 'Summer'), campaign(2, 'Autumn', CampaignStatus.PLANNED), campaign(3, 'Elsewhere')],
    'campaign-targets': [target(1, 1), target(2, 2), target(3, 3, 5), target(4, 1)],
    'campaign-visits': [visit(1, 1), visit(2, 1)],
    'campaign-visit-surveys': [1, 2].map(id => ({ uuid: `l-${id}`, id, campaign_visit_id: id, survey_id: 7 })),
    surveys: [{ uuid: 'survey', id: 7, title: 'Display', ...stamps }],
    'survey-questions': [
      { uuid: 'q', id: 1, survey_id: 7, question: 'How?', question_meta: '{}', type_id: 1, required_id: 1, ...stamps },
    ],
  });
  Object.assign(data.resources['users']![0], { permissions });
  const engine = await startSignedIn(data);
  await engine.openDatabase('ann');
  await storeServerRows(engine.get(DatabaseService), Account, [{ ...anAccount(), uuid: 'account', id: 4, ...stamps }]);
  return engine;
}

test('the campaigns of an account come with its targets, and their visits with the surveys', async () => {
  const { get, backend } = await start(['activities_brisco_app']);
  await get(CampaignTargetService).synchroniseOneWayP();
  expect((await get(CampaignService).findLocalP()).map(({ name }) => name)).toEqual(['Summer', 'Autumn']);
  expect(await get(CampaignVisitService).findLocalP()).toEqual([]);

  await get(CampaignVisitService).synchroniseOneWayP();
  await get(CampaignService).synchroniseOneWayP();
  const links = await get(DatabaseService).getRepository(CampaignSurvey).find();
  expect(links).toMatchObject([{ campaign_id: 1, survey_id: 7 }]);
  expect(await get(SurveyQuestionService).findLocalP()).toHaveLength(1);
  const linkService = get(CampaignSurveyService);
  expect(await firstValueFrom(linkService.getSurveysByCampaignId(1))).toMatchObject([{ title: 'Display' }]);
  expect(await firstValueFrom(linkService.getSurveysByCampaignId(2))).toEqual([]);
  const pair = { campaign_id: 1, survey_id: 8 };
  expect(await linkService._upsertLocal([links[0], pair, pair])).toMatchObject([pair]);

  const campaigns = get(CampaignService);
  expect(await firstValueFrom(campaigns.getActiveCampaignsByAccount(4))).toMatchObject([
    { id: 1, campaign_name: 'Summer', account_name: 'Van Dijk Verf', visits: [{ id: 1 }, { id: 2 }] },
    { id: 4 },
  ]);
  const all = await firstValueFrom(campaigns.getCampaignsByAccountId(4));
  expect(all.map(row => [row['uuid'], row['campaign_name']])).toEqual([
    ['target-2', 'Autumn'],
    ['target-1', 'Summer'],
    ['target-4', 'Summer'],
  ]);
  await backend.close();
});

test('campaign visits are only for users with activities', async () => {
  const { get, backend } = await start([]);
  await get(CampaignService).synchroniseOneWayP();
  expect(await get(DatabaseService).getRepository(Campaign).count()).toBe(3);
  expect(await get(CampaignVisitService).findLocalP()).toEqual([]);
  await backend.close();
});
