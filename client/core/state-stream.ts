import type { Cursor, StatePacket, WireState } from '../../shared/types/packets.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { isSafePosition } from '../../shared/world/world.ts';
import { isOlder } from '../kit/older.ts';
import { browserPresence, type PresenceEvents, type PresenceLease } from '../start/presence.ts';
import { type EarlyStates, streamAddress, takeEarlyStates } from '../start/early-states.ts';
import { applyStateDelta, keepUnchanged, unpackState } from './state-delta.ts';

export { applyStateDelta, unpackState };

/** The part of `EventSource` that is used here. */
export interface StreamClient {
  onmessage: ((event: { data: string }) => void) | null;
  onerror: ((event: unknown) => void) | null;
  close(): void;
}

export interface FeedOptions {
  onState(state: StateSnapshot): void;
  onConnection(connected: boolean): void;
  /** The session has ended and can't be resumed. */
  onUnauthorized(body: unknown): void;
  onForbidden?(error: string, code?: string): void;
  fetchState?: typeof fetch;
  /** After a refusal: whether the session is still the player's own, so that retrying makes sense. */
  recoverUnauthorized?(body: unknown): Promise<boolean>;
  /** A stream that is open already, under the feed's `clientId`. */
  early?: Pick<EarlyStates, 'clientId' | 'heard'> & { stream: StreamClient };
  clientId?: string;
  createPresence?(clientId: string, events: PresenceEvents): PresenceLease;
  streamClient?: (new (url: string) => StreamClient) | null;
  clock?(): number;
  schedule?(work: () => void, delay: number): unknown;
  cancel?(timer: any): void;
  hidden?(): boolean;
  /** Whether the player holds the device in their hand, and so puts it away when somebody calls. */
  handheld?(): boolean;
  /** Whether the player has just asked for Auto, of which no state knows yet. */
  autoAsked?(): boolean;
  keepBackground?: boolean;
  subscribeVisibility?(handler: () => void): () => void;
}

/** Stops the feed; `leave` also tells the server that this page is gone. */
export type StopFeed = (() => void) & {
  leave(): Promise<void>;
  /** Checks whether the player is still signed in, which the stream doesn't tell. */
  checkSession(): void;
};

const POLL_EVERY = 400;
const POLL_GAP = 100;
const POLL_GAP_HIDDEN = 1_000;
const POLL_TIMEOUT = 4_000;
const LOST_AFTER = 4_000;
const FIRST_RETRY = 10_000;
const LAST_RETRY = 60_000;

const onPage = typeof document !== 'undefined';

function watchVisibility(handler: () => void): () => void {
  if (!onPage) return () => {};
  document.addEventListener('visibilitychange', handler);
  return () => document.removeEventListener('visibilitychange', handler);
}

const readJson = (reply: Response): Promise<any> => reply.json();

/**
 * Delivers game states from a stream, or by polling while the stream doesn't work, always in the order of server time.
 */
export function connectState({
  onState,
  onConnection,
  onUnauthorized,
  onForbidden = () => {},
  fetchState = (...request) => fetch(...request),
  recoverUnauthorized = async () => false,
  early = takeEarlyStates() as FeedOptions['early'],
  clientId = early?.clientId ?? (onPage ? crypto.randomUUID() : ''),
  createPresence = browserPresence,
  // The browser's EventSource has wider handler types than `StreamClient`, which is harmless here.
  streamClient = (globalThis.EventSource as FeedOptions['streamClient']) ?? null,
  clock = () => performance.now(),
  schedule = (work, delay) => setTimeout(work, delay),
  cancel = (timer) => clearTimeout(timer),
  hidden = () => onPage && document.hidden,
  handheld = () => onPage && matchMedia('(pointer: coarse)').matches,
  autoAsked = () => false,
  keepBackground = true,
  subscribeVisibility = watchVisibility,
}: FeedOptions): StopFeed {
  let stopped = false;
  let suspended = false;
  /** Increased with every new connection; events of older ones are ignored. */
  let generation = 0;
  let wire: WireState | undefined;
  /** The last state received over any connection; deltas are applied to it. */
  let known: WireState | undefined;
  let cursor: Cursor | undefined;
  let stream: StreamClient | undefined;
  let pollTimer: unknown;
  let watchTimer: unknown;
  let showTimer: unknown;
  let request: AbortController | undefined;
  let polling: number | undefined;
  let failures = 0;
  let lastMessage = clock();
  let last: StateSnapshot | undefined;
  let lastDelivery = -Infinity;
  /** The character of this feed. */
  let playerId: string | undefined;
  let connected: boolean | undefined;
  let retryAt = Infinity;
  let retryDelay = FIRST_RETRY;

  const client = clientId && `client=${encodeURIComponent(clientId)}`;
  /** Whether the device was put away where the player can be hurt, and Auto doesn't fight for them. */
  const putAway = (): boolean =>
    hidden() && handheld() && !!last && !isSafePosition(last.self) && !last.autoAttack?.enabled && !autoAsked();
  const awake = (): boolean => !hidden() || (keepBackground && !putAway());

  const presence = createPresence(clientId, {
    onLeave() {
      suspended = true;
      resetTransport();
      report(false);
    },
    onResume() {
      if (stopped) return;
      suspended = false;
      begin();
    },
    onExpired: checkSession,
    onBack: goOn,
  });

  function checkSession(): void {
    if (stopped || suspended) return;
    checkConnection();
    if (stream) fallback();
  }

  /** Polls at once when the server answers again, whenever the next attempt is due. */
  function goOn(): void {
    if (stopped || suspended || stream || !failures || !awake()) return;
    resetTransport();
    void poll();
  }

  function report(ok: boolean): void {
    if (connected === ok) return;
    connected = ok;
    onConnection(ok);
  }

  function checkConnection(): void {
    if (clock() - lastDelivery > LOST_AFTER) report(false);
  }

  function resetTransport(): void {
    generation++;
    stream?.close();
    stream = undefined;
    cancel(pollTimer);
    cancel(watchTimer);
    cancel(showTimer);
    request?.abort();
    request = undefined;
    polling = undefined;
    wire = cursor = undefined;
  }

  function decode(packet: StatePacket | StateSnapshot): StateSnapshot {
    const state =
      'protocol' in packet && packet.protocol === 1 ? decodeWire(packet as StatePacket) : (packet as StateSnapshot);
    if (!state?.self || !Number.isFinite(state.time)) throw new Error('Invalid state');
    return state;
  }

  function decodeWire(packet: StatePacket): StateSnapshot {
    let next = packet.full && keepUnchanged(known, packet.full);
    if (!next) {
      if (!wire || packet.base !== cursor || !packet.delta) throw new Error('State baseline mismatch');
      next = applyStateDelta(wire, packet.delta);
    }
    const state = unpackState(next);
    if (!state.self || !Number.isFinite(state.time)) throw new Error('Invalid state');
    wire = known = next;
    cursor = packet.cursor;
    return state;
  }

  function deliver(state: StateSnapshot): void {
    if (stopped || isOlder(state, last)) return;
    playerId ??= state.self.id;
    // Somebody else has signed in meanwhile; the next poll will report that.
    if (state.self.id !== playerId) throw new Error('State of another player');
    last = state;
    lastDelivery = clock();
    presence.start();
    report(true);
    onState(state);
    if (putAway()) stepOut();
  }

  function rest(): void {
    resetTransport();
    presence.pause();
  }

  /**
   * Nothing may hurt a player who has put the game away, so this page counts as closed until it is seen again. It says
   * so at once, as it may be frozen at any moment.
   */
  function stepOut(): void {
    rest();
    if (client) void sayGoodbye().catch(() => {});
  }

  const sayGoodbye = (signal?: AbortSignal): Promise<Response> =>
    fetchState(`/api/presence/leave?${client}`, { method: 'POST', keepalive: true, signal });

  function begin(): void {
    if (streamClient) startStream();
    else {
      resetTransport();
      void poll();
    }
  }

  function startStream(): void {
    resetTransport();
    lastMessage = clock();
    const mine = generation;
    const current = (): boolean => !stopped && !!stream && mine === generation;
    const broken = (): void => {
      if (!current()) return;
      checkConnection();
      fallback();
    };
    try {
      stream = early?.stream ?? new streamClient!(streamAddress(clientId));
    } catch {
      fallback();
      return;
    }
    const orBreak = (work: () => void): void => {
      if (!current()) return;
      try {
        work();
      } catch (error) {
        console.error(error);
        broken();
      }
    };
    let newest: StateSnapshot | undefined;
    let restsUntil = -Infinity;
    /**
     * Shows the newest state. As long as that took, the next one waits: on a slow device states would otherwise come
     * faster than they are shown, and presses and answers would never get their turn.
     */
    const show = (): void => {
      const state = newest;
      if (!state) return;
      const began = clock();
      if (began < restsUntil) {
        cancel(showTimer);
        showTimer = schedule(() => orBreak(show), restsUntil - began);
        return;
      }
      newest = undefined;
      deliver(state);
      restsUntil = 2 * clock() - began;
    };
    /** Applies what the stream has told, and shows the last of it. */
    const hear = (...told: string[]): void =>
      orBreak(() => {
        newest = told.map((data) => decode(JSON.parse(data))).at(-1)!;
        newest.networkTransport = 'stream';
        lastMessage = clock();
        retryDelay = FIRST_RETRY;
        retryAt = Infinity;
        show();
      });
    stream.onmessage = ({ data }) => hear(data);
    stream.onerror = broken;
    const heard = early?.heard;
    early = undefined;
    // Not at once: whoever opens the feed has yet to take it.
    if (heard?.length) queueMicrotask(() => hear(...heard));
    watch(mine);
  }

  /** Replaces a stream that is open but silent or always late. */
  function watch(mine: number, wasSilent = false): void {
    const pause = hidden() ? 600 : 250;
    const due = clock() + pause;
    watchTimer = schedule(() => {
      if (stopped || !stream || mine !== generation) return;
      const silent = clock() - lastMessage > (hidden() ? 4_000 : 750);
      // After a long task of the page, what the stream has brought meanwhile waits behind this timer.
      const unheard = !wasSilent && clock() - due > pause;
      if (!silent || unheard) return watch(mine, silent);
      checkConnection();
      fallback();
    }, pause);
  }

  function fallback(): void {
    retryAt = clock() + retryDelay;
    retryDelay = Math.min(LAST_RETRY, 2 * retryDelay);
    resetTransport();
    if (awake()) void poll();
  }

  async function poll(): Promise<void> {
    if (stopped || suspended || polling === generation) return;
    const mine = generation;
    polling = mine;
    const asked = new AbortController();
    request = asked;
    const timeout = schedule(() => asked.abort(), POLL_TIMEOUT);
    const start = clock();
    const current = (): boolean => !stopped && mine === generation;
    let delay = POLL_EVERY;
    let received = false;
    try {
      received = await ask(asked.signal, start, current);
    } catch {
      if (current()) {
        wire = cursor = undefined;
        checkConnection();
        delay = Math.min(10_000, 1_000 * 2 ** Math.min(failures, 4));
        failures++;
      }
    } finally {
      cancel(timeout);
      if (polling === mine) polling = undefined;
      if (request === asked) request = undefined;
    }
    if (!current() || suspended || !awake()) return;
    if (received && streamClient && clock() >= retryAt) startStream();
    else
      pollTimer = schedule(
        () => void poll(),
        Math.max(hidden() ? POLL_GAP_HIDDEN : POLL_GAP, delay - (clock() - start)),
      );
  }

  /** Polls once. Returns whether a state came, and throws on failure. */
  async function ask(signal: AbortSignal, start: number, current: () => boolean): Promise<boolean> {
    const headers: Record<string, string> = { 'X-State-Delta': '1' };
    if (cursor !== undefined) headers['X-State-Cursor'] = String(cursor);
    if (playerId !== undefined) headers['X-Player'] = playerId;
    const reply = await fetchState(`/api/state${client && `?${client}`}`, { cache: 'no-store', headers, signal });
    if (!current()) return false;
    if (reply.status === 401) {
      const body = await readJson(reply).catch(() => undefined);
      if (!current()) return false;
      const recovered = body?.code !== 'SESSION_REPLACED' && (await recoverUnauthorized(body));
      if (!current()) return false;
      if (recovered) {
        report(false);
        throw new Error('State unavailable');
      }
      end();
      onUnauthorized(body);
      return false;
    }
    if (reply.status === 403) {
      const body = await readJson(reply);
      if (!current()) return false;
      end();
      onForbidden(body?.error, body?.code);
      return false;
    }
    if (!reply.ok) throw new Error('State unavailable');
    const packet = await readJson(reply);
    if (!current()) return false;
    const state = decode(packet);
    failures = 0;
    state.networkRtt = Math.max(0, clock() - start);
    state.networkTransport = 'poll';
    deliver(state);
    return true;
  }

  function end(): void {
    stop();
    report(false);
  }

  const unsubscribe = subscribeVisibility(() => {
    if (stopped || suspended) return;
    if (hidden()) {
      if (!keepBackground) rest();
      else if (putAway()) stepOut();
      return;
    }
    if (streamClient) checkConnection();
    begin();
  });

  function stop(): void {
    stopped = true;
    resetTransport();
    presence.dispose();
    unsubscribe();
  }

  async function leave(): Promise<void> {
    stop();
    if (!client) return;
    const signal = AbortSignal.timeout(POLL_TIMEOUT);
    const reply = await sayGoodbye(signal).catch(() => undefined);
    if (reply?.ok) return;
    const body = await reply?.json().catch(() => undefined);
    throw new Error(body?.error || 'ออกจากเกมไม่สำเร็จ กรุณาลองใหม่');
  }

  if (awake()) begin();
  return Object.assign(stop, { leave, checkSession });
}
