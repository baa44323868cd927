import type { FrameCost } from '../../client/renderer/bench/busy-square.ts';
import type { Bench } from '../bench.ts';
import { inPage } from './kit/in-page.ts';

let cost: Promise<FrameCost> | undefined;

/** Several rows use the result of one run. */
export const frameCost = (): Promise<FrameCost> => (cost ??= inPage('busy-square.ts', 'measureBusySquare'));

export default {
  what: 'a frame of a busy square at 1920 × 1080: 40 players in gear, 40 zombies, 12 townspeople, a third of them fighting',
  unit: '× its pictures drawn bare',
  budget: 4,
  measure: async () => (await frameCost()).frame,
} satisfies Bench;
