export interface Place {
  city: string;
  district: string;
  province: string;
  /** Area code of telephone numbers. */
  dial: number;
  postalcode: string;
  lat: number;
  lon: number;
  /** Sales region, an item of the standard lists. */
  region: number;
  /** Part of the country that one representative works in. */
  area: string;
  streets: string[];
  /** Customers compared with other places. */
  weight: number;
}

export type AccountKind = 'store' | 'largeStore' | 'wholesaler' | 'painter' | 'contractor' | 'specifier' | 'webshop';

export interface Territory {
  places: Place[];
  /** Whether a full name begins with the family name. */
  familyFirst: boolean;
  familyNames: [weight: number, name: string][];
  givenNames: string[];
  tradeNames: string[];
  /** {trade}, {person} and {family} are filled in. */
  nameForms: Record<AccountKind, string[]>;
  warehouse: string;
  /** "#" stands for a digit, {dial} for the code of the place. */
  phone: string;
  fixedPhone: string;
  domain: string;
  vatNumber: string;
  address: string;
}
