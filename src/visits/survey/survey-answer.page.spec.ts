/*
 * Works the survey page on a simulated screen the way a user does, by labels, buttons and dialogs,
 * then compares the answers stored on the device, the queued upload jobs and the toasts. The base
 * rows hold one survey with eight questions, and a case adds rows of its own where it needs a
 * response, a visit or another survey. Stored answers are compared as text under their question
 * id. That id follows from the position in the question table, so both must change together.
 */
import { Attachment } from '../../data/entities/tasks';
import { Product } from '../../data/entities/orders';
import {
  Survey,
  SurveyAnswer,
  SurveyQuestion,
  SurveyQuestionRequired,
  SurveyQuestionType as Type,
  SurveyResponse,
} from '../../data/entities/surveys';
import { StandardListItem } from '../../data/entities/system';
import { Visit } from '../../data/entities/visits';
import { DeviceCamera } from '../../platform/device-camera';
import { DeviceFiles } from '../../platform/device-files';
import { PicturePicker } from '../../platform/picture-picker';
import { openScreen, type Rows, rowsOf, type ScreenOptions } from '../../testing/screen';
import { UnsavedInput } from '../../ui/unsaved/unsaved-input';
import { SurveyAnswerPage } from './survey-answer.page';

/**
 * The keys are what is stored and the labels what the screen shows: filling "Blue" further down
 * stores ["b"].
 */
const OPTIONS = JSON.stringify({ dropdown_options: { a: 'Red', b: 'Blue' } });
/**
 * The position decides the id: "Name?" at index 0 becomes question 1, "Price?" question 3 and
 * "Shelf?" question 8. An entry inserted in the middle shifts the ids that the expectations rely
 * on.
 */
const asked: [string, Type, string?][] = [
  ['Name?', Type.TEXT],
  ['Facings?', Type.QUANTITY],
  ['Price?', Type.CURRENCY],
  ['Tags?', Type.CHECKBOX],
  ['Code?', Type.SINGLE_CHOICE_DROPDOWN, OPTIONS],
  ['Colours?', Type.MULTIPLE_CHOICE_DROPDOWN, OPTIONS],
  ['Best seller?', Type.SINGLE_CHOICE_PRODUCT_DROPDOWN],
  ['Shelf?', Type.ATTACHMENT],
];

/**
 * Names the survey by server id with campaign 4; cases that name it by uuid call openAt
 * themselves.
 */
const open = (...rows: Rows[]) => openAt({ id: '1', respondableId: '30', campaignId: '4' }, {}, ...rows);

/**
 * The given options come after the default user and so can replace it, while params, providers and
 * rows come later still and can't be replaced by them. Currency ids count up from 5, which makes
 * EUR the currency of the default user and VND id 6. Only the question at index 0 is required.
 */
const openAt = (params: Record<string, string>, options: ScreenOptions, ...rows: Rows[]) =>
  openScreen(SurveyAnswerPage, {
    user: { currency_id: 5 },
    ...options,
    params,
    providers: [
      { provide: DeviceCamera, useValue: { takePicture: async () => 'file:///camera/new.png' } },
      { provide: PicturePicker, useValue: {} },
    ],
    rows: [
      rowsOf(
        StandardListItem,
        ...['EUR', 'VND'].map((value, at) => ({ uuid: value, id: 5 + at, type: 'SelectionCurrencies', value })),
      ),
      rowsOf(Survey, { uuid: 's', id: 1, title: 'Store check' }),
      rowsOf(
        SurveyQuestion,
        ...asked.map(([question, type_id, question_meta = '{}'], at) => ({
          ...{ uuid: `q${at}`, id: at + 1, survey_id: 1, sort_order: at, question, type_id, question_meta },
          required_id: at ? SurveyQuestionRequired.NOT_REQUIRED : SurveyQuestionRequired.REQUIRED,
        })),
      ),
      rowsOf(Product, { uuid: 'p', id: 812, name: 'Wall paint' }),
      ...rows,
    ],
  });

type Screen = Awaited<ReturnType<typeof open>>;
/**
 * A question that has no answer row is absent from the result, whereas one whose row was emptied
 * appears with null. The cases below depend on that difference.
 */
const stored = async (screen: Screen) =>
  Object.fromEntries((await screen.read(SurveyAnswer)).map(row => [row.survey_question_id, row.answer]));
/**
 * Tables in the order of the queue, so that a case can compare which upload comes before which.
 */
const uploads = async (screen: Screen) => (await screen.jobs()).map(({ eventParams }) => eventParams!['table']);

test('every change is on the device at once; it goes up when the page is left', async () => {
  const screen = await open();
  expect(screen.text()).toContain('0 / 8');
  await screen.fill('Name?', 'Anna');
  // The letter is dropped and 12 is stored; in the amount below, "9,5-" becomes 9.5.
  await screen.fill('Facings?', '1x2');
  await screen.fill('Amount: Price?', '9,5-');
  await screen.fill('Yes or no?', 'true');
  await screen.fill('Blue', true);
  expect(await stored(screen)).toEqual({ 1: 'Anna', 2: '12', 3: '9.5', 4: 'true', 6: '["b"]' });
  expect(await screen.read(SurveyAnswer, { survey_question_id: 3 })).toMatchObject([{ answer_meta: 'EUR' }]);
  // The jobs exist before the page is left, the response ahead of the five answers that refer to
  // it. Leaving adds none, it only lets these go.
  const held = await uploads(screen);
  expect(held).toEqual(['survey_responses', ...Array(5).fill('survey_answers')]);
  await screen.leave();
  expect(await uploads(screen)).toEqual(held);
  expect(screen.toasts).toEqual(['Answers saved']);
  // Nothing is held back or unsaved any more, so leaving again ends early and shows no second
  // toast.
  await screen.leave();
  expect(screen.toasts).toHaveLength(1);
});

test('what is no clear number is marked, holds the survey open and leaves the stored answer', async () => {
  const screen = await open();
  await screen.fill('Name?', 'Anna');
  await screen.fill('Amount: Price?', '12,5');
  await screen.fill('Facings?', '12,5');
  expect(await stored(screen)).toEqual({ 1: 'Anna', 2: '12.5', 3: '12.5' });
  // Back at the question after a look at the shelf.
  screen.field('Facings?')!.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  // The focus event matters: it makes 12,5 the answer to fall back on. Without it the question
  // would still count as being edited since it was empty, and the refused text would bring back
  // null instead of 12.5.
  await screen.fill('Facings?', '1.234,5');
  // Key by key it was a number for a while.
  for (const typed of ['1.', '1.23', '1.234']) await screen.fill('Amount: Price?', typed);
  // "1.23" is a valid amount on the way to the refused "1.234". The editor then puts back 12,5,
  // which stood there when the user came to the question, so 12.5 is stored and not 1.23.
  expect(await stored(screen)).toEqual({ 1: 'Anna', 2: '12.5', 3: '12.5' });
  // Neither question is required, yet a refused number marks both; "Name?" is answered and stays
  // unmarked.
  expect(screen.texts('[data-missing=wrong] h2')).toEqual(['Facings?', 'Price?']);
  // Not awaited, because its result depends on the dialog that is answered further down.
  void screen.get(UnsavedInput).mayLeave();
  await screen.settle();
  expect(screen.overlay().text).toContain('Discard your input?');
  await screen.overlay().press('Keep editing');
  expect([screen.field('Facings?')?.value, screen.field('Amount: Price?')?.value]).toEqual(['1.234,5', '1.234']);
  // Saving still goes through for the answers that are right, but the toast warns in place of
  // reporting success.
  await screen.tap('Save');
  expect(screen.toasts.pop()).toContain('without thousands separators');
  await screen.tap('Finalise');
  expect(screen.toasts.pop()).toContain('complete what is marked');
  await screen.fill('Facings?', '1234,5');
  await screen.fill('Amount: Price?', '');
  expect(await stored(screen)).toEqual({ 1: 'Anna', 2: '1234.5', 3: '' });
  await screen.tap('Save');
  expect(screen.toasts.pop()).toBe('Answers saved');
});

test('codes, currencies and products are picked from lists', async () => {
  const screen = await open();
  // Reads the inputs of the open dialog before dismissing it with the answer, which stands for the
  // user's choice. The inputs are returned so that the offered answers can be checked as well.
  const pick = async (field: string, answer: unknown) => {
    await screen.tap(field);
    const { inputs } = screen.overlay();
    await screen.overlay().dismiss(answer);
    await screen.settle();
    return inputs;
  };
  expect(await pick('Choose an answer', 'b')).toMatchObject({ question: 'Code?', answers: ['a', 'b'] });
  expect(await pick('Currency: EUR', 'VND')).toMatchObject({ answers: ['EUR', 'VND'] });
  await pick('Choose a product', { id: 812, name: 'Wall paint' });
  expect(screen.text()).toContain('Wall paint');
  // Choosing a currency alone already creates a row for question 3, with null as its answer. That
  // row doesn't count as answered, hence 2 of 8. The product is stored by its id as text.
  expect(await stored(screen)).toEqual({ 3: null, 5: 'b', 7: '812' });
  expect(screen.text()).toContain('2 / 8');
  await screen.tap('Clear: Best seller?');
  // Clearing empties the answer and leaves its row in place.
  expect(await stored(screen)).toMatchObject({ 7: null });
});

test('a picture goes up before the answer that names it, and can be deleted', async () => {
  const screen = await open();
  await screen.get(DeviceFiles).write('file:///camera/new.png', new Blob(['x']));
  await screen.tap('Add pictures');
  await screen.overlay().press('Take a picture');
  await screen.settle();
  const [picture] = await screen.read(Attachment);
  const [answer] = await screen.read(SurveyAnswer);
  // The picture points to the answer by uuid, so the answer's row has to exist before the picture
  // is stored.
  expect(picture).toMatchObject({ related_model_uuid: answer.uuid, survey_uuid: 's', type_id: 220016, meta: '[]' });
  expect(answer.answer).toBe(JSON.stringify([picture.uuid]));
  // The answer's row is stored first but its upload is held until the picture has been queued,
  // which gives this order.
  expect(await uploads(screen)).toEqual(['survey_responses', 'attachments', 'survey_answers']);
  await screen.tap('Delete the picture');
  await screen.overlay().press('Yes');
  await screen.settle();
  expect(screen.text()).toContain('No pictures yet');
  // Without pictures the answer is an empty list, not null, and its row remains.
  expect([await screen.read(Attachment), await stored(screen)]).toEqual([[], { 8: '[]' }]);
});

// The stored name "far" has no attachment row here. It must survive both adding and deleting, or
// this device would drop a picture that another one contributed.
test('pictures that have not come to this device stay a part of the answer', async () => {
  const screen = await open(
    rowsOf(SurveyResponse, { uuid: 'r', survey_id: 1, respondable_id: 30, campaign_id: 4, complete: 0 }),
    rowsOf(SurveyAnswer, { uuid: 'a', survey_response_uuid: 'r', survey_question_id: 8, answer: '["far"]' }),
  );
  await screen.get(DeviceFiles).write('file:///camera/new.png', new Blob(['x']));
  await screen.tap('Add pictures');
  await screen.overlay().press('Take a picture');
  await screen.settle();
  const [picture] = await screen.read(Attachment);
  expect(await stored(screen)).toEqual({ 8: JSON.stringify(['far', picture.uuid]) });
  // One picture is on the device, so the button can only belong to the new one.
  await screen.tap('Delete the picture');
  await screen.overlay().press('Yes');
  await screen.settle();
  expect(await stored(screen)).toEqual({ 8: '["far"]' });
});

test('a finalised survey can be read, not changed', async () => {
  const screen = await open();
  // Refused at first because the required "Name?" has no answer yet.
  await screen.tap('Finalise');
  expect(screen.toasts.pop()).toContain('complete what is marked');
  await screen.fill('Name?', 'Anna');
  await screen.tap('Finalise');
  await screen.overlay().press('Yes');
  await screen.settle();
  expect(await screen.read(SurveyResponse)).toMatchObject([{ complete: 1, respondable_id: 30, campaign_id: 4 }]);
  // Completing the response is the last job in the queue and asks for the answers to be
  // synchronised with it.
  const last = (await screen.jobs()).at(-1);
  expect(last?.eventParams).toMatchObject({ table: 'survey_responses', options: { syncAnswers: true } });
  expect(screen.text()).not.toContain('Finalise');
  expect(screen.text()).not.toContain('Add pictures');
});

test('what was answered before is shown again; clearing asks first', async () => {
  const about = { survey_id: 1, respondable_id: 30 };
  const answer = (survey_question_id: number, answer: string) => ({
    ...{ uuid: `a${survey_question_id}`, survey_response_uuid: 'r', survey_question_id, answer },
  });
  // Two responses exist for the same survey and visit. The address names campaign 4, so the
  // answers of "r" are shown and "other" with campaign 0 is left alone.
  const screen = await open(
    rowsOf(
      SurveyResponse,
      { uuid: 'r', ...about, campaign_id: 4, complete: 0 },
      { uuid: 'other', ...about, campaign_id: 0 },
    ),
    rowsOf(SurveyAnswer, answer(1, 'Anna'), answer(7, '812'), answer(6, '["a"]')),
  );
  // Opening finds the stored response and adds none.
  expect(await screen.read(SurveyResponse)).toHaveLength(2);
  expect(screen.text()).toContain('3 / 8');
  expect([screen.field('Name?')?.value, screen.field('Red')?.checked]).toEqual(['Anna', true]);
  await screen.tap('Clear');
  await screen.overlay().press('Cancel');
  expect(await stored(screen)).toMatchObject({ 1: 'Anna' });
  await screen.tap('Clear');
  await screen.overlay().press('Clear');
  await screen.settle();
  // Exactly the three questions that had an answer are set to null; the other five get no rows.
  expect(await stored(screen)).toEqual({ 1: null, 6: null, 7: null });
});

test('a survey of a colleague is only read, and begins no second response', async () => {
  // The owner of the visit is another user than the one signed in, which makes the page read-only.
  const visit = rowsOf(Visit, { uuid: 'v', id: 30, owner_id: 8 });
  const screen = await open(visit);
  expect(screen.text()).toContain('not on this device');
  expect(screen.text()).not.toContain('Finalise');
  await screen.fill('Name?', 'Anna');
  await screen.leave();
  // The typed name reaches neither the database nor the queue, and leaving stores nothing either.
  expect([await screen.read(SurveyResponse), await screen.jobs()]).toEqual([[], []]);
});

test('a response begins with its first answer; a user without a currency chooses one', async () => {
  const screen = await openAt({ surveyUuid: 's', respondableId: '30' }, { user: { currency_id: null } });
  expect([await screen.read(SurveyResponse), await screen.jobs()]).toEqual([[], []]);
  // Zero is an answer like any other and is enough to store the response.
  await screen.fill('Facings?', '0');
  expect(await screen.read(SurveyResponse)).toMatchObject([{ survey_id: 1, respondable_id: 30, complete: 0 }]);
  await screen.tap('Currency: ');
  // The currency is chosen before there is an amount, and the amount typed afterwards must keep
  // it.
  await screen.overlay().dismiss('VND');
  await screen.fill('Amount: Price?', '9');
  expect(await screen.read(SurveyAnswer, { survey_question_id: 3 })).toMatchObject([{ answer_meta: 'VND' }]);
});

test('named by its uuid, a survey goes on with what the visit has, whatever its campaign', async () => {
  const begun = { uuid: 'r', survey_id: 1, respondable_id: 30, campaign_id: 4, complete: 0 };
  const screen = await openAt({ surveyUuid: 's', respondableId: '30' }, {}, rowsOf(SurveyResponse, begun));
  await screen.fill('Name?', 'Anna');
  await screen.tap('Finalise');
  await screen.overlay().press('Yes');
  await screen.settle();
  // The address gives no campaign, so the search goes by survey and visit alone. Finalising keeps
  // the response's campaign 4 rather than setting it to 0.
  expect(await screen.read(SurveyResponse)).toMatchObject([{ uuid: 'r', campaign_id: 4, complete: 1 }]);
});

test('a survey that was replaced still shows its answers', async () => {
  const about = { survey_id: 9, respondable_id: 30, complete: 1 };
  // The survey carries a deletion date and is opened all the same.
  const screen = await openAt(
    { surveyUuid: 'old', respondableId: '30' },
    {},
    rowsOf(Survey, { uuid: 'old', id: 9, title: 'Last year', deleted_at: '2024-05-01 10:00:00' }),
    rowsOf(SurveyQuestion, {
      uuid: 'q',
      id: 90,
      survey_id: 9,
      question: 'Who?',
      question_meta: '{}',
      type_id: Type.TEXT,
    }),
    rowsOf(SurveyResponse, { uuid: 'r', ...about }),
    rowsOf(
      SurveyAnswer,
      { uuid: 'a', survey_response_uuid: 'r', survey_question_id: 90, answer: 'Anna' },
      // Of a question that is asked no more.
      { uuid: 'b', survey_response_uuid: 'r', survey_question_id: 91, answer: 'Ben' },
    ),
  );
  // The count is 1 of 1 because the answer to question 91 is left out. The s flag lets the pattern
  // run across line breaks.
  expect([screen.text(), screen.field('Who?')?.value]).toEqual([expect.stringMatching(/Last year.*1 \/ 1/s), 'Anna']);
});

// The text "null" reads as visit 0, which counts as never sent. An unknown uuid leaves survey id
// 0, for which the device has no survey.
test.each([
  [{ surveyUuid: 's', respondableId: 'null' }, 'This visit is new.'],
  [{ surveyUuid: 'gone', respondableId: '30' }, 'not on this device'],
])('a survey that cannot be opened at %j says why', async (params, reason) => {
  const screen = await openAt(params, {});
  expect(screen.text()).toContain(reason);
});
