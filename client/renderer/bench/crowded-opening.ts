import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { DIRECTIONS } from '../directions.ts';
import { Renderer } from '../renderer.ts';
import { Crowd } from './crowd.ts';

/** In proportion to the same with the usual few people there. */
export interface OpeningCost {
  open: number;
  /** Until everybody in sight is dressed. */
  dressed: number;
}

const ROUNDS = 3;
const SNAPSHOT_MS = 100;
const PATIENCE_MS = 60_000;

/** Leaves the town and comes back, to the usual few and then to a crowd that was never seen before. */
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
  const enter = async (full: boolean): Promise<{ open: number; dressed: number }> => {
    await until(isOpen('street'), renderer, street);
    const open = await until(isOpen('shelter'), renderer, town(full));
    return { open, dressed: open + (await until(isDressed, renderer, town(full))) };
  };

  const usual: number[] = [];
  for (let i = 0; i < ROUNDS; i++) usual.push((await enter(false)).open);
  const least = Math.min(...usual);
  const { open, dressed } = await enter(true);
  return { open: open / least, dressed: dressed / least };
}

/** Milliseconds until something holds, while snapshots come as the server sends them. */
async function until(holds: () => boolean, renderer: Renderer, snapshot: () => StateSnapshot): Promise<number> {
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
