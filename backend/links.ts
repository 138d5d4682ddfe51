import type { Row } from './demo/types.ts';

type Find = (resource: string, key: 'id' | 'uuid', value: string | number) => Row | undefined;

/** Links kept twice, by server id and by uuid: a device knows only the uuid until the other record was uploaded. */
const links: Record<string, [link: string, resource: string][]> = {
  attendees: [['targetable', 'visits']],
  'calendar-events': [['eventable', 'visits']],
  'direct-order-products': [['direct_order', 'direct-orders']],
  'survey-answers': [['survey_response', 'survey-responses']],
  visits: [['visit_plan', 'visit-plans']],
};

export function completeLinks(resource: string, row: Row, find: Find): void {
  for (const [link, other] of links[resource] ?? []) {
    const [id, uuid] = [row[`${link}_id`], row[`${link}_uuid`]];
    const found = uuid ? find(other, 'uuid', String(uuid)) : id ? find(other, 'id', Number(id)) : undefined;
    if (found) {
      row[`${link}_id`] = found.id;
      row[`${link}_uuid`] = found.uuid;
    }
  }
}
