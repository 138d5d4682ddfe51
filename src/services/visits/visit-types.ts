import type { ConfigType } from 'dayjs';
import type { User } from '../../data/entities/accounts';

export interface NewRemoteVisit {
  owner_id: number;
  /** UTC, as is `end` */
  start: string;
  end: string;
  location: string;
  body?: string;
  subject?: string;
  account_id?: number;
  campaign_visit_id?: number | null;
  activity_type_ids?: string[];
}

/** The surveys of one campaign that can be answered in a visit. */
export interface AvailableSurveys {
  campaign_id: number | null;
  campaign_name: string | null;
  surveys: { survey_id: number; survey_title: string; is_available: boolean }[];
}

export interface AgendaQuery {
  date: ConfigType;
  period?: 'day' | 'month';
  user?: Pick<User, 'id'> | null;
}
