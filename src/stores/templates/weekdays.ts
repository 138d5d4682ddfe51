/** Monday is 1. The texts are translation keys. */
export const WEEKDAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'].map((day, at) => ({
  value: at + 1,
  text: `templateList.weekday.${day}`,
}));
