import { OpportunityPhase } from '../../data/entities/links';

/** The phases in their order, each with the chance of a sale that entering it stands for. */
export const opportunityPhases = [
  { id: OpportunityPhase.IDENTIFICATION, name: 'identification', commercialProbability: 0 },
  { id: OpportunityPhase.VALIDATION, name: 'validation', commercialProbability: 10 },
  { id: OpportunityPhase.ANALYZE, name: 'analyze', commercialProbability: 25 },
  { id: OpportunityPhase.PROPOSAL, name: 'proposal', commercialProbability: 50 },
  { id: OpportunityPhase.COMMITMENT, name: 'commitment', commercialProbability: 80 },
  { id: OpportunityPhase.IMPLEMENTATION, name: 'implementation', commercialProbability: 90 },
  { id: OpportunityPhase.SUPPORT, name: 'support', commercialProbability: 100 },
];

export type PhaseStep = (typeof opportunityPhases)[number];
