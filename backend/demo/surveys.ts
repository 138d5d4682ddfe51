/*
 * Creates the surveys with their sections and questions, ties them to visits and fills in answers
 * for part of those. Campaign visits and single visits get link rows, while planned store visits
 * find their survey through the store type of the account. Campaigns, visits and calendar events
 * must be in the world beforehand, because they are read here and not made. Questions keep their
 * definition beside the stored row, so that answers can be drawn to suit the type.
 */
import type { Customer } from './accounts.ts';
import { addPicture } from './attachments.ts';
import type { Assortment } from './products.ts';
import type { Random } from './random.ts';
import { itemIds } from './std-lists.ts';
import type { Team } from './users.ts';
import { COMPLETED, IN_PROGRESS, PLANNED } from './visits.ts';
import { countryId } from './words/countries.ts';
import { campaignCheck, type Question, questionTypes, storeCheck } from './words/surveys.ts';
import { date, DAY, modelType, parse, type Stored, type World } from './world.ts';

const OTHER_ATTACHMENT = 220016;
const STORE = 10130046;

interface Survey {
  row: Stored;
  questions: { row: Stored; of: Question }[];
}

export function addSurveys(world: World, customers: Customer[], assortment: Assortment, team: Team): void {
  const random = world.random('surveys');
  const owner = team.by['manager']!;
  const display = addSurvey(world, 'Display check', campaignCheck, { owner, assortment, stores: null });
  const general = addSurvey(world, 'Store check', storeCheck, { owner, assortment, stores: null });
  // The first two store types share one survey and the remaining types the other. The other
  // edition has no such surveys, so its visits all go on to the link rows further down.
  const stores =
    world.edition === 'crm'
      ? [itemIds('SelectionStoreTypes').slice(0, 2), itemIds('SelectionStoreTypes').slice(2)]
      : [];
  const storeSurveys = stores.map((types, at) =>
    addSurvey(world, at ? 'Flagship and building store check' : 'Paint and hardware store check', storeCheck, {
      owner,
      assortment,
      stores: types,
    }),
  );
  const active = world.rows('campaigns').filter(campaign => campaign['status_id'] === 5600001);
  const activeIds = new Set(active.map(({ id }) => id));
  for (const visit of world.rows('campaign-visits').filter(row => activeIds.has(Number(row['campaign_id'])))) {
    world.add('campaign-visit-surveys', { campaign_visit_id: visit.id, survey_id: display.row.id });
  }
  const today = date(world.day());
  // Event starts are texts that begin with the date, so a prefix comparison finds those of today.
  const dueToday = new Set(
    world
      .rows('calendar-events')
      .filter(event => String(event['start']).startsWith(today))
      .map(event => event['eventable_id']),
  );
  const accounts = new Map(customers.map(({ account }) => [account.id, account]));
  for (const visit of world.rows('visits')) {
    const account = accounts.get(Number(visit['account_id']))!;
    const inPlan = visit['visit_plan_id'] !== null;
    // In the edition with store surveys this reads the account of every visit, so a visit whose
    // account is not among the customers would throw here.
    const store = storeSurveys.find(({ row }) =>
      (row['sfa_store_types_ids'] as number[]).includes(Number(account['store_type_id'])),
    );
    // No link row is written for these visits, as the survey follows from the store type. The
    // `continue` keeps them from getting a second survey below.
    if (inPlan && store && account['ocf_account_type_3_id'] === STORE) {
      // A visit in progress is answered without a draw, a completed one in 35% of cases.
      const isAnswered =
        visit['status_id'] === IN_PROGRESS || (visit['status_id'] === COMPLETED && random.chance(0.35));
      if (isAnswered) respond(world, store, visit, { random, assortment });
      continue;
    }
    const isToday = dueToday.has(visit.id);
    if (![COMPLETED, IN_PROGRESS, PLANNED].includes(Number(visit['status_id']))) continue;
    // Visits due today keep their survey and get the general one. Of the others about 30% remain,
    // split evenly, so each survey goes to roughly 15% of them.
    if (!isToday && random.chance(0.7)) continue;
    const survey = isToday || random.chance(0.5) ? general : display;
    world.add('visit-surveys', { visit_id: visit.id, survey_id: survey.row.id });
    // The link row stands even without a response, which leaves surveys still to be filled in.
    if (visit['status_id'] === COMPLETED && random.chance(0.7)) respond(world, survey, visit, { random, assortment });
  }
}

interface SurveyOptions {
  owner: Stored;
  assortment: Assortment;
  /** Store types whose visits ask for the survey; null for surveys that go with single visits. */
  stores: number[] | null;
}

function addSurvey(
  world: World,
  title: string,
  questions: Question[],
  { owner, assortment, stores }: SurveyOptions,
): Survey {
  const owner_id = owner.id;
  const row = world.add('surveys', {
    title,
    project_id: null,
    active: 1,
    channel_id: null,
    country_id: countryId[world.edition],
    type_id: null,
    sfa_store_types_ids: stores,
    owner_id,
  });
  // A set keeps the order of first appearance: questions in sections A, A, B give A the sort order
  // 1 and B 2.
  const names = [...new Set(questions.map(({ section }) => section))];
  const sections = new Map(
    names.map((name, at) => [
      name,
      world.add('survey-sections', { name, survey_id: row.id, sort_order: at + 1, owner_id }),
    ]),
  );
  // Sections exist by now because each question stores the id of its own. The sort order of
  // questions runs through the whole survey and does not restart in a section.
  return {
    row,
    questions: questions.map((question, at) => ({
      of: question,
      row: world.add('survey-questions', {
        survey_id: row.id,
        question: question.question,
        question_meta: JSON.stringify(settings(question)),
        type_id: questionTypes[question.type],
        required_id: question.required ? 660001 : 660002,
        survey_section_id: sections.get(question.section)!.id,
        sort_order: at + 1,
        pricelist_id: question.type === 'product' ? assortment.pricelist.id : null,
        owner_id,
      }),
    })),
  };
}

/** Users choose a single one by its key. */
const keyOf = ({ type }: Question, option: string, at: number): string =>
  type === 'singleChoice' ? option : String(at + 1);

function settings(question: Question): object {
  const { options, unit } = question;
  // Spreading a missing value adds nothing, so a question without options and unit gives an empty
  // object. Options "Yes" and "No" become {"1":"Yes","2":"No"}, or {"Yes":"Yes","No":"No"} for a
  // single choice.
  return {
    ...(options && {
      dropdown_options: Object.fromEntries(options.map((option, at) => [keyOf(question, option, at), option])),
    }),
    ...(unit && { quantity_unit: unit }),
  };
}

interface Answering {
  random: Random;
  assortment: Assortment;
}

function respond(world: World, { row, questions }: Survey, visit: Stored, { random, assortment }: Answering): void {
  // A visit in progress has no checkout yet, so its check-in time is used.
  const created_at = String(visit['checkout_datetime'] ?? visit['checkin_datetime']);
  const common = { owner_id: visit.owner_id, created_at, updated_at: created_at };
  const response = world.add('survey-responses', {
    survey_id: row.id,
    complete: visit['status_id'] === IN_PROGRESS || random.chance(0.9) ? 1 : 0,
    respondable_id: visit.id,
    respondable_type: modelType('Visit'),
    campaign_id: 0,
    ...common,
  });
  for (const { row: question, of } of questions) {
    // Required questions get an answer each time; an optional one is skipped in a quarter of
    // cases.
    if (!of.required && random.chance(0.25)) continue;
    const answer = world.add('survey-answers', {
      survey_response_id: response.id,
      survey_response_uuid: response.uuid,
      survey_question_id: question.id,
      answer: answerTo(world, of, parse(created_at), random, assortment),
      answer_meta: of.type === 'currency' ? (world.edition === 'sfa' ? 'VND' : 'EUR') : null,
      ...common,
    });
    if (of.type !== 'attachment') continue;
    // Picture and answer refer to each other by uuid, so the answer is stored first with an empty
    // list and completed once the picture exists. The picture's record is the survey itself; only
    // `survey_answer_uuid` leads to the answer.
    const picture = addPicture(world, {
      entity: 'surveys',
      record: row,
      type: OTHER_ATTACHMENT,
      owner_id: visit.owner_id!,
      created_at,
    });
    picture['survey_answer_uuid'] = answer.uuid;
    answer['answer'] = [picture.uuid];
  }
}

function answerTo(world: World, question: Question, at: number, random: Random, { products }: Assortment): unknown {
  const { type, options } = question;
  // Uses the same keys as the stored question settings; the inner `at` is the option's position,
  // not the time.
  const keys = options?.map((option, at) => keyOf(question, option, at));
  switch (type) {
    case 'quantity':
      return String(random.int(1, 40));
    case 'percentage':
      // Gives multiples of five from 10 to 70.
      return String(random.int(2, 14) * 5);
    case 'number':
      return String(random.int(1, 12));
    case 'checkbox':
      return random.chance(0.8) ? 'true' : 'false';
    case 'currency':
      return String(world.edition === 'sfa' ? random.int(40, 90) * 10_000 : random.int(35, 79));
    case 'singleChoice':
      return random.pick(keys!);
    case 'multipleChoice':
      return random.sample(keys!, random.int(1, 2)).sort();
    case 'radio':
      return random.pick(options!);
    case 'date':
      // Counts back 20 to 500 days from the time of the response.
      return date(at - random.int(20, 500) * DAY);
    case 'product':
      return String(random.pick(products).id);
    case 'attachment':
      return [];
    case 'text':
      return random.pick(['Lumera', 'Coloria', 'Noordverf']);
    case 'bigText':
      return random.pick(['Delivery times in spring.', 'Prices of the 15 L cans.', 'A second display.']);
  }
}
