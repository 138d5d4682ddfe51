import type { Injector, ProviderToken } from '@angular/core';
import type { User } from '../data/entities/accounts';

export type UserCondition = (user: User) => boolean;

/** One call of one service; without a condition it runs for everybody. */
export interface SyncStep {
  service: ProviderToken<unknown>;
  run(injector: Injector): Promise<unknown>;
  when?: UserCondition;
  /** Brings a table. */
  downloads?: boolean;
  /** Sends the changes made on the device, too. */
  uploads?: boolean;
}

export interface StepGroup {
  when: UserCondition;
  steps: SyncStep[];
}

export const call = <S>(
  service: ProviderToken<S>,
  operation: (service: S) => Promise<unknown>,
  when?: UserCondition,
): SyncStep => ({ service, when, run: injector => operation(injector.get(service)) });

export const twoWay = (
  service: ProviderToken<{ synchroniseP(): Promise<unknown> }>,
  when?: UserCondition,
): SyncStep => ({
  ...call(service, model => model.synchroniseP(), when),
  downloads: true,
  uploads: true,
});

export const oneWay = (
  service: ProviderToken<{ synchroniseOneWayP(): Promise<unknown> }>,
  when?: UserCondition,
): SyncStep => ({ ...call(service, model => model.synchroniseOneWayP(), when), downloads: true });

/** Only uploads. */
export const quick = (service: ProviderToken<{ quickSyncP(): Promise<unknown> }>): SyncStep =>
  call(service, model => model.quickSyncP());

export const hasAll =
  (...permissions: string[]): UserCondition =>
  user =>
    user.hasPermissions(permissions);

export const hasAny =
  (...permissions: string[]): UserCondition =>
  user =>
    user.hasPermissions(permissions, 'OR');

export const both =
  (...conditions: UserCondition[]): UserCondition =>
  user =>
    conditions.every(condition => condition(user));

export const not =
  (condition: UserCondition): UserCondition =>
  user =>
    !condition(user);

export const everybody: UserCondition = () => true;

export const stepsFor = (groups: StepGroup[], user: User): SyncStep[] =>
  groups
    .filter(group => group.when(user))
    .flatMap(group => group.steps)
    .filter(step => !step.when || step.when(user));
