/** The address below another one. Uuids come from servers: none may lead out of its place. */
export const addressBelow = (base: string, ...parts: string[]): string =>
  [base, ...parts.map(part => encodeURIComponent(part))].join('/');
