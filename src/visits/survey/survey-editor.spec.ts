/*
 * Starts two demo devices for the same user, fills in the same survey for the same visit on both
 * and compares the synchronised rows. The editors run without a page, in child injectors of their
 * devices. Both are loaded before either changes anything, which is what makes the two responses
 * meet.
 */
import { createEnvironmentInjector } from '@angular/core';
import { joinDemo, startDemo } from '../../background/testing';
import { Feedback } from '../../core/feedback';
import { SurveyQuestionType } from '../../data/entities/surveys';
import { PictureIntake } from '../../services/attachments/picture-intake.service';
import { PictureService } from '../../services/device/picture.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { StoreSurveyService } from '../../services/surveys/store-survey.service';
import { UtilityService } from '../../ui/feedback/utility.service';
import { SurveyEditor } from './survey-editor';

const NUMBERS = [SurveyQuestionType.NUMBER, SurveyQuestionType.PERCENTAGE];

vi.setConfig({ testTimeout: 60_000 });

test('a survey that is filled in on two devices is one, with the answers of both, and stays complete', async () => {
  const phone = await startDemo('crm', 'joris');
  const tablet = await joinDemo(phone, 'joris');
  const devices = [phone, tablet];
  for (const { sync } of devices) await sync.synchroniseP();
  const [survey] = await phone.get(StoreSurveyService).findLocalP({ title: 'Paint and hardware store check' });
  const visits = await phone.get(StoreVisitService).findLocalP({ checkin_datetime: null });
  // The first visit with a server id, since the survey refers to its visit by that id.
  const visit = visits.find(({ id }) => id)!;

  // No pictures are added here, so empty objects do for the picture services.
  const withoutScreen = [
    SurveyEditor,
    ...[PictureIntake, PictureService].map(provide => ({ provide, useValue: {} })),
    { provide: UtilityService, useExisting: Feedback },
  ];
  const editors = devices.map(({ injector }) => createEnvironmentInjector(withoutScreen, injector).get(SurveyEditor));
  for (const editor of editors) await editor.load({ surveyId: survey!.id!, visitId: visit.id! });
  const asked = editors[0]!.questions().filter(({ type_id }) => NUMBERS.includes(type_id!));
  // The phone answers the first number question and completes the survey. The tablet answers the
  // second and merely leaves, still holding the response as it was loaded.
  for (const [at, editor] of editors.entries()) {
    editor.change(asked[at]!.id!, '5');
    if (at === 0) await editor.complete();
    else await editor.leave();
    const { table, uuid } = editor.response()!;
    await devices[at]!.jobs.singleEntitySync({ table, uuid, options: { syncAnswers: true } });
  }
  const responses = phone.switches.rows('survey-responses').filter(row => row['respondable_id'] === visit.id);
  // One row means that both devices used the same uuid. The tablet's later upload must not reopen
  // what the phone completed.
  expect(responses).toMatchObject([{ complete: 1 }]);
  const answers = phone.switches
    .rows('survey-answers')
    .filter(row => row['survey_response_uuid'] === responses[0]!.uuid);
  expect(answers.map(row => row['survey_question_id'])).toEqual([asked[0]!.id, asked[1]!.id]);
});
