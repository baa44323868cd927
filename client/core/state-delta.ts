import { unpackList, withLists } from '../../shared/kit/packed-lists.ts';
import type { Packable, StateDelta, WireState } from '../../shared/types/packets.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';

type Fields = Record<string, unknown>;

/** Sets an own property even if the key is `__proto__`. */
function write(target: Fields, key: string, value: unknown): void {
  if (key === '__proto__')
    Object.defineProperty(target, key, { value, writable: true, enumerable: true, configurable: true });
  else target[key] = value;
}

/** Returns the value with the change applied. Unchanged parts are shared with the previous value, not copied. */
export function applyStateDelta<State>(previous: State, delta: StateDelta): State {
  const before = (previous ?? {}) as Fields;
  const next: Fields = { ...before };
  if (delta.set) for (const key of Object.keys(delta.set)) write(next, key, delta.set[key]);
  if (delta.drop) for (const key of delta.drop) delete next[key];
  if (delta.edit)
    for (const key of Object.keys(delta.edit)) {
      const value = Object.hasOwn(before, key) ? before[key] : undefined;
      write(next, key, applyStateDelta(value, delta.edit[key]!));
    }
  return next as State;
}

const unpacked = new WeakMap<object, unknown[]>();

function unpackOnce<T>(list: Packable<T>): T[] {
  let rows = unpacked.get(list) as T[] | undefined;
  if (!rows) unpacked.set(list, (rows = unpackList(list)));
  return rows;
}

/** Turns lists that are sent packed by id back into lists. An unchanged list keeps its identity. */
export const unpackState = (wire: WireState): StateSnapshot => withLists(wire, unpackOnce);

/**
 * Replaces every part of a complete state that equals the previous one by the previous record, so that comparing by
 * identity finds only real changes. Modifies `after`.
 */
export function keepUnchanged<T>(before: unknown, after: T): T {
  if (before === after || typeof before !== 'object' || typeof after !== 'object' || !before || !after) return after;
  if (Array.isArray(before) !== Array.isArray(after)) return after;
  const [old, fresh] = [before as Fields, after as Fields];
  const names = Object.keys(fresh);
  let same = names.length === Object.keys(old).length;
  for (const name of names) {
    if (!Object.hasOwn(old, name)) {
      same = false;
      continue;
    }
    const value = keepUnchanged(old[name], fresh[name]);
    if (value !== fresh[name]) write(fresh, name, value);
    same &&= value === old[name];
  }
  return same ? (before as T) : after;
}
