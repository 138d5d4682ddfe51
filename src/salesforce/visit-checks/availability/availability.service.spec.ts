/*
 * Plays one user on two devices against a shared demo server, to check that both end up with the
 * same rows for a visit and that neither wipes out the other's answers.
 */
import { joinDemo, startDemo } from '../../../background/testing';
import { VisitService } from '../../../services/visits/visit.service';
import { AvailabilityService } from './availability.service';

vi.setConfig({ testTimeout: 60_000 });

test('two devices that open the check of one visit list each product once, with what is found on both', async () => {
  const phone = await startDemo('sfa', 'khoa');
  const tablet = await joinDemo(phone, 'khoa');
  const devices = [phone, tablet];
  for (const { sync } of devices) await sync.synchroniseP();
  const visits = await phone.get(VisitService).findLocalP({ checkin_datetime: null });
  // A visit without a server id would load as an empty list.
  const visit = visits.find(({ id }) => id)!;

  const open = ({ get }: Pick<typeof phone, 'get'>) => get(AvailabilityService).load(visit);
  const lists = await Promise.all(devices.map(open));
  expect(lists[0]!.length).toBeGreaterThan(1);
  for (const [at, { get, jobs }] of devices.entries()) {
    // Each device answers a different row: the phone the first, the tablet the second.
    await get(AvailabilityService).setAvailable(lists[at]![at]!, 1);
    for (const { table, uuid } of lists[at]!) await jobs.singleEntitySync({ table, uuid });
  }

  const found = phone.switches.rows('account-product-clusters').filter(({ visit_id }) => visit_id === visit.id);
  // Both devices derive the same uuid from the visit and the product, so the tablet's uploads meet
  // the phone's rows instead of adding a second set.
  expect(found).toHaveLength(lists[0]!.length);
  // The tablet also uploads the phone's row, where it still holds the initial 0; that 0 must not
  // replace the 1.
  expect(found.filter(({ is_available }) => is_available === 1)).toHaveLength(2);
  await phone.sync.synchroniseP();
  expect((await open(phone)).filter(row => row.is_available)).toHaveLength(2);
});
