import { emailLink } from './email-composer';
import { navigationLink } from './navigation-launcher';
import { phoneLink } from './phone-dialler';

it.each([
  [phoneLink('+31 (0)20-123 45 67'), 'tel:+310201234567'],
  [phoneLink('*21#'), 'tel:*21%23'],
  [emailLink(' ann@example.com?bcc=eve@example.com'), 'mailto:ann@example.com%3Fbcc%3Deve@example.com'],
  [navigationLink('android', [52.01, -4.5]), 'geo:52.01,-4.5?q=52.01,-4.5'],
])('addresses another app with %s', (link, expected) => {
  expect(link).toBe(expected);
});
