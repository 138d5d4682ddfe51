import { maskSecrets } from './mask';

it('a log keeps no secrets and of a long text only its beginning', () => {
  const sent = {
    headers: { Authorization: 'Bearer abc' },
    rows: [{ password: 'abc', description: 'x'.repeat(50_000) }],
  };
  const logged = JSON.stringify(maskSecrets(sent));
  expect(logged).not.toContain('abc');
  expect(logged.length).toBeLessThan(10_200);
});
