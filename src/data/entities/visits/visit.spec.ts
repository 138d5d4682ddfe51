import { Visit, VisitPlanTemplate, VisitStatus } from '.';

const visitWith = (values: object): Visit => Object.assign(new Visit(), values);

test.each([
  ['a list of texts', ['3', '12'], '[3,12]'],
  ['no value', undefined, '[]'],
  ['an empty list', [], '[]'],
  ['stored text', '[5]', '[5]'],
])('a new visit stores its activity types as JSON text: %s', (_case, activity_type_ids, stored) => {
  const visit = visitWith({ activity_type_ids });
  visit.convertActitvityTypes();
  expect(visit.activity_type_ids).toBe(stored);
});

test('a changed visit converts a list and leaves a missing one alone', () => {
  const changed = visitWith({ activity_type_ids: [7, '8'] });
  changed.convertChangedActivityTypes();
  expect(changed.activity_types).toEqual([7, 8]);
  expect(changed.activity_type_ids).toBe('[7,8]');
  const partial = visitWith({ location: 'x' });
  partial.convertChangedActivityTypes();
  expect(partial).not.toHaveProperty('activity_type_ids');
});

test.each([
  [{ checkin_datetime: 'N/A', checkout_datetime: 'N/A' }, false, false],
  [{ checkin_datetime: '0000-00-00 00:00:00', checkout_datetime: '0000-00-00 00:00:00' }, false, false],
  [{ checkin_datetime: '2024-03-05 10:00:00' }, true, false],
  [{ checked_out_automatically: 1 }, false, true],
])('check-in and check-out of %j', (values, checkedIn, checkedOut) => {
  const visit = visitWith(values);
  expect([visit.is_checkin_done, visit.is_checkout_done]).toEqual([checkedIn, checkedOut]);
});

test.each([
  [1, VisitStatus.CANCELED, true],
  [1, VisitStatus.COMPLETED, false],
  [1, VisitStatus.REJECTED, false],
  [2, VisitStatus.PLANNED, false],
])('user %i deletes a visit of user 1 in state %i: %s', (userId, status_id, allowed) => {
  expect(visitWith({ owner_id: 1, status_id }).canDelete(userId)).toBe(allowed);
});

test.each([
  ['an object', '{"0":{"weekday":1,"account_ids":{"1":4,"2":5}}}', [{ weekday: 1, account_ids: [4, 5] }]],
  [
    'ids as texts, encoded twice',
    JSON.stringify('[{"weekday":"2","account_ids":["4"]}]'),
    [{ weekday: 2, account_ids: [4] }],
  ],
  [
    'days without stores or names',
    '[{"weekday":1},{"weekday":3,"account_ids":null},{},null]',
    [1, 3].map(weekday => ({ weekday, account_ids: [] })),
  ],
  ['no list', '{}', []],
])('the days of a template that come as %s', (_case, details, weekdays) => {
  expect(Object.assign(new VisitPlanTemplate(), { details }).weekdays).toEqual(weekdays);
});

test('a template counts each store once and only days with stores', () => {
  const template = new VisitPlanTemplate();
  expect(template.weekdays).toEqual([]);
  template.weekdays = [
    { weekday: 1, account_ids: [4, 5] },
    { weekday: 2, account_ids: [5] },
    { weekday: 3, account_ids: [] },
  ];
  expect([template.store_amount, template.working_days]).toEqual([2, [1, 2]]);
});
