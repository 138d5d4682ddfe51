import type { KeyValueStorage } from '../platform/key-value-storage';

export interface AuthToken {
  access_token: string;
  token_type: string;
}

export const USER_KEY = 'authentication.user';
export const TOKEN_KEY = 'authentication.token';

export const authorization = ({ token_type, access_token }: AuthToken): string => `${token_type} ${access_token}`;

/** Entries of one user begin with his user name. */
export const userKey = (username: string, name: string): string => `${username}.${name}`;

export const readUserName = async (storage: KeyValueStorage): Promise<string> =>
  (await storage.get<{ username: string }>(USER_KEY))?.username ?? '';
