import { ChinaCity } from './china-city.entity';
import { PaintingSystemPaintingSystemLayer } from './painting-system-painting-system-layer.entity';

/** Keys are the display names of the tables; they are texts and survive minification. */
export const referenceModels = { ChinaCity, PaintingSystemPaintingSystemLayer };

export { ChinaCity, PaintingSystemPaintingSystemLayer };
