/*
 * Fills the sales pipeline with competitors, 75 opportunities and the phases these went through.
 * Age, phase and outcome are drawn first and depend on each other; the columns of the row are then
 * derived from them so that status, closing date and reasons agree. It reads the projects from the
 * world, so these must have been added before.
 */
import { type Customer, currencyId } from './accounts.ts';
import { itemId, itemIds } from './std-lists.ts';
import type { Team } from './users.ts';
import { countryId } from './words/countries.ts';
import { numberedLists, productCategories } from './words/std-lists.ts';
import { date, DAY, stamp, type Stored, type World } from './world.ts';

const subjects = [
  'Lacquer line for kitchen fronts',
  'Coating of steel stairs',
  'Frame contract facade maintenance',
  'Wood stain for garden houses',
  'Powder coating of radiators',
  'Primer for trailer chassis',
  'Floor coating distribution centre',
  'Switch to water-borne enamel',
  'Fire-retardant coating school',
  'Repaint of container units',
];

/** Categories that go with each business unit. */
const categories = [
  [1, 9],
  [10, 15],
  [16, 22],
  [17, 19],
] as const;

/**
 * The id of a reason is the first number plus its position in the list, so the order of that list
 * matters.
 */
const [firstCloseReason, closeReasons] = numberedLists['SelectionOpportunityCloseReason']!;

export function addOpportunities(world: World, customers: Customer[], { by, sellers }: Team, showcase: Customer): void {
  const random = world.random('opportunities');
  const country_id = countryId[world.edition];
  const demo = by['demo']!;
  const competitors = ['Lumera', 'Coloria', 'Noordverf', 'Hanzelak', 'Delta Coatings'].map(name =>
    world.add('competitors', {
      name,
      status_id: 1,
      country_id,
      visible_for_ids: '[]',
      business_area_id: 1,
      owner_id: demo.id,
    }),
  );
  const projects = world.rows('projects');
  const phases = itemIds('SelectionOpportunityPhase').length;
  // Must find at least one customer for each owner used below, because an account is picked from
  // the result.
  const own = (owner: Stored) => customers.filter(({ account }) => account.owner_id === owner.id);
  for (let count = 0; count < 75; count++) {
    // The first 30 go to demo, the next 15 to fatima and the last 30 to random sellers. The first
    // three of demo are placed at the showcase customer.
    const owner = count < 30 ? demo : count < 45 ? by['fatima']! : random.pick(sellers).user;
    const { account } = count < 3 ? showcase : random.pick(own(owner));
    const owner_id = owner.id;
    // The first ones of a pipeline stand in one phase each.
    const place = count < 30 ? count : count - 30;
    // True while a pipeline still has a phase to show, for the first two owners.
    const inOrder = count < 45 && place < phases;
    // Later phases belong to older opportunities: place 3 gives 20 + 3 * 40 = 140 days.
    const age = inOrder ? 20 + place * 40 : random.int(5, 330);
    // Elsewhere the age limits the phase, about one per 40 days: at 90 days the highest is 3, or
    // the last phase if there are fewer.
    const phase = inOrder ? place : random.int(0, Math.min(phases - 1, Math.ceil(age / 40)));
    // Those in order stay open, so the phases they show remain in the open pipeline.
    const closed = !inOrder && age > 120 && random.chance(0.4);
    const won = closed && random.chance(0.6);
    const value = random.int(5, 250) * 1000;
    // Picks the range of categories and, further down, the owning unit at the same position; both
    // lists must keep the same order.
    const unit = random.int(0, 3);
    const [lowest, highest] = categories[unit]!;
    // Counts from 1, so the lookup of its subcategories below subtracts 1.
    const category = random.int(lowest, highest);
    // None, one or two. The first also serves as the competing brand and, for a lost opportunity,
    // as the winner.
    const inPlay = random.sample(competitors, random.int(0, 2)).map(({ id }) => id);
    // A position in the reasons, or null unless lost. Position 0 is valid, so the columns below
    // compare with null instead of testing for truth.
    const reason = closed && !won ? random.int(0, closeReasons.length - 1) : null;
    const created = world.atWork(age, random);
    // A closed opportunity has a closing date 5 to 60 days back, an open one 10 to 240 days ahead.
    // Volumes follow from the value: 100,000 gives 12,500 litres and 3,333 gallons.
    const opportunity = world.add('account-opportunities', {
      account_id: account.id,
      project_id: random.chance(0.15) ? random.pick(projects).id : null,
      name: `${subjects[count % subjects.length]}, ${account['name']}`,
      type_id: itemId('SelectionOpportunityType', random.chance(0.85) ? 'Opportunity' : 'Risk'),
      phase_id: itemIds('SelectionOpportunityPhase')[phase],
      planned_closing_date: date(world.day(closed ? -random.int(5, 60) : random.int(10, 240))),
      opportunity_classification_id: random.pick(itemIds('SelectionOpportunityClassification')),
      currency_id: currencyId(world),
      technical_probability_percentage: random.int(4, 10) * 10,
      commercial_probability_percentage: random.int(2, 9) * 10,
      estimated_yearly_value: value,
      estimated_yearly_volume: Math.round(value / 8),
      est_total_volume_liters: Math.round(value / 8),
      est_total_volume_us_gallons: Math.round(value / 30),
      market_segment_level_1_id: random.pick(itemIds('SelectionOpportunityMarketSegmentLevel1')),
      opportunity_category: null,
      volume_unit_id: itemId('SelectionOpportunityVolumeUnit', 'Liters'),
      description: 'Samples were tested on site; the customer compares two offers.',
      competitor_brand_id: inPlay[0] ?? null,
      price_list_id: null,
      pipeline_phase: 'Qualified',
      sales_method_id: random.pick(itemIds('SelectionOpportunitySalesMethod')),
      year_1_percentage: 40,
      year_2_percentage: 80,
      year_3_percentage: 100,
      year_4_percentage: 100,
      year_5_percentage: 100,
      ibp_demand_plan_id: random.pick(itemIds('SelectionOpportunityIBPDemandPlan')),
      close_reason_id: reason === null ? null : firstCloseReason + reason,
      close_reason: reason === null ? null : closeReasons[reason],
      specification_approved: random.chance(0.3) ? 1 : 0,
      secured: won ? 1 : 0,
      status_id: itemId('SelectionOpportunityStatus', closed ? (won ? 'Closed as won' : 'Closed as lost') : 'Open'),
      originating_lead_id: null,
      primary_vh_brand_id: random.pick(itemIds('SelectionPrimaryVhBrands')),
      duration: age,
      competitors_ids: inPlay,
      sub_bu_owner_id: itemIds('SelectionOpportunitySubBuOwner')[unit],
      product_category_id: 8930000 + category,
      product_sub_category_id: 8940000 + random.pick(productCategories[category - 1]![1]),
      function_id: random.pick(itemIds('SelectionOpportunityFunction')),
      chemistry_id: random.pick(itemIds('SelectionOpportunityChemistry')),
      solvent_technology_id: random.pick(itemIds('SelectionOpportunitySolventTechnology')),
      curing_technology_id: random.pick(itemIds('SelectionOpportunityCuringTechnology')),
      lost_to_competitor_id: closed && !won ? (inPlay[0] ?? null) : null,
      owner_id,
      created_at: stamp(created),
    });
    // Writes one row for each phase up to the current one, starting with the first.
    for (let entered = 0; entered <= phase; entered++) {
      // Spreads the entries evenly over the age. With phase 3 and 140 days they fall 0, 35, 70 and
      // 105 days after creation; dividing by phase + 1 keeps the last one before now.
      const created_at = stamp(created + (entered / (phase + 1)) * age * DAY);
      world.add('account-opportunity-phases', {
        account_opportunity_id: opportunity.id,
        phase_id: itemIds('SelectionOpportunityPhase')[entered],
        owner_id,
        created_at,
      });
    }
  }
}
