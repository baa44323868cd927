import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { DIRECTIONS } from '../directions.ts';
import { Renderer } from '../renderer.ts';
import { Crowd } from './crowd.ts';

/** Times are relative to shading a picture, which tells how fast the machine is, however fast the game becomes. */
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
  const yardstick = shadingTime();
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

  for (let i = 0; i < ROUNDS; i++) await enter(false);
  const open = await enter(true);
  const heldUp = countHoldUps();
  const dressed = open + (await waitFor(isDressed, renderer, town(true)));
  const since = performance.now();
  await waitFor(() => performance.now() - since > AFTERWARDS_MS, renderer, town(true));
  return { open: open / yardstick, dressed: dressed / yardstick, heldUp: heldUp() };
}

/**
 * Milliseconds that this machine needs to shade 25 megapixels, as figures are shaded: a tenth of a second on an ordinary
 * desk. It is the average over a second or so, in which others may use the machine as they do later.
 */
function shadingTime(): number {
  const pixels = new Uint8ClampedArray(4_000_000);
  const began = performance.now();
  for (let megapixel = 0; megapixel < 250; megapixel++)
    for (let i = 0; i < pixels.length; i += 4) {
      const light = 0.5 + (i & 1023) / 2048;
      pixels[i] = (pixels[i]! + 90) * light;
      pixels[i + 1] = (pixels[i + 1]! + 120) * light;
      pixels[i + 2] = (pixels[i + 2]! + 150) * light;
      pixels[i + 3] = 255;
    }
  return (performance.now() - began) / 10;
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
