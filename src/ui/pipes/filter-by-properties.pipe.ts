import { Pipe, type PipeTransform } from '@angular/core';

@Pipe({ name: 'filterByProperties' })
export class FilterByPropertiesPipe implements PipeTransform {
  transform<T extends object>(list: T[], term?: string | null, properties: string[] = []): T[] {
    if (!list?.length || !term || !properties.length) return list;
    const sought = term.toLowerCase();
    const contains = (item: T, name: string) => {
      const value = Object.hasOwn(item, name) && (item as Record<string, unknown>)[name];
      return !!value && String(value).toLowerCase().includes(sought);
    };
    return list.filter(item => properties.some(name => contains(item, name)));
  }
}
