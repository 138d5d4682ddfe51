import { Injectable } from '@angular/core';
import { PaintingSystemSection } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class PaintingSystemSectionService extends LocalModelService<PaintingSystemSection> {
  readonly modelType = PaintingSystemSection;
  readonly tableAlias = 'painting_system_section';
}
