import type { User } from '../../data/entities/accounts';

export type Person = Pick<User, 'id' | 'fullname' | 'manager_id'>;

/** Whose figures a dashboard shows: those of a manager's team or of one user. Without an id: of all teams. */
export interface WhoseFigures {
  type: 'team' | 'user';
  user: Person;
}
