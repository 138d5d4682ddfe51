/*
 * Checks that a directory date survives writing and reading through the contact's ISO accessors.
 */
import { Contact } from '.';

test('directory dates are stored in UTC to the minute and read in local time with offset', () => {
  const contact = new Contact();
  expect(contact.ad_password_reset_date_iso).toBeNull();
  contact.ad_password_reset_date_iso = '2024-03-01T10:30:45+01:00';
  expect(contact.ad_password_reset_date).toBe('2024-03-01 09:30');
  // Checks just the shape of the offset, since it depends on the machine's zone; the next check
  // compares the instant.
  expect(contact.ad_password_reset_date_iso).toMatch(/[+-]\d\d:\d\d$/);
  expect(Date.parse(contact.ad_password_reset_date_iso!)).toBe(Date.UTC(2024, 2, 1, 9, 30));
  contact.ad_password_reset_date_iso = '2024-03-01T10:30:45';
  expect(contact.ad_password_reset_date).toBe('2024-03-01 10:30');
});
