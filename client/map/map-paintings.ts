/** Loads painted minimaps, once each, and redraws canvases that were drawn before. */

const PAINTED = new Set(
  `shelter street hospital market quarantine suanluang onnut phrakhanong khlongtoei port petShop-inside inn-inside
  restaurant-inside shop-inside pharmacy-inside workshop-inside garage-inside headquarters-inside`.split(/\s+/),
);

interface Painting {
  image: HTMLImageElement;
  waiters: Map<HTMLCanvasElement, () => void>;
  state: 'loading' | 'ready' | 'failed';
}

const paintings = new Map<string, Painting>();

/** Returns the painting if it is loaded; otherwise `redraw` is called later. */
export function mapPainting(
  mapId: string,
  canvas: HTMLCanvasElement,
  redraw: () => void,
): HTMLImageElement | undefined {
  if (!PAINTED.has(mapId)) return undefined;
  let painting = paintings.get(mapId);
  if (!painting) paintings.set(mapId, (painting = load(mapId)));
  const { image, waiters, state } = painting;
  if (state === 'ready') return image;
  // After a failure there is nothing to wait for.
  if (state === 'loading') waiters.set(canvas, redraw);
  return undefined;
}

function load(mapId: string): Painting {
  const painting: Painting = { image: new Image(), waiters: new Map(), state: 'loading' };
  const { image, waiters } = painting;
  const settle = (state: 'ready' | 'failed') => (): void => {
    painting.state = state;
    const early = [...waiters];
    waiters.clear();
    if (state === 'ready') for (const [canvas, redraw] of early) if (canvas.isConnected) redraw();
  };
  image.src = `/assets/minimap-pixellab-v1/${mapId}.png`;
  // Decoded beside the page's thread. Drawn as soon as it is loaded, it would be decoded on it.
  image.decode().then(settle('ready'), settle('failed'));
  return painting;
}
