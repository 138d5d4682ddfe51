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
    // The first download brings the column, and knows the price lists that tell which products are the user's.
    if (!(await this.productService.checkIsSyncedP())) return;
    const products = await this.productService.getRemoteDataP(environment.synchronisation.initialDate);
    await this.productService.storeFromServer(products);
  }
}
