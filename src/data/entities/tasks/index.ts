import { AssortmentPlan } from './assortment-plan.entity';
import { Attachment } from './attachment.entity';
import { Case } from './case.entity';
import { Document } from './document.entity';
import { DocumentFolder } from './document-folder.entity';
import { Task } from './task.entity';
import { UnitType } from './unit-type.entity';

export const taskModels = {
  Task,
  Case,
  Attachment,
  DocumentFolder,
  Document,
  AssortmentPlan,
  UnitType,
};

export * from './assortment-plan.entity';
export * from './attachment.entity';
export * from './case.entity';
export * from './document.entity';
export * from './document-folder.entity';
export * from './task.entity';
export * from './unit-type.entity';
export * from './attachment.enums';
export * from './case.enums';
export * from './task.enums';
