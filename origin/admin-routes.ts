/*
 * Builds the table of handlers behind the administrators' workspace, keyed by method and path.
 * Each handler passes its exchange to administrator before it reads fields or changes anything.
 * Changes then go through accounts, city or the game's own functions, and a ban, a new password or
 * a restart also leaves an audit entry. Handlers answer with plain objects and refuse by throwing
 * a Refusal.
 */
import { own } from '../shared/kit/own.ts';
import type { CommandRequest } from '../shared/types/commands.ts';
import type { Account } from './accounts/accounts.ts';
import { audit } from './administration/audit.ts';
import { samplesOf } from './administration/monitor.ts';
import { playTimeReport } from './administration/play-time.ts';
import { cancelRestart, scheduleRestart } from './administration/restart.ts';
import { dashboard } from './commands/admin.ts';
import { administer, carryOut } from './commands/index.ts';
import { type Exchange, readFields } from './http/exchange.ts';
import { Refusal } from './http/refusal.ts';
import type { Route, Services } from './routes.ts';
import type { Player } from './simulation/game.ts';
import { talkOf } from './simulation/social/talk.ts';

const ACCOUNTS_A_PAGE = 10;
const LONGEST_REASON = 300;

const WRONG = 'ข้อมูลไม่ถูกต้อง';
const NO_ACCOUNT = 'ไม่พบบัญชีนี้';

/**
 * Turns a failed result into a 400 refusal with the result's own message. No result at all counts
 * as success and becomes a plain ok.
 */
const demandOk = <T extends { ok: boolean; error?: string }>(result: T | undefined): T | { ok: true } => {
  if (result?.ok === false) throw new Refusal(400, result.error ?? WRONG);
  return result ?? { ok: true };
};

/** The owner's workspace: who plays, who may, and how the server is doing. Only administrators come in. */
export function adminRoutes(
  { store, accounts, city, restarts }: Services,
  administrator: (exchange: Exchange) => Player,
): Readonly<Record<string, Route>> {
  const { game } = city;
  // Takes the account's first character only. An account that has none yet gives undefined, which
  // row turns into empty strings.
  const playerOf = ({ players: [id] }: Account): Player | undefined => own(store.state.players, id);
  const accountOf = (player: Player): Account => store.state.accounts[player.accountId]!;
  // The id comes straight from a request, so it is looked up with own: '__proto__' has to end in a
  // 404 like any other unknown id.
  const demandAccount = (id: unknown): Account => {
    const account = own(store.state.accounts, id);
    if (!account) throw new Refusal(404, NO_ACCOUNT);
    return account;
  };

  // The account list searches through whatever this returns except banned, so a new field here
  // must be a string and becomes searchable.
  const row = (account: Account) => {
    const player = playerOf(account);
    return {
      id: account.id,
      username: account.username,
      playerName: player?.self.name ?? '',
      playerId: player?.id ?? '',
      banned: !!account.ban,
    };
  };

  return {
    'GET /api/admin/dashboard': (exchange) => ({
      ...dashboard(game, administrator(exchange), (player) => accountOf(player).username),
      banPlayers: Object.values(store.state.accounts).map(row),
    }),
    'POST /api/admin/command': async (exchange) => {
      const player = administrator(exchange);
      const fields = await readFields(exchange);
      // The id tells a repeated command from a new one: a gift sent twice under the same id
      // arrives once.
      return demandOk(administer(game, player, { ...fields, id: String(fields.id) } as CommandRequest));
    },

    'GET /api/admin/accounts': (exchange) => {
      administrator(exchange);
      const { searchParams } = exchange.url;
      // Without a q the needle is empty, and every name includes the empty string, so all accounts
      // are listed.
      const needle = fold(searchParams.get('q') ?? '');
      const found = Object.values(store.state.accounts)
        .filter((account) => {
          // banned is a boolean, which fold can't take; the names and ids that remain are all
          // strings.
          const { banned: _, ...names } = row(account);
          return Object.values(names).some((name) => fold(name).includes(needle));
        })
        .sort((a, b) => b.createdAt - a.createdAt);
      const pages = Math.max(1, Math.ceil(found.length / ACCOUNTS_A_PAGE));
      // A page that is missing, zero or no number becomes 1, and one past the end becomes the
      // last. With 23 accounts there are 3 pages, so page 7 becomes 3 and shows accounts 21 to 23.
      const page = Math.min(pages, Math.max(1, Math.trunc(Number(searchParams.get('page')) || 1)));
      const shown = found.slice((page - 1) * ACCOUNTS_A_PAGE, page * ACCOUNTS_A_PAGE).map((account) => ({
        ...row(account),
        online: account.players.some((id) => game.players.has(id)),
        createdAt: account.createdAt,
        banReason: account.ban?.reason ?? '',
      }));
      return { accounts: shown, page, pages, total: found.length };
    },
    'POST /api/admin/ban': async (exchange) => {
      const player = administrator(exchange);
      const { target, action, reason = '' } = await readFields(exchange);
      const account = demandAccount(target);
      if (typeof reason !== 'string' || reason.length > LONGEST_REASON) throw new Refusal(400, WRONG);
      if (account.id === player.accountId) throw new Refusal(400, 'แบนบัญชีของตัวเองไม่ได้');
      return store.keep(() => {
        // A release only removes the ban: sessions that the ban closed stay closed, and the owner
        // has to sign in again.
        if (action === 'ban') accounts.ban(account, reason.trim());
        else if (action === 'release') delete account.ban;
        else throw new Refusal(400, WRONG);
        // Looks at the outcome and not at the action: after a release there is no ban left, and
        // nobody is put out.
        if (account.ban) city.expel(account.players);
        audit(game, player, action, { username: account.username, reason });
        return { ok: true };
      });
    },
    'POST /api/admin/password': async (exchange) => {
      const player = administrator(exchange);
      const account = demandAccount((await readFields(exchange)).target);
      return store.keep(async () => {
        // This answer is the one place where the password can be read, as the account keeps only
        // its hash. The audit entry below must not hold it either, because the dashboard shows the
        // log.
        const password = await accounts.renewPassword(account);
        city.expel(account.players);
        audit(game, player, 'password', { username: account.username });
        return { password };
      });
    },

    'GET /api/admin/restart': (exchange) => {
      administrator(exchange);
      return { restart: game.restart ?? null, enabled: restarts, time: game.clock() };
    },
    'POST /api/admin/restart': async (exchange) => {
      const player = administrator(exchange);
      const { action } = await readFields(exchange);
      if (!restarts || (action !== 'schedule' && action !== 'cancel')) throw new Refusal(400, WRONG);
      // Scheduling while a restart is already pending is refused here, before the audit, so the
      // log holds only orders that took effect.
      demandOk(action === 'schedule' ? scheduleRestart(game) : cancelRestart(game));
      audit(game, player, 'restart', { action });
      return { ok: true };
    },

    'GET /api/admin/statistics': (exchange) => {
      administrator(exchange);
      return { time: game.clock(), samples: samplesOf(game), activity: playTimeReport(game) };
    },
    'GET /api/admin/observe': (exchange) => {
      administrator(exchange);
      return {
        time: game.clock(),
        players: [...game.players.values()].map(({ self: { name, mapId } }) => ({ name, mapId })),
        chat: talkOf(game).server.map(({ at, sender, text }) => ({ at, name: sender.name, text })),
      };
    },
    'POST /api/admin/observe/chat': async (exchange) => {
      const player = administrator(exchange);
      const { id, text } = await readFields(exchange);
      const { mapId, channel } = player.self;
      // Two kinds of channel meet here: channel says that the message goes to the talk of the
      // whole server, outdoorChannel is the one the administrator's character is on.
      const message = { id: String(id), type: 'chat', channel: 'server', text, mapId, outdoorChannel: channel };
      return demandOk(carryOut(game, player, { ...message, returnState: false }));
    },
  };
}

/**
 * NFKC makes full-width and ordinary letters equal, so a search for 'ｍａｌｉ' finds 'mali'. Both the
 * needle and the names must go through this.
 */
const fold = (text: string): string => text.normalize('NFKC').trim().toLowerCase();
