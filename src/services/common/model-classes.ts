const PREFIX = 'TarvikPackages\\CrmModel\\Models\\';

/** How the back end names the kind of record that a polymorphic link leads to. */
export const ModelClassName = {
  ACCOUNT: `${PREFIX}Account`,
  ATTACHMENT: `${PREFIX}Attachment`,
  CONTACT: `${PREFIX}Contact`,
  DIRECT_ORDER: `${PREFIX}DirectOrder`,
  USER: `${PREFIX}User`,
  VISIT: `${PREFIX}Visit`,
  VISIT_PLAN: `${PREFIX}VisitPlan`,
} as const;
