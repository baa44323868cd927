import { panelOf } from '../client/core/panels.ts';
import { drawerPanelSignature } from '../client/core/drawer-refresh.ts';
import { unpackState } from '../client/core/state-stream.ts';
import type { Game } from '../client/core/game.ts';
import { FEATURES } from '../client/features.ts';
import type { WireState } from '../shared/types/packets.ts';
import type { StateSnapshot } from '../shared/types/snapshot.ts';

/**
 * Runs in a page beside the game: draws a panel, records the fields of the state that it reads, and changes them one by
 * one. If the panel would look different but its signature is the same, players would see outdated values.
 */

type Json = Record<string, unknown>;

const DAY = 86_400_000;
/** Of a field in every row of a list, only this many rows are tried. */
const ROWS = 3;

/** Wraps the state so that `tell` gets the path of every value that is read. */
function watched<T extends object>(record: T, tell: (path: string) => void, path = ''): T {
  const parts = new Map<PropertyKey, object>();
  return new Proxy(record, {
    get(target, key, receiver) {
      const value: unknown = Reflect.get(target, key, receiver);
      if (typeof key === 'symbol' || typeof value === 'function') return value;
      const place = path ? `${path}.${key}` : key;
      if (typeof value !== 'object' || value === null) return (tell(place), value);
      if (!parts.has(key)) parts.set(key, watched(value, tell, place));
      return parts.get(key);
    },
  });
}

/** Copies the state with one value changed; records around that value are new objects, as after an update. */
function changed<T>(record: T, [key, ...rest]: string[], value: unknown): T {
  const copy = (Array.isArray(record) ? [...record] : { ...record }) as Json;
  copy[key!] = rest.length ? changed(copy[key!], rest, value) : value;
  return copy as T;
}

const valueAt = (record: unknown, path: string[]): unknown =>
  path.reduce((at, key) => (at as Json | undefined)?.[key], record);

/** The same state a day later. */
const nextDay = (state: StateSnapshot): StateSnapshot => {
  const time = state.time + DAY;
  return { ...state, time, self: { ...state.self, serverTime: time } };
};

/** Variants of the state with another value at one path. */
function variantsOf(state: StateSnapshot, path: string): StateSnapshot[] {
  if (path === 'time' || path === 'self.serverTime') return [nextDay(state)];
  const way = path.split('.');
  const value = valueAt(state, way);
  const others = {
    number: [Number(value) + 1, Number(value) * 3 + 1000],
    boolean: [!value],
    string: [`${String(value)}x`],
  }[typeof value as string] ?? [true, state.time + DAY, 'x', { id: 'x', phase: 'x', revision: 1 }];
  return others.map((other) => changed(state, way, other));
}

const nothing = (): void => {};

function pretendGame(state: StateSnapshot, panel: string): Game {
  return {
    state,
    panel,
    connected: true,
    widgets: {},
    bring: nothing,
    renderer: { sceneReady: true },
    steering: { keys: new Set(), last: '0,0' },
    send: async () => ({ ok: true }),
    sendCommand: async () => ({ ok: true }),
    toast: nothing,
    openPanel: nothing,
    standStill: nothing,
  } as unknown as Game;
}

/** Runs `work` with the page's clock at the time of this state. */
function at<Result>({ time }: StateSnapshot, work: () => Result): Result {
  const { now } = Date;
  Date.now = () => time;
  try {
    return work();
  } finally {
    Date.now = now;
  }
}

const signatureOf = (name: string, state: StateSnapshot): string =>
  at(state, () => FEATURES.panels[name]!.signature?.(state) ?? drawerPanelSignature(name, state));

const held = document.createElement('div');

const tabsIn = (root: HTMLElement): HTMLElement[] => [...root.querySelectorAll<HTMLElement>('.tabs button:enabled')];

/** Text and markup behind one of the panel's tabs, drawn with one state and then updated with another. */
function shown(name: string, tab: number, drawn: StateSnapshot, now = drawn): { text: string; tabs: number } {
  const panel = FEATURES.panels[name]!;
  const root = document.createElement('div');
  held.replaceChildren(root);
  document.body.append(held);
  const game = pretendGame(drawn, name);
  at(drawn, () => panel.render(root, game));
  const tabs = tabsIn(root);
  at(drawn, () => tabs[tab]?.click());
  game.state = now;
  at(now, () => panel.live?.(root, game));
  const text = root.innerHTML;
  panel.leave?.(root);
  return { text, tabs: tabs.length };
}

async function currentState(): Promise<StateSnapshot> {
  const reply = await fetch('/api/state?client=stale-panels');
  return unpackState(((await reply.json()) as { full: WireState }).full);
}

/** Fields that the signature forgets, for the panel of whoever the player talks to, or for the named one. */
export async function staleFields(name?: string): Promise<string[]> {
  const state = await currentState();
  const panel = name ?? panelOf(FEATURES.panels, state.self.interaction!);
  const signature = signatureOf(panel, state);
  const noticed = (next: StateSnapshot): boolean => guess(() => signatureOf(panel, next) !== signature);
  const looksOld = (tab: number, next: StateSnapshot): boolean =>
    guess(() => shown(panel, tab, state, next).text !== shown(panel, tab, next).text);
  const goesStale = (tab: number, path: string): boolean => {
    const variants = variantsOf(state, path);
    // The type of a missing field is unknown, so one guess that changes the drawing is enough.
    if (valueAt(state, path.split('.')) === undefined && variants.some(noticed)) return false;
    return variants.some((next) => !noticed(next) && looksOld(tab, next));
  };

  const stale = new Set<string>();
  const { tabs } = shown(panel, -1, state);
  for (let tab = tabs ? 0 : -1; tab < tabs; tab += 1) {
    // The panel depends on the time only if it asks for it.
    const read = new Map([['time', ['time']]]);
    const note = (path: string): void => {
      const kind = path.replace(/\.\d+(?=\.|$)/g, '.*');
      const known = read.get(kind) ?? [];
      if (!known.includes(path) && known.length < ROWS) read.set(kind, [...known, path]);
    };
    shown(panel, tab, watched(state, note));
    for (const [kind, paths] of read)
      if (!stale.has(kind) && paths.some((path) => goesStale(tab, path))) stale.add(kind);
  }
  return [...stale];
}

/** Some variants are values that no server sends: if a panel can't draw one, that says nothing. */
function guess(question: () => boolean): boolean {
  try {
    return question();
  } catch {
    return false;
  }
}
