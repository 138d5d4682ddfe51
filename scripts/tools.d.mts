export const ROOT: string;
export function findBrowser(): string | undefined;
export function installBrowser(): void;
export function installPackages(): void;
