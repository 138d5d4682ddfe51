export const BLUE = '#0078b9';
export const GREEN = '#019a58';
/** What is still to do. */
export const REST_COLOR = '#dddbdb';
