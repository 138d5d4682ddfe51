/*
 * Builds the complete demo data set by letting one builder after another add rows to a shared
 * world. The order matters: later builders receive the team, customers and products made earlier,
 * or read rows such as campaigns and projects back from the world. The edition decides which
 * builders run, and the size may add one heavy user at the end. A second world holds the catalog,
 * so its tables are returned apart from the resources.
 */
import { addAccounts, addShowcaseContacts, showcaseOf } from './accounts.ts';
import { addVisitPhotos } from './attachments.ts';
import { addBuildings } from './buildings.ts';
import { addBusyAdviser } from './busy-adviser.ts';
import { addAssortmentPlans, addCampaigns } from './campaigns.ts';
import { addCases, caseLists } from './cases.ts';
import { addCatalog } from './catalog.ts';
import { addDocuments } from './documents.ts';
import { addLargeUser } from './large.ts';
import { addOpportunities } from './opportunities.ts';
import { addOrders } from './orders.ts';
import { addProducts } from './products.ts';
import { addProjects } from './projects.ts';
import { addRelations } from './relations.ts';
import { addSpecifications } from './specifications.ts';
import { stdLists } from './std-lists.ts';
import { addStoreChecks } from './store-checks.ts';
import { addSurveys } from './surveys.ts';
import { addTasks } from './tasks.ts';
import { addTransferOrders } from './transfer-orders.ts';
import type { DemoData, DemoOptions } from './types.ts';
import { addUsers } from './users.ts';
import { addVisitPlans } from './visit-plans.ts';
import { addCampaignVisits, addFreeVisits } from './visits.ts';
import { World } from './world.ts';

export function buildDemo({ now, edition, size }: DemoOptions): DemoData {
  const world = new World({ now, edition });
  const catalog = new World({ now, edition });
  const team = addUsers(world);
  const customers = addAccounts(world, team);
  const showcase = showcaseOf(customers, team);
  addShowcaseContacts(world, showcase);
  // Possible only now that the showcase customer is known; it tells whoever uses the first login
  // where to look.
  team.logins[0]!.description += `; most of it at ${showcase.account['name']}`;
  addRelations(world, customers, team);
  const assortment = addProducts(world, customers, team);
  addCampaigns(world, customers, assortment, team);
  addAssortmentPlans(world, customers);
  addOrders(world, customers, assortment, team, showcase);
  // The catalog has to be filled before specifications and buildings receive it, and projects must
  // exist before opportunities pick from them.
  if (edition === 'crm') {
    addCatalog(catalog);
    addProjects(world, team);
    addSpecifications(world, catalog, team);
    addBuildings(world, catalog, team);
    addOpportunities(world, customers, team, showcase);
  } else {
    addTransferOrders(world);
  }
  addVisitPlans(world, customers, team);
  addFreeVisits(world, customers, team);
  if (edition === 'crm') addCampaignVisits(world, customers);
  addStoreChecks(world, customers, assortment);
  addSurveys(world, customers, assortment, team);
  addTasks(world, customers, showcase);
  addDocuments(world, team);
  addVisitPhotos(world);
  const lists = edition === 'crm' ? caseLists() : [];
  const cases = edition === 'crm' ? addCases(world, lists, customers, team, showcase) : [];
  // Runs after the normal builders so that its rows are appended and the rest stays the same as in
  // the demo size.
  if (size === 'large') addLargeUser(world, team, assortment);
  if (size === 'specifications') addBusyAdviser(world, catalog, team);
  // Cases have their own field in the result, so they are taken out of the resources to avoid
  // returning them twice.
  const { cases: _, ...resources } = world.resources;
  return {
    users: team.logins,
    resources: { ...resources, ...filtersOf(catalog) },
    stdLists: stdLists(edition),
    caseLists: lists,
    cases,
    catalog: catalog.resources,
    files: world.files,
  };
}

/** The main back end offers the filters of painting systems too. */
function filtersOf({ resources }: World): DemoData['resources'] {
  // In the sfa edition nothing fills the catalog, and the filter below then drops these names
  // instead of returning undefined tables.
  const tables = ['painting_system_filters', 'painting_system_filter_options', 'paint_sys_paint_sys_filter_opt'];
  // Underscores turn into hyphens, as in painting-system-filters; the rows stay available under
  // the old name in the catalog.
  return Object.fromEntries(
    tables.filter(table => resources[table]).map(table => [table.replace(/_/g, '-'), resources[table]!]),
  );
}
