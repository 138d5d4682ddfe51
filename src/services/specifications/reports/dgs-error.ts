import { HttpFailure, NO_ANSWER, TIMED_OUT } from '../../../platform/http-client';

/** Why there is no report. Summary and explanation are texts of the back end that refused, or keys of ours. */
export interface DgsError {
  summary: string;
  explanation: string;
  errors: string[];
}

/** The main back end did not give the data that a report is made of. */
export class ReportDataFailure extends Error {
  constructor(
    readonly url: string,
    override readonly cause: unknown,
  ) {
    super('The data of the report could not be read.');
    this.name = 'ReportDataFailure';
  }
}

interface DgsProblem {
  message?: string;
  properties?: { explanation?: string; errors?: DgsProblem[] };
}

const PREFIX = 'ERROR: ';

const OWN_TEXTS = 'reports.message.error.';
const UNKNOWN = `${OWN_TEXTS}unknown`;

const without = (summary: string): DgsError => ({ summary, explanation: '', errors: [] });

/** The document may be made all the same. */
const unanswered = (reason: string): DgsError => ({
  ...without(`${OWN_TEXTS}${reason}`),
  explanation: `${OWN_TEXTS}perhapsMade`,
});

function nameFailure(error: unknown): DgsError {
  if (!(error instanceof HttpFailure)) return without(UNKNOWN);
  if (error.status === NO_ANSWER) return unanswered('noConnection');
  if (error.status === TIMED_OUT) return unanswered('tookTooLong');
  return without(error.statusText || `HTTP ${error.status}`);
}

export function toDgsError(error: unknown, onUnreadable: (error: unknown) => void = () => undefined): DgsError {
  if (error instanceof ReportDataFailure) {
    const body = error.cause instanceof HttpFailure ? error.cause.error : '';
    const summary = `${OWN_TEXTS}specificationData`;
    return { summary, explanation: `URL: ${error.url}`, errors: [body ?? ''] };
  }
  const refused = error instanceof HttpFailure && error.status === 400 && error.error?.startsWith(PREFIX);
  if (!refused) return nameFailure(error);
  try {
    return readProblem(JSON.parse(error.error.slice(PREFIX.length)));
  } catch (unreadable) {
    onUnreadable(unreadable);
    return nameFailure(error);
  }
}

function readProblem(body: DgsProblem & { error?: DgsProblem }): DgsError {
  const { message, properties } = body.error ?? body;
  const explanations = (properties?.errors ?? []).map(problem => problem.properties?.explanation);
  return {
    summary: message ?? UNKNOWN,
    explanation: properties?.explanation ?? '',
    errors: explanations.filter(text => !!text) as string[],
  };
}
