import { LocalEdits } from './local-edits.entity';
import { QueueJob } from './queue-job.entity';
import { StandardListItem } from './standard-list-item.entity';

export const systemModels = { LocalEdits, QueueJob, StandardListItem };

export * from './country.enum';
export * from './local-edits.entity';
export * from './queue-job.entity';
export * from './queue-job.enums';
export * from './standard-list-item.entity';
