import { Approval } from './approval.entity';
import { Attendee } from './attendee.entity';
import { CalendarEvent } from './calendar-event.entity';
import { Visit } from './visit.entity';
import { VisitCampaign } from './visit-campaign.entity';
import { VisitPlan } from './visit-plan.entity';
import { VisitPlanTemplate } from './visit-plan-template.entity';
import { VisitSurvey } from './visit-survey.entity';

export const visitModels = {
  Visit,
  CalendarEvent,
  Attendee,
  VisitPlan,
  VisitPlanTemplate,
  Approval,
  VisitCampaign,
  VisitSurvey,
};

export * from './approval.entity';
export * from './attendee.entity';
export * from './calendar-event.entity';
export * from './visit.entity';
export * from './visit-campaign.entity';
export * from './visit-plan.entity';
export * from './visit-plan-template.entity';
export * from './visit-survey.entity';
export * from './visit.enums';
