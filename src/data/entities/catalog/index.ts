/*
 * Collects the catalog entities for two kinds of use: as one map of classes by name, and as
 * separate exports for direct import. The two are maintained by hand next to each other, so a new
 * entity needs an import, an entry in the map and an export line. An entity exported but left out
 * of the map still compiles, yet code that goes through the map does not see it.
 */
import { BuildingPart } from './building-part.entity';
import { BuildingPartPaintingSystem } from './building-part-painting-system.entity';
import { BuildingPartPreTreatment } from './building-part-pre-treatment.entity';
import { BuildingPartSection } from './building-part-section.entity';
import { Nen2767ScoreItem } from './nen2767-score-item.entity';
import { PaintSysPaintSysFilterOpt } from './paint-sys-paint-sys-filter-opt.entity';
import { PaintingSystem } from './painting-system.entity';
import { PaintingSystemFilter } from './painting-system-filter.entity';
import { PaintingSystemFilterOption } from './painting-system-filter-option.entity';
import { PaintingSystemLayer } from './painting-system-layer.entity';
import { PaintingSystemSection } from './painting-system-section.entity';
import { PreTreatment } from './pre-treatment.entity';
import { Section } from './section.entity';
import { SectionGroup } from './section-group.entity';
import { VaruredidProduct } from './varuredid-product.entity';

/**
 * Shorthand entries make each key equal to the imported class name, so renaming a class renames
 * its key too. The enum Nen2767Classification is exported below but is not listed here, as it is
 * no entity.
 */
export const catalogModels = {
  BuildingPart,
  BuildingPartPaintingSystem,
  BuildingPartPreTreatment,
  BuildingPartSection,
  SectionGroup,
  Section,
  PaintingSystem,
  PaintingSystemSection,
  PaintingSystemLayer,
  PaintingSystemFilter,
  PaintingSystemFilterOption,
  PaintSysPaintSysFilterOpt,
  VaruredidProduct,
  PreTreatment,
  Nen2767ScoreItem,
};

export * from './building-part.entity';
export * from './building-part-painting-system.entity';
export * from './building-part-pre-treatment.entity';
export * from './building-part-section.entity';
export * from './nen2767-score-item.entity';
export * from './paint-sys-paint-sys-filter-opt.entity';
export * from './painting-system.entity';
export * from './painting-system-filter.entity';
export * from './painting-system-filter-option.entity';
export * from './painting-system-layer.entity';
export * from './painting-system-section.entity';
export * from './pre-treatment.entity';
export * from './section.entity';
export * from './section-group.entity';
export * from './varuredid-product.entity';
