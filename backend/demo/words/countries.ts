// prettier-ignore
export const countries: Record<string, string> = {
  14: 'Australia', 15: 'Austria', 21: 'Belgium', 30: 'Brazil', 38: 'Canada', 44: 'China', 55: 'Croatia',
  58: 'Czech Republic', 59: 'Denmark', 69: 'Estonia', 73: 'Finland', 74: 'France', 81: 'Germany', 84: 'Greece',
  99: 'Hungary', 101: 'India', 102: 'Indonesia', 105: 'Ireland', 107: 'Italy', 110: 'Japan', 119: 'Latvia',
  125: 'Lithuania', 126: 'Luxembourg', 131: 'Malaysia', 152: 'Netherlands', 162: 'Norway', 172: 'Philippines',
  174: 'Poland', 175: 'Portugal', 177: 'Romania', 192: 'Singapore', 193: 'Slovakia', 194: 'Slovenia',
  197: 'South Africa', 200: 'Spain', 206: 'Sweden', 207: 'Switzerland', 212: 'Thailand', 218: 'Turkey',
  224: 'United Kingdom', 225: 'United States', 232: 'Vietnam', 999: 'Demo',
};

/**
 * Keyed by the same edition names that the visits compare with world.edition. Both values must
 * exist as keys in countries: 232 is Vietnam and 152 is the Netherlands. A number works for the
 * lookup, since JavaScript turns it into a string key.
 */
export const countryId = { sfa: 232, crm: 152 };
