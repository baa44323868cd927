import { createHash, randomBytes, randomUUID, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { DAY_MS } from '../../shared/economy/thai-day.ts';
import { PASSWORD_LENGTH, REMEMBERED_DAYS, USERNAME_HELP, validUsername } from '../../shared/people/account-rules.ts';
import { Refusal } from '../http/refusal.ts';
import type { SavedState } from '../store.ts';
import { assign } from '../../shared/kit/assign.ts';
import { Guesses } from './guesses.ts';

export interface Account {
  id: string;
  username: string;
  salt: string;
  password: string;
  players: string[];
  createdAt: number;
  /** A banned account can't sign in. */
  ban?: { at: number; reason: string };
  renderSettings?: { fps: number; quality: string };
}

export interface Session {
  accountId: string;
  /** When the session ends unless it is used before. */
  expiresAt: number;
  /** Whether the browser keeps the session's cookie when it closes. */
  remembered?: boolean;
  playerId?: string;
  /** Why the session was closed early, so that its page can say so. */
  closed?: 'replaced' | 'reset' | 'banned';
}

const SESSION_MS = DAY_MS;
const REMEMBERED_MS = REMEMBERED_DAYS * DAY_MS;
/** How often a session in use is renewed during its lifetime; at every request would be too much. */
const RENEWALS = 24;

const WRONG = 'ชื่อบัญชีหรือรหัสผ่านไม่ถูกต้อง';
const TAKEN = 'ชื่อบัญชีนี้มีผู้ใช้แล้ว';
const BAD_PASSWORD = `รหัสผ่านต้องยาว ${PASSWORD_LENGTH.least}–${PASSWORD_LENGTH.most} ตัว`;
const SIGNED_OUT = 'คุณออกจากระบบแล้ว กรุณาเข้าสู่ระบบอีกครั้ง';
const REPLACED = 'บัญชีนี้เข้าสู่ระบบจากที่อื่นแล้ว';
const RESET = 'ผู้ดูแลตั้งรหัสผ่านใหม่ให้บัญชีนี้แล้ว กรุณาเข้าสู่ระบบอีกครั้ง';
const BANNED = 'บัญชีนี้ถูกแบน';

const lifeOf = ({ remembered }: Session): number => (remembered ? REMEMBERED_MS : SESSION_MS);

const banned = ({ ban }: Account): string => (ban?.reason ? `${BANNED} · ${ban.reason}` : BANNED);

const derive = promisify<string, string, number, Buffer>(scrypt);

export interface SignedIn {
  token: string;
  maxAge: number | undefined;
}

/** A sign-in whose password was right; calling it opens the session. */
export type SignIn = () => SignedIn;

/** Sign-in, sessions and who owns which character. Tokens are stored as digests, so the state file opens no session. */
export class Accounts {
  private readonly state: SavedState;
  private readonly ended: (account: Account) => void;
  private readonly now: () => number;
  private readonly guesses = new Guesses();
  /** By address, the last hash that is asked for. */
  private readonly hashing = new Map<string, Promise<unknown>>();

  /** `ended` is called with each account that is no longer signed in, whatever the reason. */
  constructor(state: SavedState, ended: (account: Account) => void, now: () => number) {
    this.state = state;
    this.ended = ended;
    this.now = now;
  }

  async register(username: unknown, password: unknown, address: string): Promise<SignIn> {
    const name = String(username ?? '').trim();
    if (!validUsername(name)) throw new Refusal(400, USERNAME_HELP);
    if (
      typeof password !== 'string' ||
      password.length < PASSWORD_LENGTH.least ||
      password.length > PASSWORD_LENGTH.most
    ) {
      throw new Refusal(400, BAD_PASSWORD);
    }
    // Whoever got no answer registers again: with the right password the account is their own.
    if (this.byName(name)) return this.recognize(name, password, address, false, new Refusal(409, TAKEN));
    const secret = await this.inTurn(address, () => locked(password));
    return () => {
      if (this.byName(name)) throw new Refusal(409, TAKEN);
      const account: Account = { id: randomUUID(), username: name, ...secret, players: [], createdAt: this.now() };
      this.state.accounts[account.id] = account;
      return this.open(account, false);
    };
  }

  async login(username: unknown, password: unknown, address: string, remember: boolean): Promise<SignIn> {
    const wrong = new Refusal(401, WRONG);
    const name = String(username ?? '').trim();
    if (!validUsername(name)) throw wrong;
    return this.recognize(name, String(password ?? ''), address, remember, wrong);
  }

  ban(account: Account, reason: string): void {
    account.ban = { at: this.now(), reason };
    this.close(account, 'banned');
  }

  /** Sets a random password for an account whose owner forgot theirs, and returns it; only its hash is kept. */
  async renewPassword(account: Account): Promise<string> {
    const password = randomBytes(9).toString('base64url');
    assign(account, await locked(password));
    this.close(account, 'reset');
    return password;
  }

  logout(token: string | undefined): void {
    if (token) this.forget(keyOf(token));
  }

  /** Renews a session that is in use; returns how long the browser has to keep the cookie from now on. */
  carryOn(token: string | undefined): number | undefined {
    const session = this.session(token);
    if (!session) return undefined;
    const lasts = lifeOf(session);
    const until = this.now() + lasts;
    if (until - session.expiresAt < lasts / RENEWALS) return undefined;
    session.expiresAt = until;
    return session.remembered ? lasts / 1000 : undefined;
  }

  /** The clock has been set: sessions keep the time that they had left. */
  jump(ms: number): void {
    const now = this.now() - ms;
    for (const session of Object.values(this.state.sessions)) {
      const left = session.expiresAt - now;
      if (left > 0 && left <= lifeOf(session)) session.expiresAt += ms;
    }
  }

  /** Ends the sessions that nobody has used for too long. */
  expire(): void {
    const now = this.now();
    for (const [key, session] of Object.entries(this.state.sessions)) if (session.expiresAt <= now) this.forget(key);
  }

  /** The session behind a token, or none. */
  session(token: string | undefined): Session | undefined {
    const session = token ? this.state.sessions[keyOf(token)] : undefined;
    return session && !session.closed && session.expiresAt > this.now() ? session : undefined;
  }

  demand(token: string | undefined): { session: Session; account: Account } {
    const session = this.session(token);
    const account = session && this.state.accounts[session.accountId];
    if (session && account) return { session, account };
    const ended = token ? this.state.sessions[keyOf(token)] : undefined;
    switch (ended?.closed) {
      case 'replaced':
        throw new Refusal(401, REPLACED, 'SESSION_REPLACED');
      case 'reset':
        throw new Refusal(401, RESET);
      case 'banned':
        throw new Refusal(401, banned(this.state.accounts[ended.accountId]!));
      default:
        throw new Refusal(401, SIGNED_OUT);
    }
  }

  private async recognize(
    name: string,
    password: string,
    address: string,
    remember: boolean,
    wrong: Refusal,
  ): Promise<SignIn> {
    const isRight = this.guesses.begin(name, address);
    const account = this.byName(name);
    // Hashes for unknown names too: a quick answer would tell that the account doesn't exist.
    const salt = account?.salt ?? 'nobody';
    const hash = await this.inTurn(address, () => derive(password.slice(0, PASSWORD_LENGTH.most), salt, 64));
    const matches = (): boolean => !!account && timingSafeEqual(hash, Buffer.from(account.password, 'base64'));
    if (!matches()) throw wrong;
    isRight();
    return () => {
      // An administrator may have set a new password meanwhile.
      if (!account || !matches()) throw wrong;
      if (account.ban) throw new Refusal(403, banned(account));
      return this.open(account, remember);
    };
  }

  /** Hashes one password at a time for each address, as every hash holds up a thread, and files need threads too. */
  private async inTurn<T>(address: string, hash: () => Promise<T>): Promise<T> {
    const turn = (this.hashing.get(address) ?? Promise.resolve()).catch(() => {}).then(hash);
    this.hashing.set(address, turn);
    try {
      return await turn;
    } finally {
      if (this.hashing.get(address) === turn) this.hashing.delete(address);
    }
  }

  /** Opens a session and closes the account's others: it plays in one place at a time. */
  private open(account: Account, remember: boolean): SignedIn {
    this.close(account, 'replaced');
    const token = randomBytes(32).toString('base64url');
    const lasts = remember ? REMEMBERED_MS : SESSION_MS;
    this.state.sessions[keyOf(token)] = {
      accountId: account.id,
      expiresAt: this.now() + lasts,
      remembered: remember || undefined,
    };
    return { token, maxAge: remember ? REMEMBERED_MS / 1000 : undefined };
  }

  /** Keeps the account's newest session, so that its page can be told why it was closed. */
  private close(account: Account, reason: Session['closed']): void {
    const { sessions } = this.state;
    const theirs = Object.keys(sessions).filter((key) => sessions[key]!.accountId === account.id);
    const newest = theirs.pop();
    for (const key of theirs) delete sessions[key];
    if (newest) sessions[newest]!.closed = reason;
    this.ended(account);
  }

  private forget(key: string): void {
    const session = this.state.sessions[key];
    delete this.state.sessions[key];
    const account = session && !session.closed && this.state.accounts[session.accountId];
    if (account) this.ended(account);
  }

  private byName(name: string): Account | undefined {
    const wanted = name.toLowerCase();
    return Object.values(this.state.accounts).find(({ username }) => username.toLowerCase() === wanted);
  }
}

/** A password hashed with a new salt, as the state file keeps it. */
async function locked(password: string): Promise<Pick<Account, 'salt' | 'password'>> {
  const salt = randomBytes(16).toString('base64');
  return { salt, password: (await derive(password, salt, 64)).toString('base64') };
}

const keyOf = (token: string): string => createHash('sha256').update(token).digest('hex');
