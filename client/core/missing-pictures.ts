const EVERY_MS = 3000;
/** Each pause is twice as long as the one before: for some seconds a dropped line still counts as a connection. */
const TRIES = 6;

/** Browsers don't retry pictures that failed to load. This does, while there is a connection. */
export function fetchMissingPictures(isConnected: () => boolean): void {
  /** How many rounds each picture still waits. */
  const missing = new Map<HTMLImageElement, number>();
  const tries = new WeakMap<HTMLImageElement, number>();
  const note = ({ target }: Event): unknown =>
    target instanceof HTMLImageElement && missing.set(target, 2 ** (tries.get(target) ?? 0));
  // Error events of pictures don't bubble, so listen in the capture phase.
  document.addEventListener('error', note, true);
  setInterval(() => {
    if (!isConnected()) return;
    for (const [picture, rounds] of missing) {
      missing.set(picture, rounds - 1);
      if (rounds > 1) continue;
      missing.delete(picture);
      const tried = tries.get(picture) ?? 0;
      if (!picture.isConnected || picture.naturalWidth || tried === TRIES) continue;
      tries.set(picture, tried + 1);
      picture.setAttribute('src', picture.getAttribute('src')!);
    }
  }, EVERY_MS);
}
