import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import { SectionGroup } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';
import { allOf, among, is, live } from '../../../data/sql/rules';

/** A group as lists show it: closed at first, with its sections in order. */
export type GroupedSections<S> = SectionGroup & { icon: string; sections: S[] };

const CLOSED = 'ios-add-circle-outline';

@Injectable({ providedIn: 'root' })
export class SectionGroupService extends LocalModelService<SectionGroup> {
  readonly modelType = SectionGroup;
  readonly tableAlias = 'section_group';

  getSectionGroupsP(ids: (number | null)[]): Promise<SectionGroup[]> {
    const rules = allOf(live(), among('id', ids), is('active', 1));
    return this.findLocalWhereP({ ...rules, orderBy: { sort: 'sort_order' } });
  }

  /** Items of a group that is no longer offered are left out. */
  groupSections<S extends object>(
    items: S[],
    key: keyof S = 'section_group_id' as keyof S,
    sortKey: keyof S = 'sort_order' as keyof S,
  ): Observable<GroupedSections<S>[]> {
    const byGroup = Map.groupBy(items, item => item[key] as number | null);
    const sorted = (id: number | null) =>
      (byGroup.get(id) ?? []).toSorted((a, b) => Number(a[sortKey] ?? 0) - Number(b[sortKey] ?? 0));
    const groups = this.getSectionGroupsP([...byGroup.keys()]);
    return streamOf(
      groups.then(found => found.map(group => Object.assign(group, { icon: CLOSED, sections: sorted(group.id) }))),
    );
  }
}
