/*
 * Pins how survey answers are written to their two text columns and read back, and which entries
 * count as answered. The encoding cases compare the columns to be stored; the decoding cases start
 * from such columns and a question type.
 */
import { SurveyQuestionType as Type } from '../../data/entities/surveys';
import type { Attachment } from '../../data/entities/tasks';
import { type AnswerEntry, countAnswered, decodeAnswer, encodeAnswer, isComplete } from './answer-codec';

const product = { id: 812, name: 'Wall paint' };
/**
 * Encoding reads nothing but the uuid of a picture, so the cast stands in for complete
 * attachments.
 */
const attachments = [{ uuid: 'a' }, { uuid: 'b' }] as Attachment[];

// In the case of ticks, JavaScript lists the keys 2 and 10 in ascending order before x, although
// 10 was ticked before 2; 3 is false and drops out.
test.each<[string, AnswerEntry, object]>([
  ['a text as it was typed', '1-2.3.4', { answer: '1-2.3.4' }],
  ['an emptied text', '', { answer: '' }],
  [
    'ticks in the order of numbers, then of ticking',
    { ticked: { x: true, 10: true, 2: true, 3: false } },
    { answer: '["2","10","x"]' },
  ],
  ['ticks that were all taken back', { ticked: { a: false } }, { answer: '[]' }],
  ['a product', { product }, { answer: '812' }],
  ['pictures', { attachments }, { answer: '["a","b"]' }],
  ['a sum', { currency: 'EUR', amount: '5' }, { answer: '5', answer_meta: 'EUR' }],
  ['a sum in the own currency', { amount: '5' }, { answer: '5', answer_meta: 'VND' }],
  ['a currency alone leaves the amount', { currency: 'EUR' }, { answer_meta: 'EUR' }],
  ['an emptied amount does not come back', { currency: 'EUR', amount: '' }, { answer: '', answer_meta: 'EUR' }],
])('stores %s', (_, entry, row) => {
  // VND is the user's own currency, which steps in where an entry names none.
  expect(encodeAnswer(entry, 'VND')).toEqual(row);
});

// The columns are name, question type, answer, answer_meta and expected entry. In the case of
// days, 23:30 at two hours behind UTC is 01:30 UTC on the next day, hence 2024-05-04.
test.each<[string, number, string | null, string | null, AnswerEntry | undefined]>([
  ['quantities with their decimals', Type.QUANTITY, '12.5', null, '12.5'],
  ['ticks', Type.MULTIPLE_CHOICE_DROPDOWN, '["2","x"]', null, { ticked: { 2: true, x: true } }],
  ['damaged ticks', Type.MULTIPLE_CHOICE_DROPDOWN, 'x', null, undefined],
  ['days', Type.DATE, '2024-05-03T23:30:00-02:00', null, '2024-05-04'],
  ['no day', Type.DATE, '', null, null],
  ['pictures whatever the text says', Type.ATTACHMENT, '["remote"]', null, { attachments }],
  ['products', Type.SINGLE_CHOICE_PRODUCT_DROPDOWN, '812', null, { product }],
  ['sums', Type.CURRENCY, '5', 'EUR', { currency: 'EUR', amount: '5' }],
  ['sums of the office', Type.CURRENCY, '5', '{"sum_currency":"USD"}', { currency: 'USD', amount: '5' }],
  ['sums without a currency', Type.CURRENCY, null, null, { currency: 'VND' }],
  ['texts', Type.RADIO, 'Red', null, 'Red'],
])('reads %s', (_, type, answer, answer_meta, entry) => {
  // Product and pictures are supplied in every case, so the question type alone decides whether
  // they are used.
  expect(decodeAnswer(type, { answer, answer_meta }, { userCurrency: 'VND', product, attachments })).toEqual(entry);
});

test('a product that is no longer offered keeps its number', () => {
  // No product is passed along here, as when the product has left the range. The text survives, so
  // encoding it again stores 812.
  const row = { answer: '812', answer_meta: null };
  expect(decodeAnswer(Type.SINGLE_CHOICE_PRODUCT_DROPDOWN, row, { userCurrency: '' })).toBe('812');
});

test('required questions hold the survey open; 0 and empty lists are answers, a currency alone is none', () => {
  const questions = [
    { id: 1, required: true },
    { id: 2, required: false },
  ];
  // Question 1 is required and has no entry; the answer to question 2 does not make up for it.
  expect(isComplete(questions, new Map([[2, 'x']]))).toBe(false);
  expect(isComplete(questions, new Map([[1, '0']]))).toBe(true);
  const answers = new Map<number, AnswerEntry>([
    [3, ''],
    [4, null],
    [5, '0'],
    [6, { ticked: {} }],
    [7, { currency: 'EUR' }],
    [8, { currency: 'EUR', amount: '' }],
    [9, { currency: 'EUR', amount: '0' }],
  ]);
  // Questions 5, 6 and 9 count: the text '0', the empty ticks and the sum with amount '0'.
  expect(countAnswered(answers)).toBe(3);
});
