/*
 * Builds the labelled fields for a campaign, whether it is a record of its own or part of a joined
 * row.
 */
import { shownTime } from '../../core/dates';
import type { ShownField } from '../../ui/card/field-card.component';

/** What a campaign is shown with; `prefix` where its columns stand beside those of another record. */
export function campaignFields<T extends object>(prefix = ''): ShownField<T>[] {
  // With the prefix campaign_, name is read from campaign_name; without one, from name itself.
  const read = (name: string) => (record: T) => (record as Record<string, string | null>)[prefix + name];
  // A missing date gives an empty text and is not passed on for formatting.
  const time = (name: string) => (record: T) => {
    const value = read(name)(record);
    return value ? shownTime(value) : '';
  };
  return [
    { label: 'campaigns.form.name', value: read('name') },
    { label: 'campaigns.form.description', value: read('description') },
    { label: 'campaigns.form.startDate', value: time('start_date') },
    { label: 'campaigns.form.endDate', value: time('end_date') },
    { label: 'campaigns.form.objective', value: read('objective') },
    { label: 'campaigns.form.conclusion', value: read('conclusion') },
  ];
}
