import type { ShowpieceCost } from '../../client/renderer/bench/showpieces.ts';
import type { Bench } from '../bench.ts';
import { inPage } from './kit/in-page.ts';

const WHAT = 'the dearest of all auras, glows, titles, skills and boss effects, alone on the canvas';

const row: Bench = {
  what: WHAT,
  unit: 'ms a frame',
  budget: 2,
  async measure() {
    const [dearest] = await inPage<ShowpieceCost[]>('showpieces.ts', 'measureShowpieces');
    row.what = `${WHAT} (${dearest!.name})`;
    return dearest!.ms;
  },
};

export default row;
