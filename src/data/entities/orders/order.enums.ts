/**
 * Fixes the numeric ids that order and product code compares with stored values;
 * DirectOrderSendStatus.UNSENT is also a column default, so changing its number changes the
 * schema.
 */
export enum DirectOrderStatus {
  OPEN = 6930001,
  COMPLETED = 6930002,
  ORDERPROCESSING = 6930003,
  CANCELLED = 6930004,
}

export enum DirectOrderSendStatus {
  UNSENT = 9980001,
  IN_PROGRESS = 9980002,
  SENT = 9980003,
  ERROR = 9980004,
}

export enum PricingRuleType {
  NET_PRICE = 9990001,
  PERCENTAGE_DISCOUNT = 9990002,
  SCALE_DISCOUNT = 9990003,
}

export enum PricelistType {
  SFA_APP = 180008,
}

export enum ProductStatus {
  INACTIVE = 160002,
}

export enum SapTransferOrderStatus {
  UNPROCESSED = 10020001,
  PROCESSED = 10020002,
}
