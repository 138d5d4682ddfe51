/*
 * Checks the role and permission rules of User against one shared user that the tests only read.
 */
import { User } from '.';

const user = Object.assign(new User(), {
  permissions: { data: ['a', 'b'] },
  roles: { data: ['seller'] },
});

test.each([
  [['a', 'b'], 'AND', true],
  [['a', 'x'], 'AND', false],
  [['x', 'a'], 'AND', false],
  [['x', 'b'], 'OR', true],
  [[], 'AND', false],
  [['app_default'], 'AND', true],
  [['app_default', 'a'], 'AND', false],
] as const)('permissions %j with %s: %s', (keys, operation, expected) => {
  // The table is readonly because of 'as const', so the keys are spread into a fresh array that
  // hasPermissions accepts.
  expect(user.hasPermissions([...keys], operation)).toBe(expected);
});

// A new User has no lists at all, which must mean no access rather than an error.
test('roles pass by any name; a user read from the table has none', () => {
  expect(user.hasRoles(['x', 'seller'])).toBe(true);
  expect(user.hasRoles('seller')).toBe(true);
  expect(user.hasRoles([])).toBe(false);
  expect(new User().hasRoles('seller')).toBe(false);
  expect(new User().hasPermissions(['a'])).toBe(false);
});
