import type { BaseModel } from '../../data/base.model';
import {
  BuildingPart,
  BuildingPartPaintingSystem,
  BuildingPartPreTreatment,
  BuildingPartSection,
  PaintingSystem,
  PaintingSystemFilter,
  PaintingSystemFilterOption,
  PaintingSystemSection,
  PaintSysPaintSysFilterOpt,
  PreTreatment,
  Section,
  SectionGroup,
} from '../../data/entities/catalog';
import type { ModelClass } from '../../data/models';

/** The tables that the change feed of the product catalogue keeps current, in the order in which they are asked. */
export const catalogTables: Record<string, ModelClass<BaseModel>> = {
  building_parts: BuildingPart,
  building_part_painting_system: BuildingPartPaintingSystem,
  building_part_pre_treatment: BuildingPartPreTreatment,
  building_part_section: BuildingPartSection,
  painting_systems: PaintingSystem,
  painting_system_section: PaintingSystemSection,
  pre_treatments: PreTreatment,
  section_groups: SectionGroup,
  sections: Section,
  painting_system_filters: PaintingSystemFilter,
  painting_system_filter_options: PaintingSystemFilterOption,
  paint_sys_paint_sys_filter_opt: PaintSysPaintSysFilterOpt,
};
