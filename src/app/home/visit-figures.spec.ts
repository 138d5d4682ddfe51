import { VisitStatus } from '../../data/entities/visits';
import { visitFigures } from './visit-figures';

test('the target of a day are its visits from plans', () => {
  const visit = (status_id: VisitStatus, calendar_event_start: string) => ({ status_id, calendar_event_start });
  const week = [
    visit(VisitStatus.PLANNED, '2024-03-05 12:00:00'),
    visit(VisitStatus.COMPLETED, '2024-03-05 12:00:00'),
    visit(VisitStatus.DRAFT, '2024-03-05 12:00:00'),
    visit(VisitStatus.COMPLETED, '2024-03-05 10:00:00'),
    visit(VisitStatus.IN_PROGRESS, '2024-03-06 12:00:00'),
  ];
  expect(visitFigures(week, [...week, visit(VisitStatus.CANCELED, '2024-03-20 12:00:00')], '2024-03-05')).toEqual({
    day: { totalAmount: 2, complete: 1 },
    week: { totalAmount: 4, complete: 2 },
    month: { totalAmount: 4, complete: 2 },
  });
});
