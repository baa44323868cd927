import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { DIRECTIONS } from '../directions.ts';
import { Renderer } from '../renderer.ts';
import { Crowd } from './crowd.ts';

/** All values relative to opening the map with few people. */
export interface OpeningCost {
  open: number;
  /** Time until all visible players are dressed. */
  dressed: number;
  /** Number of tasks over 50 ms until shortly after all players are dressed. */
  heldUp: number;
}

const ROUNDS = 3;
const SNAPSHOT_MS = 100;
const PATIENCE_MS = 60_000;
const AFTERWARDS_MS = 10_000;

/** Leaves the town and returns, first to a few people and then to a crowd of unknown players. */
export async function measureOpening(): Promise<OpeningCost> {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'display:block;width:100vw;height:100vh';
  document.body.append(canvas);
  const renderer = new Renderer(canvas, document.createElement('canvas'));
  await renderer.load();
  const crowd = new Crowd();
  let now = 0;
  const town = (full: boolean) => (): StateSnapshot => crowd.at((now += SNAPSHOT_MS), full);
  const street = (): StateSnapshot => {
    const state = town(false)();
    return { ...state, self: { ...state.self, mapId: 'street' }, players: [], enemies: [], citizens: [] };
  };
  const isOpen = (mapId: string) => (): boolean => renderer.sceneReady && renderer.world.id === mapId;
  const isDressed = (): boolean =>
    renderer.everybody.every((person) =>
      DIRECTIONS.some((side) => {
        const key = renderer.avatar?.key?.(person, side)?.key;
        return !key || renderer.avatar!.kits?.has(key);
      }),
    );
  const enter = async (full: boolean): Promise<number> => {
    await waitFor(isOpen('street'), renderer, street);
    return waitFor(isOpen('shelter'), renderer, town(full));
  };

  const usual: number[] = [];
  for (let i = 0; i < ROUNDS; i++) usual.push(await enter(false));
  const least = Math.min(...usual);
  const open = await enter(true);
  const heldUp = countHoldUps();
  const dressed = open + (await waitFor(isDressed, renderer, town(true)));
  const since = performance.now();
  await waitFor(() => performance.now() - since > AFTERWARDS_MS, renderer, town(true));
  return { open: open / least, dressed: dressed / least, heldUp: heldUp() };
}

/** Starts counting tasks longer than 50 ms; the returned function gives the number. */
function countHoldUps(): () => number {
  let count = 0;
  const observer = new PerformanceObserver((tasks) => void (count += tasks.getEntries().length));
  observer.observe({ type: 'longtask' });
  return () => {
    count += observer.takeRecords().length;
    observer.disconnect();
    return count;
  };
}

/** Milliseconds until a condition is true, while snapshots arrive at the usual rate. */
async function waitFor(holds: () => boolean, renderer: Renderer, snapshot: () => StateSnapshot): Promise<number> {
  const began = performance.now();
  let sentAt = -Infinity;
  do {
    if (performance.now() - sentAt >= SNAPSHOT_MS) {
      renderer.setState(snapshot());
      sentAt = performance.now();
    }
    await new Promise((resolve) => requestAnimationFrame(resolve));
  } while (!holds() && performance.now() - began < PATIENCE_MS);
  return performance.now() - began;
}
