import { isTimeSet, type Visit, VisitStatus } from '../../data/entities/visits';

/** Metres from the store within which a visit is checked in and out. */
export const RANGE = 100;

export interface VisitState {
  visit: Pick<Visit, 'checkin_datetime' | 'checkout_datetime' | 'status_id' | 'distance_check_disabled'>;
  hasPhoto: boolean;
  isSurveyComplete: boolean;
  /** The user approves plans: he looks on. */
  isManager: boolean;
  mayForce: boolean;
  checksDistance: boolean;
  checksPicture: boolean;
  /** The device tells where the user is. */
  isLocated: boolean;
  /** Null where the store's place or the user's is not known. */
  distance: number | null;
}

export const isTooFar = (distance: number | null): boolean => distance !== null && distance > RANGE;

/** What the user can do next; the marks of what is done are always shown. */
export function visitControls(state: VisitState) {
  const { visit, isManager, isSurveyComplete, checksDistance, distance } = state;
  const isIn = isTimeSet(visit.checkin_datetime);
  const isOut = isTimeSet(visit.checkout_datetime);
  const hasPicture = state.hasPhoto || !state.checksPicture;
  const isNear = distance !== null && !isTooFar(distance);
  const isVisiting = isIn && !isOut && !isManager;
  const canCheckIn = !isIn && !isManager;
  return {
    checkIn: canCheckIn && (!checksDistance || isNear),
    // Without the rule, too, a check-in says where it was.
    forceCheckIn: canCheckIn && state.mayForce && (checksDistance ? !isNear : !state.isLocated),
    takePicture: isIn && !isManager && !hasPicture,
    retakePicture: !isManager && state.hasPhoto && !isOut,
    fillInSurvey: isVisiting && hasPicture && !isSurveyComplete,
    checkOut: isVisiting && hasPicture && isSurveyComplete,
    viewSurvey: isManager || (isOut && hasPicture && isSurveyComplete),
    marks: { photo: hasPicture, survey: isSurveyComplete, visit: visit.status_id === VisitStatus.COMPLETED },
    wasForced: visit.status_id !== VisitStatus.PLANNED && visit.distance_check_disabled === 1,
  };
}
