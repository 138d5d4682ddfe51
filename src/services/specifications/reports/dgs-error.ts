import { HttpFailure } from '../../../platform/http-client';

/** Why there is no report, in the words of the back end that refused. */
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

const unknownError = (): DgsError => ({ summary: 'Unknown Error!', explanation: '', errors: [] });

export function toDgsError(error: unknown, onUnreadable: (error: unknown) => void = () => undefined): DgsError {
  if (error instanceof ReportDataFailure) {
    const body = error.cause instanceof HttpFailure ? error.cause.error : '';
    const summary = 'Error retrieving Specification Data from Parvel';
    return { summary, explanation: `URL: ${error.url}`, errors: [body ?? ''] };
  }
  const refused = error instanceof HttpFailure && error.status === 400 && error.error?.startsWith(PREFIX);
  if (!refused) return unknownError();
  try {
    return readProblem(JSON.parse(error.error.slice(PREFIX.length)));
  } catch (unreadable) {
    onUnreadable(unreadable);
    return unknownError();
  }
}

function readProblem(body: DgsProblem & { error?: DgsProblem }): DgsError {
  const { message, properties } = body.error ?? body;
  const explanations = (properties?.errors ?? []).map(problem => problem.properties?.explanation);
  return {
    summary: message ?? unknownError().summary,
    explanation: properties?.explanation ?? '',
    errors: explanations.filter(text => !!text) as string[],
  };
}
