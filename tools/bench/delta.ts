import { applyStateDelta, unpackState } from '../../client/core/state-delta.ts';
import { deltaOf } from '../../origin/stream/delta.ts';
import type { WireState } from '../../shared/types/packets.ts';
import type { Bench } from '../bench.ts';
import { timeOf } from './kit/clock.ts';

/** A hundred actors, each of them one step further than at the time before. */
function crowd(time: number): WireState {
  const ids = Array.from({ length: 100 }, (_, i) => `z${i}`);
  const look = { gender: 'male', hair: 'short', hairColor: '#414853', skin: '#c78c62', shirt: '#e3d8ba' };
  const rows = ids.map((id, i) => [
    id,
    { id, kind: 'walker', level: 3, hp: 40, maxHp: 40, x: i + time / 1000, y: i, facing: i / 7, walking: true, look },
  ]);
  const inventory = ids.map((id) => ({ id, type: 'bandage', materialSaleVersion: 2 }));
  const enemies = { rows: Object.fromEntries(rows), order: ids };
  return { time, self: { id: 'me', x: 1, y: 2, inventory }, enemies } as unknown as WireState;
}

export default {
  what: 'one delta with 100 moving actors, decoded and applied',
  unit: '× reading the same state whole',
  budget: 1,
  measure() {
    const [before, after] = [crowd(0), crowd(100)];
    const full = JSON.stringify(after);
    const delta = JSON.stringify(deltaOf(before as never, after as never));
    const applied = timeOf(() => unpackState(applyStateDelta(before, JSON.parse(delta))));
    return applied / timeOf(() => JSON.parse(full));
  },
} satisfies Bench;
