/** Countries with which the user's country is compared. */
export enum Country {
  BELGIUM = 21,
  NETHERLANDS = 152,
  HUNGARY = 99,
  UNITED_KINGDOM = 224,
  ROMANIA = 177,
  INDIA = 101,
}
