import { VisitStatus } from '../../data/entities/visits';
import { visitControls, type VisitState } from './visit-state';

const [IN, OUT] = ['2024-05-20 09:00:00', '2024-05-20 10:00:00'];
const NOT_YET = '0000-00-00 00:00:00';
const { PLANNED, IN_PROGRESS, COMPLETED } = VisitStatus;

type Case = Partial<Omit<VisitState, 'visit'>> & Partial<VisitState['visit']>;

const offered = ({ checkin_datetime = null, checkout_datetime = null, status_id = PLANNED, ...more }: Case) => {
  const visit = { checkin_datetime, checkout_datetime, status_id, distance_check_disabled: 0 };
  const nothing = { hasPhoto: false, isSurveyComplete: false, isManager: false, mayForce: true };
  const checks = { checksDistance: true, checksPicture: true, isLocated: true, distance: 20 };
  const controls = visitControls({ visit, ...nothing, ...checks, ...more });
  return Object.entries(controls)
    .filter(([, value]) => value === true)
    .map(([name]) => name)
    .join(' ');
};

const visiting = { checkin_datetime: IN, status_id: IN_PROGRESS };
const photographed = { ...visiting, hasPhoto: true };
const done = { ...photographed, isSurveyComplete: true };
const left = { ...done, checkout_datetime: OUT, status_id: COMPLETED };

test.each<[string, Case, string]>([
  ['at the edge', { distance: 100 }, 'checkIn'],
  ['beyond it', { distance: 101 }, 'forceCheckIn'],
  ['beyond it, without the right to force', { distance: 101, mayForce: false }, ''],
  ['beyond it, where the distance does not count', { distance: 101, checksDistance: false }, 'checkIn'],
  ['no place of the store is known', { distance: null }, 'forceCheckIn'],
  ['the device tells nothing', { distance: null, isLocated: false, checksDistance: false }, 'checkIn forceCheckIn'],
  ['checked in', visiting, 'takePicture'],
  ['checked in, where no picture is asked for', { ...visiting, checksPicture: false }, 'fillInSurvey'],
  ['photographed', photographed, 'retakePicture fillInSurvey'],
  ['survey done', done, 'retakePicture checkOut'],
  ['zeros before the check-in', { checkin_datetime: NOT_YET, checkout_datetime: NOT_YET }, 'checkIn'],
  ['zeros before the check-out', { ...done, checkout_datetime: NOT_YET }, 'retakePicture checkOut'],
  ['checked out', left, 'viewSurvey'],
  ['a manager before the visit', { isManager: true }, 'viewSurvey'],
  ['a manager during the visit', { ...done, isManager: true }, 'viewSurvey'],
])('%s', (_, state, expected) => {
  expect(offered(state)).toBe(expected);
});
