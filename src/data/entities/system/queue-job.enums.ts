export enum QueueJobPriority {
  /** For what needs the changes that wait, also those that the user makes meanwhile. */
  LAST = 50,
  LOW = 100,
  MEDIUM = 500,
  HIGH = 1000,
}

export enum QueueJobStatus {
  NEW = 'new',
  PROCESSING = 'processing',
  PROCESSED = 'processed',
  FAIL = 'fail',
  CANCELED = 'canceled',
}

export enum JobResult {
  Completed = 0,
  FatalError = 1,
  RetryableError = 2,
}
