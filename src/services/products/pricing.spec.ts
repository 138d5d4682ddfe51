/*
 * Tests pricing in two halves. The first feeds terms straight into productPrice and needs no
 * database. The second opens a test database once, replaces the stored rules before each case and
 * asks the calculation service which rule wins. There the names of the rules double as their
 * uuids, so a failure shows which rule was chosen.
 */
import { environment } from '../../core/environment';
import { PricingRuleType, type PricingRule } from '../../data/entities/orders';
import { createEngine } from '../../testing/engine';
import { PricingRuleCalculationService } from './pricing-rule-calculation.service';
import { PricingRuleService } from './pricing-rule.service';
import { ProductGroupService } from './product-group.service';
import { type PriceTerms, productPrice } from './product-price';

const { NET_PRICE, PERCENTAGE_DISCOUNT, SCALE_DISCOUNT } = PricingRuleType;

describe('price of a quantity', () => {
  const rule = (pricing_rule_type_id: number, value: number | null) => ({ pricing_rule_type_id, value });
  // Worked from a list price of 200: three pieces less 10% are 540; 10 and 15 add up to 25% off,
  // which leaves 150; a net price of 120 replaces the 200 and still loses the user's 10%, which
  // leaves 108. Discounts of 60 and 50 make 110%, so the price falls to -20: nothing stops it at
  // zero.
  const cases: [string, Omit<PriceTerms, 'product'> & { listprice?: unknown }, number][] = [
    ['list price', {}, 200],
    ['quantity and discount of the user', { quantity: 3, userDiscountPercentage: 10 }, 540],
    ['both discounts added', { userDiscountPercentage: 10, pricingRule: rule(PERCENTAGE_DISCOUNT, 15) }, 150],
    ['net price', { userDiscountPercentage: 10, pricingRule: rule(NET_PRICE, 120) }, 108],
    ['scales are not applied', { pricingRule: rule(SCALE_DISCOUNT, 50) }, 200],
    ['more than everything off', { userDiscountPercentage: 60, pricingRule: rule(PERCENTAGE_DISCOUNT, 50) }, -20],
    ['texts of form fields', { quantity: '2' as never, userDiscountPercentage: '10' as never }, 360],
    ['emptied quantity', { quantity: '' as never }, 0],
    ['no list price', { listprice: null }, 0],
    ['rule without value', { pricingRule: rule(PERCENTAGE_DISCOUNT, null) }, 200],
  ];
  // The default of 200 replaces only an undefined list price, so the case with null really passes
  // null. The comparison allows for floating point error.
  test.each(cases)('%s', (_name, { listprice = 200, ...terms }, price) => {
    expect(productPrice({ product: { listprice: listprice as number }, ...terms })).toBeCloseTo(price, 9);
  });
});

describe('the rule that applies', () => {
  // The ids all differ, so a value compared with the wrong column cannot match by chance. No group
  // is stored under LOST_GROUP.
  const [ACCOUNT, ACCOUNT_GROUP, PRODUCT, OWN_GROUP, PARENT_GROUP, LOST_GROUP] = [7, 8, 9, 21, 20, 99];
  // Surrounds the tested day, 2024-03-05. Rules that set a date of their own override it.
  const year = { start_date: '2024-01-01', end_date: '2024-12-31' };
  const net = { pricing_rule_type_id: NET_PRICE };
  const off = { pricing_rule_type_id: PERCENTAGE_DISCOUNT };
  const rules: Record<string, Partial<PricingRule>> = {
    net: { ...net, account_id: ACCOUNT, product_id: PRODUCT },
    'account, product': { ...off, account_id: ACCOUNT, product_id: PRODUCT },
    'group, product': { ...off, account_group_id: ACCOUNT_GROUP, product_id: PRODUCT },
    'account, own group': { ...off, account_id: ACCOUNT, product_group_id: OWN_GROUP },
    'account, parent': { ...off, account_id: ACCOUNT, product_group_id: PARENT_GROUP },
    'group, parent': { ...off, account_group_id: ACCOUNT_GROUP, product_group_id: PARENT_GROUP },
    ended: { ...net, account_id: ACCOUNT, product_id: PRODUCT, end_date: '2024-03-04' },
    'not begun': { ...net, account_id: ACCOUNT, product_id: PRODUCT, start_date: '2024-03-06' },
    'without end': { ...net, account_id: ACCOUNT, product_id: PRODUCT, end_date: null },
    'today only': {
      ...net,
      account_id: ACCOUNT,
      product_id: PRODUCT,
      start_date: '2024-03-05 00:00:00',
      end_date: '2024-03-05 00:00:00',
    },
    'of the product alone': { ...net, product_id: PRODUCT },
    'net for a group': { ...net, account_group_id: ACCOUNT_GROUP, product_id: PRODUCT },
    scale: { pricing_rule_type_id: SCALE_DISCOUNT, account_id: ACCOUNT, product_id: PRODUCT },
  };
  // Shared by all the cases below, which is why each of them first clears the rules of the one
  // before.
  let engine: Awaited<ReturnType<typeof createEngine>>;

  beforeAll(async () => {
    environment.apploggw.enabled = false;
    engine = await createEngine();
    await engine.openDatabase('ann');
    const common = { groupid: '', type_id: 1 };
    // The two groups are each other's parent, so every case that starts from OWN_GROUP also proves
    // that reading the groups and climbing them come to an end.
    await engine.get(ProductGroupService).upsertLocalP([
      { ...common, id: PARENT_GROUP, parent_id: OWN_GROUP, name: 'Walls, by mistake below its own child' },
      { ...common, id: OWN_GROUP, parent_id: PARENT_GROUP, name: 'Matt' },
    ]);
  });

  // The position in the list becomes the id. In the first five cases the weaker rule is stored
  // first and has the lower id, so the expected rule can win only by its scope. A 0 for account or
  // party stands for a missing one.
  const choices: [
    stored: string[],
    expected: string | null,
    who?: { account?: number; party?: number; group?: number },
  ][] = [
    [['account, product', 'net'], 'net'],
    [['group, product', 'account, product'], 'account, product'],
    [['account, own group', 'group, product'], 'group, product'],
    [['account, parent', 'account, own group'], 'account, own group'],
    [['group, parent', 'account, parent'], 'account, parent'],
    [['group, parent'], 'group, parent'],
    [['group, parent', 'group, product'], null, { party: 0 }],
    [['account, own group'], null, { group: LOST_GROUP }],
    [['ended', 'not begun', 'without end'], null],
    [['ended', 'today only'], 'today only'],
    [['of the product alone', 'net for a group', 'scale'], null],
    [['of the product alone'], null, { account: 0 }],
  ];
  test.each(choices)('of %j: %s %j', async (stored, expected, who = {}) => {
    const service = engine.get(PricingRuleService);
    await service.deleteLocalP(await service.findLocalP());
    // The rule's own fields are spread last, so "ended" keeps its end of 2024-03-04 instead of the
    // end of the year.
    await service.upsertLocalP(stored.map((uuid, at) => ({ uuid, id: at + 1, ...year, ...rules[uuid] })));
    const { account = ACCOUNT, party = ACCOUNT_GROUP, group = OWN_GROUP } = who;
    const calculation = engine.get(PricingRuleCalculationService);
    // An account of 0 is passed as null, whereas a party of 0 goes in as it is; the service skips
    // both as payers.
    const found = await calculation.getPricingRule(account || null, party, PRODUCT, group, '2024-03-05');
    expect(found?.uuid ?? null).toBe(expected);
  });
});
