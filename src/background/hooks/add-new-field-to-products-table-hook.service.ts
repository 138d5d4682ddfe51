import { Injectable, inject } from '@angular/core';
import { environment } from '../../core/environment';
import { ProductService } from '../../services/products/product.service';
import { AppHook } from './app-hook';

/** Products stored by an older version lack a column; only a full download fills it. */
@Injectable({ providedIn: 'root' })
export class AddNewFieldToProductsTableHookService extends AppHook {
  readonly name = 'add-new-field-to-products-table';
  readonly onceInALifetime = true;
  private readonly productService = inject(ProductService);

  async run(): Promise<void> {
    const products = await this.productService.getRemoteDataP(environment.synchronisation.initialDate);
    await this.productService.storeFromServer(products);
  }
}
