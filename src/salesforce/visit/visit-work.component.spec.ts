/*
 * Opens the work of a visit on stored rows, with the survey answer of the back end replaced by a
 * list that each test passes in. The tests follow that list into the shown rows: which surveys
 * count as completed, when the list starts folded, what is shown when the answer is empty, and who
 * may order.
 */
import { AccountProductCluster } from '../../data/entities/links';
import { Survey, SurveyResponse } from '../../data/entities/surveys';
import { Visit } from '../../data/entities/visits';
import type { AvailableSurveys } from '../../services/visits/visit-types';
import { VisitService } from '../../services/visits/visit.service';
import { openScreen, rowsOf } from '../../testing/screen';
import type { VisitDetail } from './visit-detail.service';
import { VisitWorkComponent } from './visit-work.component';

const WORK = ['availability_check', 'order_taking'].map(name => `visit_execution_${name}_tarvik_sfa_app`);

async function open(offered: AvailableSurveys[], visit: Partial<VisitDetail> = {}, permissions = WORK) {
  // The spy sits on the prototype because the injector creates the service only later, out of
  // reach of the test. It is restored when the test ends, so the next one starts with the real
  // method.
  vi.spyOn(VisitService.prototype, 'findSurveysByVisit').mockImplementation(async () => offered);
  onTestFinished(() => void vi.restoreAllMocks());
  // Ties the stored response to survey 1 and to visit 9, the id that the visit input has unless a
  // test overrides it.
  const about = { survey_id: 1, respondable_id: 9 };
  return openScreen(VisitWorkComponent, {
    permissions,
    inputs: { visit: { uuid: 'v', id: 9, account_id: 3, ...visit } },
    rows: [
      rowsOf(Visit, { uuid: 'v', id: 9 }),
      rowsOf(AccountProductCluster),
      rowsOf(Survey, { uuid: 's', id: 1, title: 'Store check' }),
      rowsOf(SurveyResponse, { uuid: 'done', ...about, campaign_id: 4, complete: 1 }),
    ],
  });
}

const survey = (survey_id: number, is_available = true) => ({
  survey_id,
  survey_title: `Survey ${survey_id}`,
  is_available,
});

test('a survey is done for the campaign in which it was completed here, and open for others', async () => {
  const screen = await open([
    { campaign_id: 4, campaign_name: 'Spring', surveys: [survey(1)] },
    { campaign_id: 5, campaign_name: 'Autumn', surveys: [survey(1), survey(2, false)] },
  ]);
  // The stored response is for survey 1 in campaign 4, so the same survey stays open in campaign
  // 5. Survey 2 has no response here, but the answer itself marks it as unavailable, which looks
  // the same.
  expect(screen.texts('.survey')).toEqual([
    'Survey 1 Spring Completed',
    'Survey 1 Autumn',
    'Survey 2 Autumn Completed',
  ]);
  await screen.tap('Autumn');
  // The path ends in survey 1, visit 9 and campaign 5.
  expect(screen.visited).toEqual(['/sfa-quenta/visit-detail/survey-questions/1/9/5']);
});

test('five surveys wait behind their number', async () => {
  const surveys = [1, 2, 3, 4, 5].map(id => survey(id));
  const screen = await open([{ campaign_id: 0, campaign_name: null, surveys }]);
  // Five is more than SHOWN_AT_ONCE, so the list starts folded until its heading is tapped.
  expect(screen.texts('.survey')).toEqual([]);
  await screen.tap('Surveys');
  expect(screen.texts('.survey')).toHaveLength(5);
});

test('without a network what was begun here is listed', async () => {
  // An empty answer and no earlier list leave only the stored response, whose title comes from the
  // joined survey row.
  const screen = await open([]);
  expect(screen.texts('.survey')).toEqual(['Store check Completed']);
});

test.each([
  ['a customer', { account_name: 'Shop' }, true],
  ['a prospect', { account_name: 'Shop', account_is_prospect: 1 }, false],
  ['a store that has left the device', { account_name: null }, false],
])('whether %s can order', async (_store, visit, canOrder) => {
  // Without an id the visit is unknown to the server, so neither offered nor begun surveys are
  // looked up and the list stays empty.
  const screen = await open([], { id: null, ...visit });
  expect(screen.text()).toContain('No surveys available');
  expect(screen.text()).toContain('Availability check');
  expect(screen.text().includes('Order taking')).toBe(canOrder);
});
