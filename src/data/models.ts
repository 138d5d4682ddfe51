import { accountModels } from './entities/accounts';
import { catalogModels } from './entities/catalog';
import { linkModels } from './entities/links';
import { orderModels } from './entities/orders';
import { projectModels } from './entities/projects';
import { referenceModels } from './entities/reference';
import { surveyModels } from './entities/surveys';
import { systemModels } from './entities/system';
import { taskModels } from './entities/tasks';
import { visitModels } from './entities/visits';

export type ModelClass<T = object> = new () => T;

/** Every table of a user's database by its display name. Class names do not survive minification, these keys do. */
export const models: Record<string, ModelClass> = {
  ...accountModels,
  ...catalogModels,
  ...linkModels,
  ...orderModels,
  ...projectModels,
  ...referenceModels,
  ...surveyModels,
  ...systemModels,
  ...taskModels,
  ...visitModels,
};

/** These tables have no name to show. */
export const UNNAMED_TABLES = ['account_owner_delegation', 'local_edits', 'owner_delegations', 'sap_transfer_orders'];
