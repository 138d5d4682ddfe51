import type { ProviderToken } from '@angular/core';
import { utcNow } from '../core/dates';
import { ApprovalStatus, VisitStatus } from '../data/entities/visits';
import { TaskStatus } from '../data/entities/tasks';
import { AccountContactService } from '../services/accounts/account-contact.service';
import { AddressService } from '../services/accounts/address.service';
import { ModelClassName } from '../services/common/model-classes';
import { TaskService } from '../services/crm/task.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { SpecificationBuildingPartService } from '../services/specifications/specification-building-part.service';
import { SpecificationSectionService } from '../services/specifications/specification-section.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { SpecificationSurfaceService } from '../services/specifications/surfaces/specification-surface.service';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { VisitPlanTemplateService } from '../services/visits/visit-plan-template.service';
import { VisitService } from '../services/visits/visit.service';

interface Parent {
  id: number | null;
  uuid: string;
}

/** What a user of the simulation of two devices does with the records of a table. */
export interface SimulatedTable {
  service: ProviderToken<unknown>;
  /** He changes these; the first one is filled from the beginning. */
  columns: string[];
  /** Without it he makes none. */
  create?(parent: Parent): object;
  /** The resource of the records that these belong to, and the column that names them. */
  parent?: [resource: string, link: string];
  canDelete?: boolean;
}

const owned = { owner_id: 1 };
const ofAccount = { account_id: 1 };

/** By the server's names of them, parents first. */
export const simulatedTables: Record<string, SimulatedTable> = {
  tasks: {
    service: TaskService,
    columns: ['subject', 'description'],
    create: () => ({
      ...owned,
      taskable_id: 1,
      taskable_type: ModelClassName.ACCOUNT,
      status_id: TaskStatus.PLANNED,
    }),
  },
  contacts: { service: AccountContactService, columns: ['phone', 'email'], create: () => ofAccount },
  addresses: { service: AddressService, columns: ['address', 'city'], create: () => ofAccount },
  visits: {
    service: VisitService,
    columns: ['location', 'visit_notes'],
    create: () => ({ ...owned, ...ofAccount, status_id: VisitStatus.PLANNED }),
    canDelete: true,
  },
  'calendar-events': {
    service: CalendarEventService,
    columns: ['subject', 'location'],
    parent: ['visits', 'eventable_uuid'],
    create: ({ uuid }) => ({
      ...{ eventable_uuid: uuid, eventable_type: ModelClassName.VISIT },
      ...{ start: '2024-03-20 10:00:00', end: '2024-03-20 11:00:00' },
    }),
  },
  'direct-orders': {
    service: DirectOrderService,
    columns: ['logistics_notes', 'customer_reference'],
    create: () => ({
      ...{ ...owned, ...ofAccount, pricelist_id: 1, campaign_id: 0 },
      ...{ order_date: utcNow(), approval_status_id: ApprovalStatus.OPEN },
    }),
  },
  'direct-order-products': {
    service: DirectOrderProductService,
    columns: ['quantity'],
    parent: ['direct-orders', 'direct_order_uuid'],
    // Not deleted: one that is changed elsewhere gets another uuid, which both devices would know in this one process.
    create: ({ uuid, id }) => ({ direct_order_uuid: uuid, direct_order_id: id, product_id: 1 }),
  },
  'visit-plan-templates': {
    service: VisitPlanTemplateService,
    columns: ['name'],
    create: () => owned,
    canDelete: true,
  },
  specifications: { service: SpecificationService, columns: ['name', 'visit_notes'] },
  'specification-building-parts': {
    service: SpecificationBuildingPartService,
    columns: ['owner_id'],
    parent: ['specifications', 'specification_id'],
    create: ({ id }) => ({ specification_id: id, building_part_id: 1 }),
    canDelete: true,
  },
  'specification-surfaces': {
    service: SpecificationSurfaceService,
    columns: ['name', 'comments'],
    parent: ['specification-building-parts', 'specification_building_part_uuid'],
    create: ({ uuid }) => ({ specification_building_part_uuid: uuid }),
    canDelete: true,
  },
  'specification-sections': {
    service: SpecificationSectionService,
    columns: ['name', 'description'],
    parent: ['specifications', 'specification_id'],
    create: ({ id }) => ({ specification_id: id, section_id: 1 }),
    canDelete: true,
  },
};
