import { createHash, randomBytes, randomUUID, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { USERNAME_HELP, validUsername } from '../../shared/people/account-rules.ts';
import { Refusal } from '../http/refusal.ts';
import type { SavedState } from '../store.ts';

export interface Account {
  id: string;
  username: string;
  salt: string;
  password: string;
  players: string[];
  renderSettings?: { fps: number; quality: string };
}

export interface Session {
  accountId: string;
  expiresAt: number;
  playerId?: string;
  /** Somebody signed in again elsewhere; the page learns why it was closed. */
  replaced?: boolean;
}

const DAY = 86_400_000;
const SESSION_MS = DAY;
const REMEMBERED_MS = 30 * DAY;
const PASSWORD_LENGTH = [6, 128] as const;

const WRONG = 'ชื่อบัญชีหรือรหัสผ่านไม่ถูกต้อง';
const TAKEN = 'ชื่อบัญชีนี้มีผู้ใช้แล้ว';
const BAD_PASSWORD = `รหัสผ่านต้องยาว ${PASSWORD_LENGTH[0]}–${PASSWORD_LENGTH[1]} ตัว`;
const SIGNED_OUT = 'กรุณาเข้าสู่ระบบ';
const REPLACED = 'บัญชีนี้เข้าสู่ระบบจากที่อื่นแล้ว';

const derive = promisify<string, string, number, Buffer>(scrypt);

export interface SignedIn {
  token: string;
  maxAge: number | undefined;
}

/** Who may play whom. Tokens are kept as digests only: the state file opens no session. */
export class Accounts {
  private readonly state: SavedState;
  private readonly now: () => number;

  constructor(state: SavedState, now: () => number = Date.now) {
    this.state = state;
    this.now = now;
  }

  async register(username: unknown, password: unknown): Promise<SignedIn> {
    const name = String(username ?? '').trim();
    if (!validUsername(name)) throw new Refusal(400, USERNAME_HELP);
    if (typeof password !== 'string' || password.length < PASSWORD_LENGTH[0] || password.length > PASSWORD_LENGTH[1]) {
      throw new Refusal(400, BAD_PASSWORD);
    }
    const salt = randomBytes(16).toString('base64');
    const hash = await derive(password, salt, 64);
    if (this.byName(name)) throw new Refusal(409, TAKEN);
    const account: Account = {
      id: randomUUID(),
      username: name,
      salt,
      password: hash.toString('base64'),
      players: [],
    };
    this.state.accounts[account.id] = account;
    return this.open(account, false);
  }

  async login(username: unknown, password: unknown, remember: boolean): Promise<SignedIn> {
    const account = this.byName(String(username ?? '').trim());
    const salt = account?.salt ?? 'nobody';
    // An unknown name takes as long as a wrong password.
    const hash = await derive(String(password ?? '').slice(0, PASSWORD_LENGTH[1]), salt, 64);
    if (!account || !timingSafeEqual(hash, Buffer.from(account.password, 'base64'))) throw new Refusal(401, WRONG);
    return this.open(account, remember);
  }

  logout(token: string | undefined): void {
    if (token) delete this.state.sessions[keyOf(token)];
  }

  /** The session behind a token, or none. */
  session(token: string | undefined): Session | undefined {
    const session = token ? this.state.sessions[keyOf(token)] : undefined;
    return session && !session.replaced && session.expiresAt > this.now() ? session : undefined;
  }

  demand(token: string | undefined): { session: Session; account: Account } {
    const session = this.session(token);
    const account = session && this.state.accounts[session.accountId];
    if (session && account) return { session, account };
    const replaced = token && this.state.sessions[keyOf(token)]?.replaced;
    throw replaced ? new Refusal(401, REPLACED, 'SESSION_REPLACED') : new Refusal(401, SIGNED_OUT);
  }

  /** An account plays from one place: a new session closes the others. */
  private open(account: Account, remember: boolean): SignedIn {
    const now = this.now();
    for (const [key, session] of Object.entries(this.state.sessions)) {
      if (session.expiresAt <= now) delete this.state.sessions[key];
      else if (session.accountId === account.id) session.replaced = true;
    }
    const token = randomBytes(32).toString('base64url');
    const lasts = remember ? REMEMBERED_MS : SESSION_MS;
    this.state.sessions[keyOf(token)] = { accountId: account.id, expiresAt: now + lasts };
    return { token, maxAge: remember ? REMEMBERED_MS / 1000 : undefined };
  }

  private byName(name: string): Account | undefined {
    const wanted = name.toLowerCase();
    return Object.values(this.state.accounts).find(({ username }) => username.toLowerCase() === wanted);
  }
}

const keyOf = (token: string): string => createHash('sha256').update(token).digest('hex');
