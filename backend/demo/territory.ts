/*
 * Builds names, phone numbers, addresses and plain identifiers from the word lists of a country,
 * one country for each edition. The functions keep no state; whatever varies comes from the random
 * source passed in, so the order of draws matters to the result.
 */
import type { Random } from './random.ts';
import type { DemoOptions } from './types.ts';
import { netherlands } from './words/netherlands.ts';
import type { AccountKind, Place, Territory } from './words/territory.ts';
import { vietnam } from './words/vietnam.ts';

export const territories: Record<DemoOptions['edition'], Territory> = { sfa: vietnam, crm: netherlands };

export interface Person {
  firstname: string;
  lastname: string;
  fullname: string;
}

export function person(territory: Territory, random: Random): Person {
  return named(territory, random.pick(territory.givenNames), random.weighted(territory.familyNames));
}

export function named(territory: Territory, firstname: string, lastname: string): Person {
  // Only the full name follows the custom of the territory; the separate fields stay as given.
  return {
    firstname,
    lastname,
    fullname: (territory.familyFirst ? [lastname, firstname] : [firstname, lastname]).join(' '),
  };
}

export function tradeName(territory: Territory, kind: AccountKind, random: Random): string {
  const family = random.weighted(territory.familyNames);
  // All three words are drawn whether or not the chosen form has a place for them. The family name
  // gets a capital first letter, so "van Dijk" turns into "Van Dijk".
  return random
    .pick(territory.nameForms[kind])
    .replace('{trade}', random.pick(territory.tradeNames))
    .replace('{person}', random.pick(territory.givenNames))
    .replace('{family}', capital(family));
}

export function digits(form: string, random: Random): string {
  // The callback runs for each "#", so every place gets its own digit, and none is zero.
  return form.replace(/#/g, () => String(random.int(1, 9)));
}

/** Latin letters and digits only, for mail addresses and search terms: "Đại lý sơn" gives "dai-ly-son". */
export function plain(text: string): string {
  // Decomposition splits accents off as combining marks, which are then removed. The letters đ and
  // ı do not decompose and need replacing by hand, or they would end up as hyphens.
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[đĐ]/g, 'd')
    .replace(/ı/g, 'i')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

/** The columns that an address and a project have in common. */
export function location(territory: Territory, place: Place, random: Random) {
  const street = random.pick(place.streets);
  // The upper limit is drawn first: 480 in about 30% of cases, otherwise 120.
  const housenumber = String(random.int(1, random.chance(0.3) ? 480 : 120));
  const letters = 'ABCDEHJKLMNPRSTVWXZ';
  const postalcode =
    territory.domain === 'nl'
      ? `${place.postalcode} ${random.pick([...letters])}${random.pick([...letters])}`
      : place.postalcode;
  const { city, district, province } = place;
  // The address template can only name these six columns; another placeholder would come out as
  // "undefined".
  const columns = { street, housenumber, postalcode, city, district, province };
  return {
    ...columns,
    lat: random.near(place.lat, 0.008).toFixed(6),
    lon: random.near(place.lon, 0.009).toFixed(6),
    address: territory.address.replace(/\{(\w+)\}/g, (_, name: keyof typeof columns) => columns[name]),
  };
}

const capital = (text: string) => text[0]!.toUpperCase() + text.slice(1);
