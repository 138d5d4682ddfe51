/*
 * Describes the Netherlands as one Territory value: places with their coordinates and weights,
 * names of people and businesses, and patterns for phone numbers, addresses and the like. Each
 * place spreads one of five province objects and adds its own city data, so shared values are
 * written once. Patterns are plain strings with placeholders in braces, such as {family} or
 * {city}, which the code that reads them has to fill in. Neither city nor district identifies a
 * place alone: Amsterdam and Rotterdam occur twice, and both have a 'Centrum'; the two together
 * do.
 */
import type { Territory } from './territory.ts';

// prettier-ignore
const streets = [
  'Hoofdstraat', 'Stationsweg', 'Industrieweg', 'Kerkstraat', 'Dorpsstraat', 'Marktstraat', 'Ambachtsweg',
  'Nijverheidsweg', 'Molenweg', 'Beatrixlaan', 'Wilhelminastraat', 'Julianalaan', 'Energieweg', 'Handelsweg',
  'Voorstraat', 'Havenstraat', 'Parallelweg', 'Edisonstraat', 'Kanaalweg', 'Spoorstraat', 'Schoolstraat', 'Lange Dijk',
];

/**
 * These objects are spread at the start of a place, so that any key written after them wins. All
 * five point to the same streets array, so a street name isn't tied to a city and a change to the
 * list reaches every place. The seven places here have weights that add up to 37 of the 140 in
 * total.
 */
const north = { province: 'Noord-Holland', region: 50103, area: 'north', streets };
/**
 * Has the largest share of the weights, 39 of 140, over seven places. Rotterdam is split into two
 * districts of 8 and 5, so the city as a whole counts for 13.
 */
const south = { province: 'Zuid-Holland', region: 50104, area: 'south', streets };
/**
 * Shares region 50103 with Noord-Holland, so a region number doesn't lead back to a single
 * province. Its three places have a total weight of 18, half of it from the city of Utrecht.
 */
const utrecht = { province: 'Utrecht', region: 50103, area: 'north', streets };
/**
 * Has a region of its own but shares the area 'south' with Zuid-Holland. Together they weigh 62,
 * against 78 for the places in 'north'; a new place shifts that balance.
 */
const brabant = { province: 'Noord-Brabant', region: 50105, area: 'south', streets };
/**
 * Also the starting point for two cities in other provinces. Zwolle replaces the province but
 * keeps region 50102, while Groningen replaces both province and region, with 50101. This works
 * only because the spread comes before those keys; placed after them, it would put Gelderland
 * back.
 */
const gelderland = { province: 'Gelderland', region: 50102, area: 'north', streets };

// prettier-ignore
export const netherlands: Territory = {
  places: [
    { ...north, city: 'Amsterdam', dial: 20, district: 'Centrum', postalcode: '1012', lat: 52.3702, lon: 4.8902, weight: 8 },
    { ...north, city: 'Amsterdam', dial: 20, district: 'Zuidoost', postalcode: '1101', lat: 52.3108, lon: 4.9464, weight: 5 },
    { ...north, city: 'Haarlem', dial: 23, district: 'Haarlem', postalcode: '2011', lat: 52.3812, lon: 4.6368, weight: 6 },
    { ...north, city: 'Zaandam', dial: 75, district: 'Zaanstad', postalcode: '1506', lat: 52.4389, lon: 4.8222, weight: 5 },
    { ...north, city: 'Alkmaar', dial: 72, district: 'Alkmaar', postalcode: '1811', lat: 52.6303, lon: 4.7486, weight: 5 },
    { ...north, city: 'Hoofddorp', dial: 23, district: 'Haarlemmermeer', postalcode: '2132', lat: 52.3061, lon: 4.6907, weight: 4 },
    { ...north, city: 'Hilversum', dial: 35, district: 'Hilversum', postalcode: '1211', lat: 52.2241, lon: 5.1719, weight: 4 },
    { ...utrecht, city: 'Utrecht', dial: 30, district: 'Utrecht', postalcode: '3511', lat: 52.0908, lon: 5.1222, weight: 9 },
    { ...utrecht, city: 'Amersfoort', dial: 33, district: 'Amersfoort', postalcode: '3811', lat: 52.1561, lon: 5.3878, weight: 6 },
    { ...utrecht, city: 'Nieuwegein', dial: 30, district: 'Nieuwegein', postalcode: '3431', lat: 52.0292, lon: 5.0806, weight: 3 },
    { ...gelderland, city: 'Arnhem', dial: 26, district: 'Arnhem', postalcode: '6811', lat: 51.9851, lon: 5.8987, weight: 5 },
    { ...gelderland, city: 'Apeldoorn', dial: 55, district: 'Apeldoorn', postalcode: '7311', lat: 52.2112, lon: 5.9699, weight: 5 },
    { ...gelderland, city: 'Nijmegen', dial: 24, district: 'Nijmegen', postalcode: '6511', lat: 51.8345, lon: 5.8528, weight: 5 },
    { ...gelderland, city: 'Zwolle', dial: 38, district: 'Zwolle', province: 'Overijssel', postalcode: '8011', lat: 52.5118, lon: 6.0919, weight: 4 },
    { ...gelderland, city: 'Groningen', dial: 50, district: 'Groningen', province: 'Groningen', region: 50101, postalcode: '9711', lat: 53.2194, lon: 6.5665, weight: 4 },
    { ...south, city: 'Rotterdam', dial: 10, district: 'Centrum', postalcode: '3011', lat: 51.9244, lon: 4.4777, weight: 8 },
    { ...south, city: 'Rotterdam', dial: 10, district: 'Charlois', postalcode: '3081', lat: 51.8903, lon: 4.4857, weight: 5 },
    { ...south, city: 'Den Haag', dial: 70, district: 'Den Haag', postalcode: '2511', lat: 52.0705, lon: 4.3107, weight: 8 },
    { ...south, city: 'Delft', dial: 15, district: 'Delft', postalcode: '2611', lat: 52.0116, lon: 4.3571, weight: 4 },
    { ...south, city: 'Leiden', dial: 71, district: 'Leiden', postalcode: '2311', lat: 52.1601, lon: 4.497, weight: 5 },
    { ...south, city: 'Gouda', dial: 182, district: 'Gouda', postalcode: '2801', lat: 52.0115, lon: 4.7105, weight: 4 },
    { ...south, city: 'Dordrecht', dial: 78, district: 'Dordrecht', postalcode: '3311', lat: 51.8103, lon: 4.6736, weight: 5 },
    { ...brabant, city: 'Breda', dial: 76, district: 'Breda', postalcode: '4811', lat: 51.5873, lon: 4.7759, weight: 6 },
    { ...brabant, city: 'Tilburg', dial: 13, district: 'Tilburg', postalcode: '5011', lat: 51.5656, lon: 5.0813, weight: 5 },
    { ...brabant, city: 'Eindhoven', dial: 40, district: 'Eindhoven', postalcode: '5611', lat: 51.4381, lon: 5.4752, weight: 7 },
    { ...brabant, city: "'s-Hertogenbosch", dial: 73, district: "'s-Hertogenbosch", postalcode: '5211', lat: 51.6898, lon: 5.3031, weight: 5 },
  ],
  familyFirst: false,
  familyNames: [
    [10, 'de Jong'], [10, 'Jansen'], [9, 'de Vries'], [8, 'van den Berg'], [8, 'Bakker'], [8, 'van Dijk'],
    [7, 'Visser'], [7, 'Smit'], [6, 'Meijer'], [6, 'de Boer'], [5, 'Mulder'], [5, 'de Groot'], [5, 'Bos'], [4, 'Vos'],
    [4, 'Peters'], [4, 'Hendriks'], [3, 'van Leeuwen'], [3, 'Dekker'], [3, 'Brouwer'], [3, 'de Wit'], [3, 'Dijkstra'],
    [3, 'Smits'], [3, 'de Graaf'], [3, 'van der Meer'], [3, 'Kok'], [2, 'Yılmaz'], [2, 'El Idrissi'], [2, 'Veenstra'],
    [2, 'Scholten'], [2, 'Prins'], [2, 'Huisman'], [2, 'Postma'], [2, 'Kuipers'], [2, 'Verhoeven'],
  ],
  givenNames: [
    'Anouk', 'Bart', 'Bas', 'Carla', 'Daan', 'Dirk', 'Eline', 'Emma', 'Erik', 'Esther', 'Femke', 'Frank', 'Gerrit',
    'Hans', 'Ingrid', 'Iris', 'Jan', 'Johan', 'Karin', 'Kees', 'Laura', 'Lars', 'Linda', 'Lotte', 'Maarten', 'Marieke',
    'Mehmet', 'Monique', 'Niels', 'Noor', 'Paul', 'Petra', 'Pim', 'Rachid', 'Ruud', 'Saskia', 'Sofie', 'Stefan',
    'Thijs', 'Tom', 'Wendy', 'Willem', 'Wouter', 'Yasmina',
  ],
  tradeNames: [
    'De Kwast', 'Het Penseel', 'De Regenboog', 'Kleurrijk', 'De Hoeksteen', 'Van Kleur', 'De Verfpot', 'Het Palet',
    'Nieuw Licht', 'De Waag', 'Den Hollander', 'De Zon', 'Westland', 'Oranje', 'De Molen', 'Rijnmond', 'De Toren',
    'Eemland', 'De Schakel', 'Noorderlicht', 'De Brug', 'Waterland', 'De Linde', 'Poortland', 'De Kroon', 'Duinzicht',
  ],
  nameForms: {
    store: ['Verfwinkel {trade}', 'Verf & Wand {trade}', '{family} Verf en Behang', 'Kleurspeciaalzaak {family}'],
    largeStore: ['Bouwmarkt {trade}', 'Woonwarenhuis {trade}'],
    wholesaler: ['{family} Verfgroothandel B.V.', 'Groothandel {trade} B.V.'],
    painter: ['Schildersbedrijf {family}', '{family} Schilderwerken', 'Schilders- en onderhoudsbedrijf {family} B.V.'],
    contractor: ['Aannemersbedrijf {family} B.V.', 'Bouwbedrijf {family}', '{family} Vastgoedonderhoud'],
    specifier: ['{family} Architecten', 'Woningstichting {trade}', 'Adviesbureau {family}'],
    webshop: ['{trade} Online'],
  },
  warehouse: '{name}, magazijn',
  phone: '+31 6 ########',
  fixedPhone: '+31 {dial} ### ####',
  domain: 'nl',
  vatNumber: 'NL#########B01',
  address: '{street} {housenumber}, {postalcode} {city}',
};
