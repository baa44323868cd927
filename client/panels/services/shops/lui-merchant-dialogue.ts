import { ART_PROVIDER } from '../../../renderer/art-formats.ts';
import { loadSceneCatalog } from '../../../renderer/scene-catalog.ts';
import { decodedPictures } from '../../common/talk/giver-art.ts';

/** The talking animation of the store's merchant. */

/** The bounds of the figure in a frame. */
type Bounds = readonly [left: number, top: number, right: number, bottom: number];

interface LuiArt {
  reviewed: boolean;
  provider: string;
  frames: readonly string[];
  frameMs: number;
  bounds: readonly Bounds[];
  sourceBounds: Bounds;
}

const CATALOG = '/assets/lui-merchant-v1/catalog.json';
const FRAMES = 16;
const GROUND = 184;

export const isLuiArt = ({ reviewed, provider, frames }: LuiArt): boolean =>
  reviewed && provider === ART_PROVIDER && frames?.length === FRAMES;

/** Shifts a frame so that the feet stay in place. */
function align(portrait: HTMLImageElement, [, , , bottom]: Bounds): void {
  portrait.style.setProperty('--stand', `${GROUND - bottom}px`);
}

/** Starts the animation; without valid art he doesn't move. The returned function stops it. */
export function talkAsLui(portrait: HTMLImageElement): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  let stopped = false;
  let rest = (): void => {};

  async function play(): Promise<void> {
    const art = await loadSceneCatalog<LuiArt>(CATALOG);
    if (!isLuiArt(art)) return;
    const pictures = await decodedPictures(art.frames);
    if (stopped) return;
    rest = () => align(portrait, art.sourceBounds);
    let next = 0;
    timer = setInterval(() => {
      const frame = next++ % FRAMES;
      portrait.src = pictures[frame]!.src;
      align(portrait, art.bounds[frame]!);
    }, art.frameMs);
  }

  play().catch(() => {});
  return () => {
    stopped = true;
    clearInterval(timer);
    rest();
  };
}
