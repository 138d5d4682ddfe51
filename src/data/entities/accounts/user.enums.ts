/**
 * Recognises coatings users by exact, case-sensitive text; null gives false.
 */
export enum BusinessArea {
  COATINGS = 'COATINGS',
  DECO = 'DECO',
}

export const isCoatings = (user: { business_area?: string | null }): boolean =>
  user.business_area === BusinessArea.COATINGS;
