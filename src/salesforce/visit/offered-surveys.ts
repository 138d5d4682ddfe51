/*
 * Flattens surveys grouped by campaign into one list, in which each survey carries its campaign's
 * id and name.
 */
import type { AvailableSurveys } from '../../services/visits/visit-types';

export interface OfferedSurvey {
  id: number;
  title: string | null;
  campaignId: number | null;
  campaignName: string | null;
  isAvailable: boolean;
}

/** More are shown only when asked for. */
export const SHOWN_AT_ONCE = 4;

/**
 * Keeps the order of groups and surveys; a group whose surveys are null or undefined adds nothing.
 */
export const listSurveys = (groups: AvailableSurveys[]): OfferedSurvey[] =>
  groups.flatMap(({ campaign_id, campaign_name, surveys }) =>
    (surveys ?? []).map(({ survey_id, survey_title, is_available }) => ({
      id: survey_id,
      title: survey_title,
      campaignId: campaign_id,
      campaignName: campaign_name,
      isAvailable: is_available,
    })),
  );
