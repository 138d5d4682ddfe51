/*
 * Opens the campaign page on prepared rows and checks what is shown and where a tap leads, with
 * and without a visit.
 */
import { Campaign, CampaignSurvey, Survey } from '../../data/entities/surveys';
import { openScreen, rowsOf } from '../../testing/screen';
import { CampaignDetailPage } from './campaign-detail.page';

/**
 * Survey 8 is linked to the campaign and survey 9 is not, so the latter shows whether the list is
 * filtered.
 */
const open = (queryParams: Record<string, string> = {}) =>
  openScreen(CampaignDetailPage, {
    edition: 'crm',
    queryParams: { campaign: JSON.stringify({ uuid: 'c' }), ...queryParams },
    rows: [
      rowsOf(Campaign, { uuid: 'c', id: 3, name: 'Spring sale', objective: 'More facings' }),
      rowsOf(CampaignSurvey, { campaign_id: 3, survey_id: 8 }),
      rowsOf(Survey, { uuid: 's', id: 8, title: 'Shelf check' }, { uuid: 'o', id: 9, title: 'Other' }),
    ],
  });

// The 30 from the query has to turn up in the path.
test('the surveys of a campaign can be answered for the visit that led to it', async () => {
  const screen = await open({ visitId: '30' });
  expect(screen.text()).toContain('More facings');
  expect(screen.text()).not.toContain('Other');
  await screen.tap('Shelf check');
  expect(screen.visited).toEqual(['/surveys/survey-questions/s/30/Visit/campaigns.detail']);
});

// Calls the method directly, since a list that is only shown would not prove that the method
// itself refuses.
test('without a visit they are only shown', async () => {
  const screen = await open();
  expect(screen.text()).toContain('Shelf check');
  await screen.page.answerSurvey({ uuid: 's' } as Survey);
  expect(screen.visited).toEqual([]);
});
