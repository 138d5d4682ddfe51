import type { SapTransferOrder } from '../../data/entities/orders';

/** The back office writes "12.000"; what can be moved are whole units. */
export function targetQuantity({ Nsola }: Pick<SapTransferOrder, 'Nsola'>): string | null {
  const quantity = Number.parseFloat(Nsola ?? '');
  if (Number.isNaN(quantity)) return null;
  return String(Math.sign(quantity) * Math.round(Math.abs(quantity)));
}
