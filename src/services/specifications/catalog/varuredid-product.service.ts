import { Injectable } from '@angular/core';
import { VaruredidProduct } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class VaruredidProductService extends LocalModelService<VaruredidProduct> {
  readonly modelType = VaruredidProduct;
  readonly tableAlias = 'varuredid_product';
}
