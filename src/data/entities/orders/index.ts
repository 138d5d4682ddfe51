/*
 * Gathers the order and product entities in one place and offers them in two ways: as a map for
 * code that handles the models together, and as named exports for code that needs one class. The
 * enums are passed on directly from their own module and stay out of the map. DirectOrder also
 * imports its enum from that module, which spares it an import cycle through this index.
 */
import { DirectOrder } from './direct-order.entity';
import { DirectOrderProduct } from './direct-order-product.entity';
import { Pricelist } from './pricelist.entity';
import { PricingRule } from './pricing-rule.entity';
import { Product } from './product.entity';
import { ProductCluster } from './product-cluster.entity';
import { ProductColor } from './product-color.entity';
import { ProductFilter } from './product-filter.entity';
import { ProductGroup } from './product-group.entity';
import { ProductProductColor } from './product-product-color.entity';
import { ProductProductFilter } from './product-product-filter.entity';
import { ProductProductGroup } from './product-product-group.entity';
import { ProductStoreType } from './product-store-type.entity';
import { SapTransferOrder } from './sap-transfer-order.entity';

/** Keys are the display names of the tables; they are texts and survive minification. */
export const orderModels = {
  DirectOrder,
  DirectOrderProduct,
  Pricelist,
  PricingRule,
  Product,
  ProductCluster,
  ProductColor,
  ProductFilter,
  ProductGroup,
  ProductProductColor,
  ProductProductFilter,
  ProductProductGroup,
  ProductStoreType,
  SapTransferOrder,
};

/**
 * A new entity has to be listed both in the map and here to be reachable in both ways.
 */
export {
  DirectOrder,
  DirectOrderProduct,
  Pricelist,
  PricingRule,
  Product,
  ProductCluster,
  ProductColor,
  ProductFilter,
  ProductGroup,
  ProductProductColor,
  ProductProductFilter,
  ProductProductGroup,
  ProductStoreType,
  SapTransferOrder,
};
export {
  DirectOrderSendStatus,
  DirectOrderStatus,
  PricelistType,
  PricingRuleType,
  ProductStatus,
  SapTransferOrderStatus,
} from './order.enums';
