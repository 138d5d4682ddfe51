import { localToUtc } from '../../core/dates';
import type { CampaignTarget } from '../../data/entities/surveys';
import type { WithCampaignVisits } from '../../services/surveys/campaign.service';
import type { NewRemoteVisit } from '../../services/visits/visit-types';
import type { SelectChoice } from '../../ui/form/select-field.component';

export interface NewVisitForm {
  subject?: string;
  account_id?: number;
  account_name?: string;
  /** ISO text with the device's offset, as is `end_time`. */
  start_time: string;
  end_time: string;
  location?: string | null;
  description?: string;
  campaign_visit_id?: number | null;
  activity_type_ids?: number[];
}

/** What the server is asked to create. Fields that were never touched are left to it. */
export const newRemoteVisit = (owner_id: number, form: NewVisitForm): NewRemoteVisit => ({
  owner_id,
  start: localToUtc(form.start_time),
  end: localToUtc(form.end_time),
  location: form.location || '',
  body: form.description,
  subject: form.subject,
  account_id: form.account_id,
  campaign_visit_id: form.campaign_visit_id,
  activity_type_ids: form.activity_type_ids?.map(String),
});

type Target = WithCampaignVisits<CampaignTarget> & { campaign_name?: string | null };

/** The visits of each campaign below its name; without campaigns nothing. */
export function campaignChoices(targets: Target[]): SelectChoice<number | null>[] {
  if (!targets.length) return [];
  const choices = targets.flatMap(({ campaign_name, visits }) => [
    { value: -1, text: campaign_name ?? '', isHeading: true },
    ...visits.map(({ id, subject }) => ({ value: id, text: subject ?? '' })),
  ]);
  return [{ value: null, text: '–' }, ...choices];
}
