/*
 * Translates between what the survey page holds for a question and the text columns answer and
 * answer_meta. decodeAnswer picks the shape by question type, while encodeAnswer recognises it by
 * its keys, so a new shape needs a key of its own. The checks on top tell wrong input from missing
 * input and decide whether a survey is complete.
 */
import { parseUtc, DATE_FORMAT } from '../../core/dates';
import { parseJson } from '../../core/json';
import type { Product } from '../../data/entities/orders';
import { type SurveyAnswer, type SurveyQuestion, SurveyQuestionType } from '../../data/entities/surveys';
import type { Attachment } from '../../data/entities/tasks';
import { typedNumber } from '../../ui/form/typed-number';

/**
 * Keyed by option. A tick taken back may stay as false; encoding drops it.
 */
export interface Ticks {
  ticked: Record<string, boolean>;
}

/** Typed for a number, but none: it is shown, not stored. */
export interface NoNumber {
  typed: string;
}

export interface Money {
  currency?: string;
  /** Never given, it leaves the stored amount as it is. */
  amount?: string | NoNumber;
}

export interface ChosenProduct {
  product: Pick<Product, 'id' | 'name'>;
}

export interface Pictures {
  attachments: Attachment[];
}

/** What the page holds for one question. */
export type AnswerEntry = string | null | NoNumber | Ticks | Money | ChosenProduct | Pictures;
/**
 * The key is the id of the question.
 */
export type Answers = ReadonlyMap<number, AnswerEntry>;

export type StoredAnswer = Pick<SurveyAnswer, 'answer' | 'answer_meta'>;

/** What a stored answer only refers to. */
export interface Referred {
  /**
   * Used when neither the entry nor the stored row names a currency.
   */
  userCurrency: string;
  product?: Pick<Product, 'id' | 'name'> | null;
  attachments?: Attachment[];
}

const CURRENCY_CODE_LENGTH = 3;

/** As it is stored: with a point. */
export const numberEntry = (typed: string): string | NoNumber =>
  Number.isNaN(typedNumber(typed)) ? { typed } : typed.replace(',', '.');

/**
 * The test for null is needed because typeof null is 'object' and the in operator throws on null.
 */
export const isNoNumber = (entry: unknown): entry is NoNumber =>
  typeof entry === 'object' && entry !== null && 'typed' in entry;

/** Whether the user has to correct it. */
export const isWrong = (entry: AnswerEntry | undefined): boolean =>
  isNoNumber(entry) || isNoNumber((entry as Money | null | undefined)?.amount);

/**
 * Either key is enough, since an entry may hold a currency before an amount is typed.
 */
const isMoney = (entry: AnswerEntry): entry is Money =>
  typeof entry === 'object' && !!entry && ('currency' in entry || 'amount' in entry);

/** A currency without its amount is no answer. Ticks count as soon as they exist, whatever they hold. */
export const isAnswered = (entry: AnswerEntry | undefined): boolean =>
  !!entry && !isWrong(entry) && (!isMoney(entry) || !!entry.amount);

export const countAnswered = (answers: Answers): number => [...answers.values()].filter(isAnswered).length;

/**
 * An optional question may stay empty, but an entry that is no number holds the survey open there
 * too.
 */
export const isComplete = (questions: Pick<SurveyQuestion, 'id' | 'required'>[], answers: Answers): boolean =>
  questions.every(({ id, required }) => (required ? isAnswered(answers.get(id!)) : !isWrong(answers.get(id!))));

/** The columns to store. */
export function encodeAnswer(entry: AnswerEntry, userCurrency: string): Partial<StoredAnswer> {
  // Texts and null have to leave first: the in operator below throws on them.
  if (entry === null || typeof entry === 'string') return { answer: entry };
  // Null replaces a number stored earlier, so the old one does not pass for the answer.
  if (isNoNumber(entry)) return { answer: null };
  if ('ticked' in entry) {
    return { answer: JSON.stringify(Object.keys(entry.ticked).filter(key => entry.ticked[key])) };
  }
  if ('product' in entry) return { answer: String(entry.product.id) };
  if ('attachments' in entry) return { answer: JSON.stringify(entry.attachments.map(({ uuid }) => uuid)) };
  // Money is the one shape left here. An undefined amount keeps the answer column out of the
  // update, while an empty one is written and clears it.
  const { currency, amount } = entry;
  return {
    answer_meta: currency || userCurrency,
    ...(amount === undefined ? {} : { answer: isNoNumber(amount) ? null : amount }),
  };
}

/** Undefined when the stored text is no answer to such a question. */
export function decodeAnswer(
  type: number,
  { answer, answer_meta }: StoredAnswer,
  { userCurrency, product, attachments = [] }: Referred,
): AnswerEntry | undefined {
  switch (type) {
    case SurveyQuestionType.MULTIPLE_CHOICE_DROPDOWN: {
      // Text that does not parse falls back to null, which is no list, so the result is undefined
      // rather than empty ticks.
      const keys = parseJson<unknown>(answer, null);
      return Array.isArray(keys) ? { ticked: Object.fromEntries(keys.map(key => [String(key), true])) } : undefined;
    }
    case SurveyQuestionType.DATE:
      return readDay(answer);
    case SurveyQuestionType.ATTACHMENT:
      // The attachments decide, not the stored text; without any, the question counts as
      // unanswered.
      return attachments.length ? { attachments } : null;
    case SurveyQuestionType.SINGLE_CHOICE_PRODUCT_DROPDOWN:
      // Without the product at hand the stored number is kept as text, so saving again does not
      // lose it.
      return answer && product ? { product } : answer;
    case SurveyQuestionType.CURRENCY:
      // A null answer leaves amount out instead of setting it, so a later encoding does not touch
      // the stored amount.
      return { currency: readCurrency(answer_meta) || userCurrency, ...(answer === null ? {} : { amount: answer }) };
    default:
      return answer;
  }
}

function readDay(text: string | null): string | null {
  // Empty text and text that is no date both give null, so the question reads as unanswered.
  const time = text ? parseUtc(text) : null;
  return time?.isValid() ? time.format(DATE_FORMAT) : null;
}

function readCurrency(meta: string | null): string | undefined {
  // The column holds either a bare code such as 'EUR' or an object as JSON:
  // '{"sum_currency":"USD"}' gives 'USD'. Undefined lets the caller fall back to the user's
  // currency.
  if (meta?.length === CURRENCY_CODE_LENGTH) return meta;
  return parseJson<{ sum_currency?: string }>(meta, {}).sum_currency;
}
