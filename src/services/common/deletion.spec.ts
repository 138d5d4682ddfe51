import { addSeconds, utcNow } from '../../core/dates';
import { DatabaseService } from '../../data/database.service';
import { CalendarEvent } from '../../data/entities/visits';
import { createEngine } from '../../testing/engine';
import { storeRows } from '../testing';
import { CalendarEventService } from '../visits/calendar-event.service';
import { deleteDependants } from './cascade';

type Engine = Awaited<ReturnType<typeof createEngine>>;

test.each<[string, (engine: Engine) => Promise<unknown>]>([
  ['by itself', ({ get }) => get(CalendarEventService).deleteP({ uuid: 'event' })],
  [
    'with its visit',
    ({ get }) =>
      deleteDependants(get(DatabaseService), { type: CalendarEvent, column: 'eventable_uuid', values: ['visit'] }),
  ],
])('an event deleted %s stays due although a download of it is stored meanwhile', async (_how, remove) => {
  const engine = await createEngine();
  const source = await engine.openDatabase('ann');
  const stamps = { updated_at: '2024-03-05 09:00:00', synced_at: '2024-03-05 09:00:00' };
  await storeRows(engine, CalendarEvent, [{ uuid: 'event', eventable_uuid: 'visit', ...stamps }]);
  const [deletion] = await source.transaction(async manager => {
    const begun = remove(engine);
    await new Promise(resolve => setTimeout(resolve));
    await manager.query('UPDATE calendar_events SET synced_at = ?', [addSeconds(utcNow(), 5)]);
    return [begun];
  });
  await deletion;
  const [event] = await engine.get(CalendarEventService).findLocalP({});
  expect(event.deleted_at! > event.synced_at!).toBe(true);
});
