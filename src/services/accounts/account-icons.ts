import { OcfAccountType3, ShipToAccountType } from '../../data/entities/accounts';

const ROLLER = 'fas fa-paint-roller';
const WAREHOUSE = 'fas fa-warehouse';

export const accountsIconsSet: Record<number, string> = {
  [ShipToAccountType.SHIP_TO]: 'fas fa-map-marked-alt',
  [OcfAccountType3.SSO]: 'fas fa-store',
  [OcfAccountType3.LSO]: 'far fa-building',
  [OcfAccountType3.SPECIFIER]: ROLLER,
  [OcfAccountType3.E_TAIL]: ROLLER,
  [OcfAccountType3.APPLICATOR_PAINTER_COATER_JOBBER]: ROLLER,
  [OcfAccountType3.CONTRACTOR]: ROLLER,
  [OcfAccountType3.WHOLESALER_DISTRIBUTOR]: WAREHOUSE,
  [OcfAccountType3.WHOLESALER_RESELLER]: WAREHOUSE,
};

export const accountIcon = (type: number | null | undefined): string =>
  accountsIconsSet[type ?? 0] ?? 'fas fa-building';
