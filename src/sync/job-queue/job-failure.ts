import { isNetworkFailure, isRefusal, isStorageFull, isWelcomeLater } from '../../core/failure';
import type { QueueJob } from '../../data/entities/system';
import { UPLOAD } from './job-request';

/** Failed runs of a job in its whole life, network failures included. */
const LIFETIME_FAILURES = 6;

/** What the user has done must reach the server: unless it refuses, these are tried without an end. */
const ENDURING = [UPLOAD, 'submitReportToApproval'];

const isReportJob = ({ name }: Pick<QueueJob, 'name'>) => name.includes('specification_report_generation');

export interface FailureVerdict {
  attempts: number;
  max_retries: number;
  /** Nothing is wrong with the job itself. */
  isRecoverable: boolean;
  /** Its quota is used up, but it must arrive. */
  isStuck?: boolean;
  /** Why the job is given up; absent when it tries again. */
  canceledBecause?: string;
}

/** A failure that the job cannot help never uses up its own quota. */
export function judgeFailure(
  job: Pick<QueueJob, 'name' | 'attempts' | 'max_retries' | 'payload_value'>,
  error: unknown,
): FailureVerdict {
  const isRecoverable = isNetworkFailure(error) || isWelcomeLater(error) || isStorageFull(error);
  const { event = '' } = job.payload_value;
  const attempts = job.attempts + 1;
  const max_retries = job.max_retries + (isRecoverable ? 1 : 0);
  const verdict = { attempts, max_retries, isRecoverable };
  if (isReportJob(job)) {
    return {
      ...verdict,
      canceledBecause: 'Specification Report Export Job. Will not try to process again. Job canceled.',
    };
  }
  if (event === UPLOAD && isRefusal(error)) {
    return { ...verdict, canceledBecause: 'The server does not want the record as it is. Job canceled.' };
  }
  const mustArrive = ENDURING.includes(event);
  if (attempts < max_retries && (mustArrive || attempts < LIFETIME_FAILURES)) return verdict;
  if (mustArrive && !isRefusal(error)) return { ...verdict, isStuck: true };
  return { ...verdict, canceledBecause: 'Job reached its quota of tries. Job canceled.' };
}
