import type { ActivatedRoute, Params } from '@angular/router';
import { parseJson } from '../../core/json';
import type { BaseModel } from '../../data/base.model';
import type { LocalModelService } from '../../data/local-model.service';
import type { LeftJoinSpec } from '../../data/sql/rule-query';

/**
 * Query parameters that open the page of a record. One that is yet to be entered has its uuid from the start: once it is
 * saved, its page finds it again.
 */
export const recordParams = (name: string, record: object, editableMode?: boolean): Params => ({
  [name]: JSON.stringify(editableMode ? { uuid: crypto.randomUUID(), ...record } : record),
  ...(editableMode === undefined ? {} : { editableMode }),
});

/**
 * Which record a page's address means, and what is read with it: `path` is the part of the address that holds its uuid,
 * `param` the query parameter that `recordParams` fills.
 */
export type RecordSource = ({ path: string } | { param: string }) & { joins?: LeftJoinSpec[] };

/** The record that a page was opened for. */
export function readRecord<T extends BaseModel>(
  route: ActivatedRoute,
  source: RecordSource,
  service: LocalModelService<T>,
): Promise<T | null> {
  if ('param' in source) return readRecordParam(route, source.param, service, source.joins);
  return service.findOneLocalP({ uuid: route.snapshot.paramMap.get(source.path) ?? '' }, source.joins);
}

/** The record as the address brings it. An address that cannot be read names none. */
export function givenRecord<T extends BaseModel>(
  route: ActivatedRoute,
  name: string,
  service: LocalModelService<T>,
): T | null {
  const given = parseJson<Partial<T> | null>(route.snapshot.queryParamMap.get(name), null);
  return given && typeof given === 'object' ? service.convertObjectsIntoT([given])[0] : null;
}

/**
 * The record that a page was opened for: as it is stored now, or the new one that the address brings. One with a number
 * of the server is not new: when it is stored no more, a sync has removed it.
 */
export async function readRecordParam<T extends BaseModel>(
  route: ActivatedRoute,
  name: string,
  service: LocalModelService<T>,
  joins: LeftJoinSpec[] = [],
): Promise<T | null> {
  const given = givenRecord(route, name, service);
  const stored = given?.uuid ? await service.findOneLocalP({ uuid: given.uuid }, joins) : null;
  return stored ?? (given?.id ? null : given);
}
