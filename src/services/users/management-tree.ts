import type { User } from '../../data/entities/accounts';

type Member = Pick<User, 'id' | 'manager_id'>;

/** Everybody below the user, each once. Circles of managers end where they close. */
export function walkManagementTree<M extends Member>(
  user: Member,
  reportsOf: (id: number) => M[],
  onLoop: (id: number) => void,
): M[] {
  const found = new Map<number, M>();
  const walked = new Set<number>();
  const walk = ({ id, manager_id }: Member) => {
    walked.add(id!);
    const reports = reportsOf(id!);
    for (const report of reports) if (!found.has(report.id!)) found.set(report.id!, report);
    if (manager_id === id) return onLoop(id!);
    for (const report of reports) {
      if (walked.has(report.id!)) onLoop(report.id!);
      else walk(report);
    }
  };
  walk(user);
  return [...found.values()];
}
