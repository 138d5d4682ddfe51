import { utcToday } from '../core/dates';
import type { ValidPeriodModel } from '../data/base.model';
import type { LocalCondition } from '../data/condition';
import type { RemoteFindParams } from '../data/remote-params';
import { column } from '../data/sql/identifiers';
import type { LeftJoinSpec, LocalRuleQuery, Rule, RuleGroup, RuleValue } from '../data/sql/rule-query';
import { allOf, anyOf, is, where } from '../data/sql/rules';
import { RemoteModelService } from './remote-model.service';
import type { Row } from './remote-resource';

/** The four cases of a period that holds the day; an empty date leaves its side open. */
export function validOn(day: string): RuleGroup {
  const open = (property: string): Rule => is(property, null);
  const begun: Rule = where('valid_from', '<=', day);
  const notEnded: Rule = where('valid_to', '>=', day);
  const both = (from: Rule, to: Rule): RuleGroup => allOf(from, to);
  return anyOf(
    both(open('valid_from'), open('valid_to')),
    both(open('valid_from'), notEnded),
    both(begun, open('valid_to')),
    both(begun, notEnded),
  );
}

/** A table whose rows count only for a period: every read answers the rows that are valid today (UTC). */
export abstract class ValidityModelService<T extends ValidPeriodModel> extends RemoteModelService<T> {
  override getReadRules(): RuleGroup {
    return validOn(utcToday());
  }

  override findLocalWhereP(query: LocalRuleQuery, joins: LeftJoinSpec[] = []): Promise<T[]> {
    const { condition, rules } = query;
    const wanted: RuleGroup[] = rules.length ? [{ condition, rules }] : [];
    return super.findLocalWhereP({ ...query, ...allOf(...wanted, this.getReadRules()) }, joins);
  }

  override findLocalP(condition: LocalCondition = { deleted_at: null }, joins: LeftJoinSpec[] = []): Promise<T[]> {
    return this.findLocalWhereP(allOf(...columnRules(condition)), joins);
  }

  override async findOneLocalP(
    condition: LocalCondition = { deleted_at: null },
    joins: LeftJoinSpec[] = [],
  ): Promise<T | null> {
    const query: LocalRuleQuery = { ...allOf(...columnRules(condition)), limit: 1 };
    return (await this.findLocalWhereP(query, joins))[0] ?? null;
  }

  override findRemoteP(params?: RemoteFindParams, path?: string): Promise<Row[]> {
    if (!this.apiIncludes.includes('validity')) this.apiIncludes.push('validity');
    return super.findRemoteP(params, path);
  }

  /** The same condition as text, for queries that are written by hand. */
  getValidityQuery(): string {
    const from = column('valid_from', this.tableAlias);
    const to = column('valid_to', this.tableAlias);
    const today = `'${utcToday()}'`;
    return `((${from} IS NULL OR ${from} <= ${today}) AND (${to} IS NULL OR ${to} >= ${today}))`;
  }
}

const columnRules = (condition: LocalCondition): Rule[] =>
  Object.entries(condition).map(([property, value]) => is(property, value as RuleValue));
