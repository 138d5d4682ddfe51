/*
 * Checks which step and which actions a visit offers, given its status, the day of its event and
 * today's date. The function under test is pure and takes today as an argument, so no clock has to
 * be faked.
 */
import { VisitStatus } from '../../data/entities/visits';
import { visitControls } from './visit-controls';

const TODAY = '2024-05-03';
const { PLANNED, IN_PROGRESS, COMPLETED, CANCELED, DRAFT } = VisitStatus;

/**
 * A null day passes through `&&` as null and so stands for a visit without a time.
 */
const on = (status_id: number, day: string | null) =>
  visitControls(
    { status_id, calendar_event_start: day && `${day} 00:00:00`, calendar_event_end: day && `${day} 00:00:00` },
    TODAY,
  );

// The flag depends on day and status, not on whether a step exists, so a draft of today has no
// step and is still enabled.
test.each([
  [PLANNED, TODAY, 'checkIn', true],
  [PLANNED, null, 'checkIn', true],
  [PLANNED, '2024-05-02', 'checkIn', false],
  [PLANNED, '2024-05-04', 'checkIn', false],
  [IN_PROGRESS, '2024-05-02', 'checkOut', true],
  [COMPLETED, TODAY, 'reopen', true],
  [COMPLETED, '2024-05-02', 'reopen', false],
  [DRAFT, TODAY, null, true],
  [CANCELED, TODAY, null, true],
])('a visit in state %i of %s offers %s', (status, day, step, isStepEnabled) => {
  expect(on(status, day)).toMatchObject({ step, isStepEnabled });
});

test('planning ends with the visit, changes of attendees with its day', () => {
  // Days compare as text: '2024-05-03' <= '2024-05-02' is false, which locks the attendees but not
  // the rescheduling.
  expect(on(PLANNED, '2024-05-02')).toMatchObject({
    showsPlanning: true,
    canReschedule: true,
    canChangeAttendees: false,
    canCancel: true,
  });
  expect(on(PLANNED, '2024-05-04').canChangeAttendees).toBe(true);
  expect(on(COMPLETED, TODAY)).toMatchObject({
    showsPlanning: true,
    canReschedule: false,
    canChangeAttendees: false,
    canCancel: false,
  });
  expect(on(IN_PROGRESS, TODAY)).toMatchObject({ showsPlanning: false, canCancel: false });
});
