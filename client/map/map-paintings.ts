/** Loads painted minimaps, once each, and redraws canvases that were drawn before. */

const PAINTED = new Set(
  `shelter street hospital market quarantine suanluang onnut phrakhanong khlongtoei port petShop-inside inn-inside
  restaurant-inside shop-inside pharmacy-inside workshop-inside garage-inside headquarters-inside`.split(/\s+/),
);

interface Painting {
  image: HTMLImageElement;
  waiters: Map<HTMLCanvasElement, () => void>;
  failed: boolean;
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
  const { image, waiters, failed } = painting;
  if (image.complete && image.naturalWidth) return image;
  // After a failure there is nothing to wait for.
  if (!failed) waiters.set(canvas, redraw);
  return undefined;
}

function load(mapId: string): Painting {
  const painting: Painting = { image: new Image(), waiters: new Map(), failed: false };
  const { image, waiters } = painting;
  image.onload = () => {
    const early = [...waiters];
    waiters.clear();
    for (const [canvas, redraw] of early) if (canvas.isConnected) redraw();
  };
  image.onerror = () => {
    painting.failed = true;
    waiters.clear();
  };
  image.src = `/assets/minimap-pixellab-v1/${mapId}.png`;
  return painting;
}
