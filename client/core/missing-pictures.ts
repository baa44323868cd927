const EVERY_MS = 3000;
const TRIES = 3;

/** Browsers don't retry pictures that failed to load. This does, while there is a connection. */
export function fetchMissingPictures(isConnected: () => boolean): void {
  const missing = new Set<HTMLImageElement>();
  const tries = new WeakMap<HTMLImageElement, number>();
  const note = ({ target }: Event): unknown => target instanceof HTMLImageElement && missing.add(target);
  // Error events of pictures don't bubble, so listen in the capture phase.
  document.addEventListener('error', note, true);
  setInterval(() => {
    if (!isConnected()) return;
    for (const picture of missing) {
      missing.delete(picture);
      const tried = tries.get(picture) ?? 0;
      if (!picture.isConnected || picture.naturalWidth || tried === TRIES) continue;
      tries.set(picture, tried + 1);
      picture.setAttribute('src', picture.getAttribute('src')!);
    }
  }, EVERY_MS);
}
