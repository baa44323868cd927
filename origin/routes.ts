/*
 * Builds the table that maps a method and path to the function answering it. A handler usually
 * turns the session cookie into an account or a player through one of the nested guards, checks
 * its fields, then changes the shared state or hands over to the city. The guards build on one
 * another: token, account, then the character chosen for the session. A thrown Refusal becomes a
 * JSON error in the server. Sign-ins, new characters and changed entries go through store.keep and
 * are answered only once it has succeeded.
 */
import { normalizeLook, validLook, type Look } from '../shared/items/customization.ts';
import { own } from '../shared/kit/own.ts';
import { clientPlatformFromUserAgent } from '../shared/people/client-platform.ts';
import { normalizedPlayerName, playerNameHelp } from '../shared/people/name-change.ts';
import type { CommandRequest } from '../shared/types/commands.ts';
import { CHANNEL_COOLDOWN_MS, hasOutdoorChannels, validChannel } from '../shared/world/channels.ts';
import { type Entrance, isListed, isOpenTo } from './access.ts';
import type { Account, Accounts, Session, SignIn } from './accounts/accounts.ts';
import { adminRoutes } from './admin-routes.ts';
import type { City } from './city.ts';
import { editorRoutes } from './editor-routes.ts';
import { addressOf, readCookie, readFields, type Exchange } from './http/exchange.ts';
import { Refusal } from './http/refusal.ts';
import type { PaymentMethod } from './payments/orders.ts';
import { paymentRoutes } from './payments/routes.ts';
import type { Player } from './simulation/game.ts';
import { isNameTaken } from './simulation/social/people.ts';
import { newcomer } from './simulation/town/newcomer.ts';
import { societyRoutes } from './society-routes.ts';
import type { Store } from './store.ts';

/** Answers one request: the returned value is sent as JSON, and undefined means that the route has replied itself. */
export type Route = (exchange: Exchange) => unknown;

/**
 * Accounts and city must be built on this store's state, as the routes look up accounts and
 * players there themselves.
 */
export interface Services {
  store: Store;
  accounts: Accounts;
  city: City;
  admins: readonly string[];
  entrance: Entrance;
  payments: PaymentMethod;
  /** Whether the server is opened again after it closes, which a scheduled restart needs. */
  restarts: boolean;
}

/**
 * Renaming it signs everybody out, as browsers go on sending the old name.
 */
const COOKIE = 'vesperun_session';
/** A command may name all that a storage holds. */
const COMMAND_BODY = 512 * 1024;
const QUALITIES = ['low', 'medium', 'high', 'fullhd', 'ultra'];

/**
 * Players may see these texts as they are: a Refusal's message becomes the error field of the
 * answer.
 */
const NOT_PLAYING = 'กรุณาเลือกตัวละครก่อน';
const NOT_YOURS = 'ตัวละครนี้ไม่ใช่ของบัญชีนี้';
const OTHER_ACCOUNT = 'เบราว์เซอร์นี้เข้าสู่ระบบด้วยบัญชีอื่นแล้ว';
const ONE_CHARACTER = 'บัญชีนี้มีตัวละครแล้ว';
const NAME_TAKEN = 'ชื่อนี้มีผู้ใช้แล้ว';
const BAD_LOOK = 'รูปลักษณ์ไม่ถูกต้อง';
const NO_CHANNEL = 'ไม่มีแชแนลนี้';
const BAD_SETTINGS = 'การตั้งค่าไม่ถูกต้อง';
const BAD_COMMAND = 'คำสั่งไม่ถูกต้อง';
const CLOSED = 'เมืองยังไม่เปิดให้บัญชีนี้';
const NO_ADMIN = 'บัญชีนี้ไม่ใช่ผู้ดูแล';
const NO_PAGE = 'ไม่รู้จักหน้าเกมนี้';

/** The game's interface, by method and address. */
export function routes(services: Services): Readonly<Record<string, Route>> {
  const { store, accounts, city, admins, entrance } = services;
  // Taken once for all routes, so the object has to be changed in place; a replaced
  // store.state.players would go unnoticed here.
  const { players } = store.state;

  /** The session's token. Every request renews the session and its cookie. */
  const tokenOf = ({ request, reply }: Exchange): string | undefined => {
    const token = readCookie(request, COOKIE);
    const maxAge = accounts.carryOn(token);
    // Without a lifetime from carryOn no header is sent, and the browser keeps what it has. The
    // token is returned either way, and the caller finds out whether a session belongs to it.
    if (token && maxAge) reply.setHeader('Set-Cookie', cookie(token, maxAge));
    return token;
  };
  const signedIn = (exchange: Exchange): { session: Session; account: Account } => accounts.demand(tokenOf(exchange));

  // The character chosen for the session. POST /api/entry sets it; a session without one gets a
  // 401.
  const playing = (exchange: Exchange): Player => {
    const { session, account } = signedIn(exchange);
    // All tabs share one sign-in. A page names its player, so that it never acts for somebody who signed in in another
    // tab.
    const meant = exchange.request.headers['x-player'];
    // A request without the header passes. The name is compared with the account's characters, not
    // with the session's current one.
    if (meant !== undefined && !account.players.includes(String(meant))) throw new Refusal(401, OTHER_ACCOUNT);
    const player = own(players, session.playerId);
    if (!player) throw new Refusal(401, NOT_PLAYING);
    return player;
  };

  const isAdmin = (username?: string): boolean => isListed(admins, username);
  // Administrators get in whatever the entrance says.
  const mayPlay = (username?: string): boolean => isOpenTo(entrance, username) || isAdmin(username);

  /** The player who follows the city, with the device they use and whether they are an administrator. */
  const visiting = (exchange: Exchange): Player => {
    const player = playing(exchange);
    const { username } = signedIn(exchange).account;
    // The username decides, not the character: an account that may not play can still sign in, and
    // is told so when it asks for the city.
    if (!mayPlay(username)) throw new Refusal(403, CLOSED);
    player.self.clientPlatform = clientPlatformFromUserAgent(exchange.request.headers['user-agent']);
    // Undefined instead of false, so that JSON leaves the field out for ordinary players.
    player.self.developer = isAdmin(username) || undefined;
    return player;
  };

  /** The administrator who asks; they need not have entered the city. */
  const administrator = (exchange: Exchange): Player => {
    const { account, session } = signedIn(exchange);
    if (!isAdmin(account.username)) throw new Refusal(403, NO_ADMIN);
    // Before an entry the account's first character stands in. An administrator without a
    // character gets a 401.
    const player = own(players, session.playerId ?? account.players[0]);
    if (!player) throw new Refusal(401, NOT_PLAYING);
    return player;
  };

  /** Sets the new session's cookie and signs out whoever was signed in there before. */
  const welcome = async ({ request, reply }: Exchange, signIn: SignIn): Promise<unknown> => {
    // The sign-in takes effect inside keep. If that fails, the lines below don't run, and the
    // browser stays with its old cookie and session.
    const { token, maxAge } = await store.keep(signIn);
    // Only once the browser has the new cookie: the pages of the old session ask at once, and learn who plays there now.
    reply.once('close', () => accounts.logout(readCookie(request, COOKIE)));
    reply.setHeader('Set-Cookie', cookie(token, maxAge));
    // Read back from the account, not from the input: whoever signs in as "Moving" is told the
    // stored "moving".
    return { account: { username: accounts.demand(token).account.username } };
  };

  return {
    'GET /api/ping': () => ({ ok: true }),

    'GET /api/auth/me': (exchange) => {
      // Having no session is a normal answer here, so this looks it up without demanding it and
      // ends with an empty object instead of a 401.
      const session = accounts.session(tokenOf(exchange));
      const account = session && own(store.state.accounts, session.accountId);
      const player = own(players, session?.playerId);
      if (player) player.expectedAt = city.game.clock();
      return account ? { account: { username: account.username } } : {};
    },
    'POST /api/auth/register': async (exchange) => {
      const { username, password } = await readFields(exchange);
      return welcome(exchange, await accounts.register(username, password, addressOf(exchange)));
    },
    'POST /api/auth/login': async (exchange) => {
      const { username, password, remember } = await readFields(exchange);
      // Only a literal true counts; the string "true" doesn't.
      return welcome(exchange, await accounts.login(username, password, addressOf(exchange), remember === true));
    },
    'POST /api/auth/logout': (exchange) => {
      // This also works where nothing can be saved, as the browser forgets the session itself.
      accounts.logout(tokenOf(exchange));
      // Must come after tokenOf, which may have set a renewed cookie: this replaces that header,
      // and a lifetime of 0 makes the browser drop the cookie.
      exchange.reply.setHeader('Set-Cookie', cookie('', 0));
      return { ok: true };
    },

    'GET /api/me': (exchange) => ({ self: { id: playing(exchange).id } }),
    'GET /api/entry': (exchange) => {
      const { account } = signedIn(exchange);
      // Relies on a record behind each id in the account, which is why POST /api/character adds
      // both in one step.
      const characters = account.players.map((id) => players[id]!);
      const [latest] = characters;
      // Somebody on a map without channels counts for neither of the two.
      const outdoors = [...city.game.players.values()].filter(({ self }) => hasOutdoorChannels(self.mapId));
      return {
        username: account.username,
        characters: characters.map(({ self }) => {
          // Fields are picked by name, so that the rest of self stays out of the answer.
          const { id, name, level, appearance, look, equipmentVisuals, avatar } = self;
          return { id, name, level, appearance, look, equipmentVisuals, avatar };
        }),
        channel: {
          selected: latest?.self.channel ?? 1,
          channels: [1, 2].map((id) => ({ id, count: outdoors.filter(({ self }) => self.channel === id).length })),
          cooldownUntil: latest ? latest.channelChangedAt + CHANNEL_COOLDOWN_MS : undefined,
        },
        time: city.game.clock(),
      };
    },
    'POST /api/entry': async (exchange) => {
      const { session, account } = signedIn(exchange);
      const { playerId, channel } = await readFields(exchange);
      const player = own(players, playerId);
      // An unknown id finds no player and ends in the same 403 as somebody else's character.
      if (player?.accountId !== account.id) throw new Refusal(403, NOT_YOURS);
      if (!validChannel(channel)) throw new Refusal(400, NO_CHANNEL);
      // Repeating an entry that already holds needs no save and meets no cooldown.
      if (channel === player.self.channel && session.playerId === player.id) return { ok: true };
      return store.keep(() => {
        if (channel !== player.self.channel) {
          // Only a change of channel has to wait. The rest is rounded up: with 1200 ms left the
          // message says 2 seconds, and it can't say 0.
          const wait = player.channelChangedAt + CHANNEL_COOLDOWN_MS - city.game.clock();
          if (wait > 0) {
            throw new Refusal(429, `เปลี่ยนจากแชแนลเดิมได้ใน ${Math.ceil(wait / 1000)} วินาที · เข้าแชแนลเดิมได้เลย`);
          }
          player.self.channel = channel;
          player.channelChangedAt = city.game.clock();
        }
        // Comes after the cooldown check, so a refused change of channel leaves the session with
        // its former character.
        session.playerId = player.id;
        return { ok: true };
      });
    },
    'POST /api/character': async (exchange) => {
      const { account } = signedIn(exchange);
      const { name: wanted, appearance } = await readFields(exchange);
      // All checks run in the same uninterrupted step that adds the character, so two requests at
      // once can't both take a name or both pass the limit of one.
      return store.keep(() => {
        const name = normalizedPlayerName(wanted);
        // Whoever got no answer asks again for the character that they have by now.
        const made = name && account.players.find((id) => players[id]!.self.name === name);
        if (made) return { ok: true, id: made };
        // Has to follow the search for a repeated request, which would otherwise end here with a
        // 409.
        if (account.players.length) throw new Refusal(409, ONE_CHARACTER);
        if (!name) throw new Refusal(400, playerNameHelp(wanted));
        if (isNameTaken(players, name)) throw new Refusal(409, NAME_TAKEN);
        if (!validLook(appearance)) throw new Refusal(400, BAD_LOOK);
        const player = newcomer(account.id, name, normalizeLook(appearance as Look), city.game.clock());
        players[player.id] = player;
        account.players.push(player.id);
        return { ok: true, id: player.id };
      });
    },

    'GET /api/events': (exchange) => {
      const player = visiting(exchange);
      // Nothing is returned, as the city keeps the reply and writes the stream to it.
      city.listen(pageOf(exchange, player), player, exchange.reply);
    },
    'GET /api/state': (exchange) => {
      const player = visiting(exchange);
      // With a cursor that the city knows, the answer can be a delta; a made-up one gets the full
      // state.
      return city.poll(pageOf(exchange, player), player, exchange.request.headers['x-state-cursor']?.toString());
    },
    'POST /api/presence': (exchange) => {
      const player = playing(exchange);
      const every = Number(exchange.url.searchParams.get('every'));
      // A missing value becomes 0, text becomes NaN, and neither is above 0: like negative numbers
      // they count as not given.
      return city.renew(pageOf(exchange, player), player, every > 0 ? every : undefined);
    },
    'POST /api/presence/leave': (exchange) => {
      city.leave(pageOf(exchange, playing(exchange)));
      return { ok: true };
    },
    'POST /api/command': async (exchange) => {
      const player = playing(exchange);
      return city.command(player, readCommand(await readFields(exchange, COMMAND_BODY)));
    },
    'POST /api/group-image': async (exchange) => {
      const player = playing(exchange);
      return city.command(player, readCommand(await readFields(exchange, COMMAND_BODY)));
    },

    'GET /api/render-settings': (exchange) => signedIn(exchange).account.renderSettings ?? { default: true },
    'POST /api/render-settings': async (exchange) => {
      const { account } = signedIn(exchange);
      const { fps, quality } = await readFields(exchange);
      if ((fps !== 30 && fps !== 60) || !QUALITIES.includes(quality as string)) throw new Refusal(400, BAD_SETTINGS);
      // Doesn't wait for the file; the server's regular save writes it.
      account.renderSettings = { fps, quality: quality as string };
      return account.renderSettings;
    },
    'GET /api/admin/profile': (exchange) => {
      // Answers without a session too: the flags then tell what holds for a stranger, where a
      // guard would throw.
      const session = accounts.session(tokenOf(exchange));
      const username = session && own(store.state.accounts, session.accountId)?.username;
      return {
        admin: isAdmin(username),
        allowed: mayPlay(username),
        authenticated: Boolean(session),
        mode: entrance.access,
      };
    },
    ...societyRoutes(city, playing),
    ...adminRoutes(services, administrator),
    ...editorRoutes(city, administrator),
    ...paymentRoutes(services, tokenOf),
  };
}

/** Key of the asking page. It contains the player, so that nobody can name another player's page. */
function pageOf({ url }: Exchange, player: Player): string {
  const client = url.searchParams.get('client') ?? '';
  // One to 64 letters, digits, underscores or hyphens. A slash can't occur, so the client's part
  // can't imitate the separator in the key.
  if (!/^[\w-]{1,64}$/.test(client)) throw new Refusal(400, NO_PAGE);
  return `${player.id}/${client}`;
}

/**
 * Checks only what commands have in common. Fields such as x or mapId pass unchecked, and an
 * unknown type is left for the city to turn down.
 */
function readCommand(fields: Record<string, unknown>): CommandRequest {
  const { id, type, inputSession, inputSeq } = fields;
  const sound =
    typeof type === 'string' &&
    typeof id === 'string' &&
    id.length <= 64 &&
    (inputSession === undefined || (typeof inputSession === 'string' && inputSession.length <= 64)) &&
    (inputSeq === undefined || Number.isSafeInteger(inputSeq));
  if (!sound) throw new Refusal(400, BAD_COMMAND);
  return fields as CommandRequest;
}

/**
 * Without a lifetime the cookie lasts until the browser closes. The test is for undefined, as 0
 * has to be written out to delete the cookie.
 */
const cookie = (token: string, maxAge: number | undefined): string =>
  `${COOKIE}=${token}; Path=/; HttpOnly; SameSite=Lax${maxAge === undefined ? '' : `; Max-Age=${maxAge}`}`;
