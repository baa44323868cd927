import { MAPS, pathfind } from '../../shared/world/world.ts';
import type { Bench } from '../bench.ts';
import { timeOf } from './kit/clock.ts';

const BUDGET_MS = 2;

const [largest] = Object.values(MAPS).sort((a, b) => b.width * b.height - a.width * a.height);
const { id: mapId, width, height } = largest!;

export default {
  what: 'a walking route across the largest map, from corner to corner',
  unit: `× ${BUDGET_MS} ms`,
  budget: 1,
  measure: () =>
    timeOf(() => pathfind({ mapId, x: 1.5, y: 1.5 }, { x: width - 1.5, y: height - 1.5 }, { smooth: true })) /
    BUDGET_MS,
} satisfies Bench;
