/*
 * Stores users and answers whether a user has given roles or permissions. The two checks read the
 * lists that come with the server's record, fall back to empty lists when these are absent, and
 * leave the comparison to holds. A user loaded from the table alone therefore fails checks that a
 * server record could pass.
 */
import { Column, Entity } from 'typeorm';
import { type LogicalOperation, holds } from '../../../core/permission-walk';
import { BaseModel } from '../../base.model';

@Entity({ name: 'users' })
export class User extends BaseModel {
  table = 'users';

  @Column({ type: 'varchar' })
  email: string;

  @Column({ type: 'varchar' })
  username: string;

  @Column({ type: 'varchar' })
  firstname: string;

  @Column({ type: 'varchar' })
  lastname: string;

  @Column({ type: 'varchar' })
  fullname: string;

  @Column({ type: 'varchar', nullable: true })
  phoneno1: string | null;

  @Column({ type: 'int' })
  country_id: number;

  @Column({ type: 'int', nullable: true })
  region_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  city: string | null;

  @Column({ type: 'varchar', nullable: true })
  province: string | null;

  @Column({ type: 'varchar', nullable: true })
  position: string | null;

  @Column({ type: 'varchar', nullable: true })
  access_token: string | null;

  @Column({ type: 'varchar', nullable: true })
  token_type: string | null;

  @Column({ type: 'int', nullable: true })
  language_id: number | null;

  @Column({ type: 'int', nullable: true })
  manager_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  assigned_roles: string | null;

  @Column({ type: 'varchar', nullable: true })
  business_area: string | null;

  @Column({ type: 'int', nullable: true })
  is_active: number | null;

  @Column({ type: 'int', nullable: true })
  currency_id: number | null;

  /** Come with the user's record from the server and are not stored in the table. */
  roles?: { data?: string[] };
  permissions?: { data?: string[] };

  getRoles(): string[] {
    return this.roles?.data ?? [];
  }

  getPermissions(): string[] {
    return this.permissions?.data ?? [];
  }

  /**
   * All keys are needed unless the caller passes 'OR'. An empty list of keys fails.
   */
  hasPermissions(keys: string[], operation: LogicalOperation = 'AND'): boolean {
    // The key 'app_default' passes for everyone, even without loaded permissions, but just when it
    // stands alone; ['app_default', 'a'] goes through the normal check.
    if (keys.length === 1 && keys[0] === 'app_default') return true;
    return holds(this.getPermissions(), keys, operation);
  }

  /**
   * Defaults to 'OR', the reverse of hasPermissions, so one matching role is enough.
   */
  hasRoles(names: string | string[], operation: LogicalOperation = 'OR'): boolean {
    // Wrapping and flattening turns 'seller' into ['seller'] and leaves a list of names as it was.
    return holds(this.getRoles(), [names].flat(), operation);
  }
}
