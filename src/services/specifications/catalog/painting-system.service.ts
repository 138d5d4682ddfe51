import { Injectable } from '@angular/core';
import { PaintingSystem } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class PaintingSystemService extends LocalModelService<PaintingSystem> {
  readonly modelType = PaintingSystem;
  readonly tableAlias = 'painting_system';
}
