import type { SurveyAnswer } from '../../data/entities/surveys';
import { isDue } from '../../data/row-stamps';

export type IncomingAnswer = Partial<SurveyAnswer>;

export interface MergedAnswers {
  answers: IncomingAnswer[];
  /** Stored answers whose place one of another uuid takes. */
  replaced: { uuid: string; by: string }[];
}

const pairOf = ({ survey_response_uuid, survey_question_id, uuid }: IncomingAnswer): string =>
  survey_response_uuid && survey_question_id ? `${survey_response_uuid}/${survey_question_id}` : `${uuid}`;

const present = (answer: IncomingAnswer): IncomingAnswer =>
  Object.fromEntries(Object.entries(answer).filter(([, value]) => value !== undefined));

/** The device has an answer that the server has not seen and that is later than the one received. */
const isOutdated = (received: IncomingAnswer, stored: IncomingAnswer): boolean =>
  !!received.noRefreshUpdateAt && isDue(stored) && (stored.updated_at ?? '') > (received.updated_at ?? '');

/** A response holds one answer to a question: each given answer is merged into the stored one. */
export function mergeAnswers(given: readonly IncomingAnswer[], stored: readonly IncomingAnswer[]): MergedAnswers {
  const known = Map.groupBy(stored, pairOf);
  const merged = new Map<string, IncomingAnswer>();
  const replaced: MergedAnswers['replaced'] = [];
  for (const answer of given.map(present)) {
    const pair = pairOf(answer);
    const before = known.get(pair) ?? [];
    const others = before.filter(({ uuid }) => answer.uuid && uuid !== answer.uuid);
    if (others.some(other => isOutdated(answer, other))) continue;
    const base =
      before.find(({ uuid }) => uuid === answer.uuid) ?? before.find(({ deleted_at }) => !deleted_at) ?? before[0];
    const result = base ? { ...base, ...answer, deleted_at: answer.deleted_at ?? null } : answer;
    for (const { uuid } of others) if (uuid) replaced.push({ uuid, by: answer.uuid! });
    merged.set(pair, result);
    known.set(pair, [result]);
  }
  return { answers: [...merged.values()], replaced };
}
