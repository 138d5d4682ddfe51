import { createHmac, timingSafeEqual } from 'node:crypto';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { StepStatus } from './approval-codes.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import { modelClass } from './relations.ts';
import type { Viewer } from './resources.ts';
import { signInUsers } from './seed.ts';
import type { Store } from './store.ts';

// Known to everybody, so that a browser stays signed in when the development servers start anew.
const SECRET = 'development only';
const SSO_COOKIE = 'varnhold-jwt-public';

const encode = (value: object): string => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (text: string): string => createHmac('sha256', SECRET).update(text).digest('base64url');

export function tokenOf(username: string): string {
  const body = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({ username })}`;
  return `${body}.${signature(body)}`;
}

function usernameOf(token: string): string | undefined {
  const [head, body = '', sign = ''] = token.split('.');
  const expected = Buffer.from(signature(`${head}.${body}`));
  const given = Buffer.from(sign);
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
  return (JSON.parse(Buffer.from(body, 'base64url').toString()) as { username: string }).username;
}

const escapeHtml = (text: string): string => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`);

const page = (content: string): string => `<!doctype html><html lang="en"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>Sign on</title>
<style>body{font:1.1rem sans-serif;margin:2rem}button{font:inherit;display:block;margin:.5rem 0;padding:.6rem 1rem}</style>
${content}</html>`;

/** Who signs in, and who a request comes from. */
export class SignOn {
  private readonly store: Store;
  private viewers = new Map<string, Viewer>();
  private version = -1;

  constructor(store: Store) {
    this.store = store;
  }

  routes(app: FastifyInstance): void {
    app.post('/login', request => {
      const { username, password } = (request.body ?? {}) as Record<string, unknown>;
      const user = signInUsers(this.store).find(known => known.username === username && known.password === password);
      if (!user) throw new Failure(401, 'Unknown user name or password');
      return { 'varnhold-jwt': tokenOf(user.username) };
    });
    app.get('/login/azure', (request, reply) => this.showPage(request, reply));
  }

  private showPage(request: FastifyRequest, reply: FastifyReply): string {
    const { username } = request.query as { username?: string };
    const users = signInUsers(this.store);
    reply.type('text/html; charset=utf-8');
    if (users.some(user => user.username === username)) {
      reply.header('set-cookie', `${SSO_COOKIE}=${tokenOf(username!)}; Path=/`);
      return page('<p>You are signed in.</p>');
    }
    const buttons = users.map(
      user => `<button name="username" value="${escapeHtml(user.username)}">${escapeHtml(user.username)}
        (${escapeHtml(user.description)})</button>`,
    );
    return page(`<h1>Sign on as</h1><form>${buttons.join('')}</form>`);
  }

  /** The record of the user whose bearer token the request carries. */
  user(authorization: string | undefined): Row {
    const username = usernameOf(/^Bearer (.+)$/i.exec(authorization ?? '')?.[1] ?? '');
    const known = signInUsers(this.store).find(user => user.username === username);
    const row = known && this.store.get('users', known.uuid);
    if (!row) throw new Failure(401, 'Unauthenticated');
    return row;
  }

  viewer(user: Row): Viewer {
    if (this.version !== this.store.version) this.viewers.clear();
    this.version = this.store.version;
    let viewer = this.viewers.get(user.uuid);
    if (!viewer) {
      const id = user.id!;
      const country = (user['country_id'] as number) ?? null;
      viewer = { id, team: this.team(id), country, plansToDecide: this.plansToDecide(id) };
      this.viewers.set(user.uuid, viewer);
    }
    return viewer;
  }

  private plansToDecide(id: number): number[] {
    const column = (name: string) => this.store.column('approvals', name, name.endsWith('_id'));
    const sql = `SELECT ${column('approvable_id')} AS id FROM ${this.store.table('approvals')}
      WHERE deleted_at IS NULL AND ${column('approver_id')} = ? AND ${column('status_id')} IN (?, ?)
        AND ${column('approvable_type')} = ?`;
    const { open, pending } = StepStatus;
    return this.store.all<{ id: number }>(sql, id, open, pending, modelClass('VisitPlan')).map(step => step.id);
  }

  private team(id: number): number[] {
    const manager = this.store.column('users', 'manager_id', true);
    const sql = `WITH RECURSIVE team (id) AS (SELECT ? UNION SELECT u.id FROM users u JOIN team ON u.${manager} = team.id)
      SELECT id FROM team`;
    return this.store.all<{ id: number }>(sql, id).map(member => member.id);
  }
}
