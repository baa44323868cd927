import { Failures } from '../kit/loading/failures.ts';

/** Loads painted minimaps, once each, and redraws canvases that were drawn before. */

const PAINTED = new Set(
  `shelter street hospital market quarantine suanluang onnut phrakhanong khlongtoei port petShop-inside inn-inside
  restaurant-inside shop-inside pharmacy-inside workshop-inside garage-inside headquarters-inside`.split(/\s+/),
);

interface Painting {
  image: HTMLImageElement;
  waiters: Map<HTMLCanvasElement, () => void>;
  ready: boolean;
}

const paintings = new Map<string, Painting>();
/** Maps are drawn several times a second, and whoever draws one next has it loaded again. */
const failures = new Failures();

/** Returns the painting if it is loaded; otherwise `redraw` is called later. */
export function mapPainting(
  mapId: string,
  canvas: HTMLCanvasElement,
  redraw: () => void,
): HTMLImageElement | undefined {
  if (!PAINTED.has(mapId) || failures.rests(mapId)) return undefined;
  let painting = paintings.get(mapId);
  if (!painting) paintings.set(mapId, (painting = load(mapId)));
  const { image, waiters, ready } = painting;
  if (ready) return image;
  waiters.set(canvas, redraw);
  return undefined;
}

function load(mapId: string): Painting {
  const painting: Painting = { image: new Image(), waiters: new Map(), ready: false };
  const { image, waiters } = painting;
  const show = (): void => {
    painting.ready = true;
    const early = [...waiters];
    waiters.clear();
    for (const [canvas, redraw] of early) if (canvas.isConnected) redraw();
  };
  const giveUp = (): void => {
    paintings.delete(mapId);
    failures.add(mapId);
  };
  image.src = `/assets/minimap-pixellab-v1/${mapId}.png`;
  // Decoded beside the page's thread. Drawn as soon as it is loaded, it would be decoded on it.
  image.decode().then(show, giveUp);
  return painting;
}
