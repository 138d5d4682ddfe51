import { Injectable } from '@angular/core';
import { PaintingSystemLayer } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class PaintingSystemLayerService extends LocalModelService<PaintingSystemLayer> {
  readonly modelType = PaintingSystemLayer;
  readonly tableAlias = 'painting_system_layer';
}
