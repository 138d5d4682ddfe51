export enum BusinessArea {
  COATINGS = 'COATINGS',
  DECO = 'DECO',
}
