import type { PaintingSystem, PaintSysPaintSysFilterOpt } from '../../data/entities/catalog';
import type { SpecificationSurface } from '../../data/entities/projects';

type Link = Pick<PaintSysPaintSysFilterOpt, 'painting_system_id' | 'painting_system_filter_option_id'>;

/** Ids of the systems that have every one of the options. Without an option there are none. */
export function systemsWith(optionIds: number[], links: Link[]): Set<number | null> {
  const wanted = new Set(optionIds);
  const chosen = links.filter(link => wanted.has(link.painting_system_filter_option_id!));
  const bySystem = Map.groupBy(chosen, link => link.painting_system_id);
  const optionsOf = (found: Link[]) => new Set(found.map(link => link.painting_system_filter_option_id)).size;
  return new Set([...bySystem].filter(([, found]) => optionsOf(found) === wanted.size).map(([id]) => id));
}

/** What a surface copies of the system that was chosen for it; of none when it is taken away. */
export function systemColumns(system: PaintingSystem | null, isAlternative: boolean): Partial<SpecificationSurface> {
  const { id = null, name = null, description = null, top_coat_name = null, warranty = null } = system ?? {};
  return isAlternative
    ? {
        alternative_painting_system_id: id,
        alternative_painting_system_name: name,
        alternative_painting_system_description: description,
        alternative_top_coat_name: top_coat_name,
      }
    : {
        painting_system_id: id,
        painting_system_name: name,
        painting_system_description: description,
        top_coat_name,
        warranty,
      };
}
