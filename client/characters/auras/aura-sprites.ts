/** Sprites of auras, loaded when first drawn. An aura without its sprite still has its glow. */
const loads = new Map<string, Promise<HTMLImageElement | undefined>>();
const loaded = new Map<string, HTMLImageElement>();

export function loadAuraSprite(path: string): Promise<HTMLImageElement | undefined> {
  let load = loads.get(path);
  if (!load) loads.set(path, (load = typeof Image === 'undefined' ? Promise.resolve(undefined) : fetchSprite(path)));
  return load;
}

const fetchSprite = (path: string): Promise<HTMLImageElement | undefined> =>
  new Promise((done) => {
    const image = new Image();
    image.onload = () => {
      loaded.set(path, image);
      done(image);
    };
    image.onerror = () => done(undefined);
    image.src = path;
  });

/** The picture if it has loaded; otherwise starts to load it. */
export function auraSprite(path: string): HTMLImageElement | undefined {
  void loadAuraSprite(path);
  return loaded.get(path);
}
