/*
 * Collects the link entities, from account groups to opportunities, in one map of classes and also
 * exports them one by one. Both lists are kept by hand, so an entity added to one has to be added
 * to the other.
 */
import { AccountAccountGroup } from './account-account-group.entity';
import { AccountGroup } from './account-group.entity';
import { AccountOpportunityPhase } from './account-opportunity-phase.entity';
import { AccountOwnerDelegation } from './account-owner-delegation.entity';
import { AccountProductCluster } from './account-product-cluster.entity';
import { AccountRelationship } from './account-relationship.entity';
import { Competitor } from './competitor.entity';
import { Opportunity } from './opportunity.entity';
import { OwnerDelegation } from './owner-delegation.entity';
import { RelationshipType } from './relationship-type.entity';

/**
 * Keys follow the imported class names through the shorthand form. The opportunity enums are only
 * exported below, since the map holds entity classes.
 */
export const linkModels = {
  AccountGroup,
  AccountAccountGroup,
  AccountRelationship,
  RelationshipType,
  OwnerDelegation,
  AccountOwnerDelegation,
  AccountProductCluster,
  Competitor,
  Opportunity,
  AccountOpportunityPhase,
};

export * from './account-account-group.entity';
export * from './account-group.entity';
export * from './account-opportunity-phase.entity';
export * from './account-owner-delegation.entity';
export * from './account-product-cluster.entity';
export * from './account-relationship.entity';
export * from './competitor.entity';
export * from './opportunity.entity';
export * from './owner-delegation.entity';
export * from './relationship-type.entity';
export * from './opportunity.enums';
