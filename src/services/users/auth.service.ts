import { Injectable, inject } from '@angular/core';
import { localNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { HttpNativeService } from '../../core/http-native.service';
import { type AuthToken, TOKEN_KEY, USER_KEY, userKey } from '../../core/signed-in-user';
import { DatabaseService } from '../../data/database.service';
import type { User } from '../../data/entities/accounts';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { SqlStore } from '../../platform/sqlite/sql-store';
import { readStoredUser } from './stored-user';
import { UserService } from './user.service';

type Named = Pick<User, 'username'>;

/** Signs users in and out. The key-value storage is the only record of who is signed in. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly storage = inject(KeyValueStorage);
  private readonly httpNative = inject(HttpNativeService);
  private readonly databaseService = inject(DatabaseService);
  private readonly sqlStore = inject(SqlStore);
  private readonly userService = inject(UserService);

  getAuthenticatedUserP(): Promise<User | null> {
    return readStoredUser(this.storage);
  }

  async login(username: string, password: string): Promise<void> {
    const token = await this.getSSOJWTToken(username, password);
    await this.storeToken(token ?? '');
    const user = await this.userService.remoteWhoAmIP();
    await this.setUserLastLogin(user);
    await this.storage.set(USER_KEY, user);
  }

  /** Requests go out in the new user's name from here on: another window must have stopped working on its data. */
  async storeToken(access_token: string): Promise<void> {
    await this.sqlStore.takeOver();
    await this.storage.set<AuthToken>(TOKEN_KEY, { access_token, token_type: 'Bearer' });
  }

  async getSSOJWTToken(username: string, password: string): Promise<string | null> {
    const url = `${environment.auth.baseUrl}/auth/login`;
    const headers = { 'Content-Type': 'application/json' };
    const { data } = await this.httpNative.post(url, { username, password }, headers);
    return data ? JSON.parse(data)['varnhold-jwt'] : null;
  }

  async cleanUserStorage(): Promise<void> {
    await Promise.all([this.storage.remove(USER_KEY), this.storage.remove(TOKEN_KEY)]);
  }

  async logout(): Promise<void> {
    await this.databaseService.closeDatabaseP();
    await this.cleanUserStorage();
  }

  async getUserSelectedLanguageP(user?: Named | null): Promise<string | null> {
    const owner = user ?? (await this.getAuthenticatedUserP());
    return owner && this.storage.get<string>(userKey(owner.username, 'settings.language'));
  }

  async setUserLastLogin({ username }: Named): Promise<void> {
    await this.storage.set(userKey(username, 'login.lasttime'), localNow());
  }

  getUserLastLogin({ username }: Named): Promise<string | null> {
    return this.storage.get<string>(userKey(username, 'login.lasttime'));
  }
}
