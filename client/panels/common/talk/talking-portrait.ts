import { decodedPictures, pictureOf } from './giver-art.ts';
import { prefersStillness } from './speech.ts';

/** Frames shorter than this many milliseconds need preloaded pictures, or they flicker. */
const FAST = 50;
const USUAL = 125;

/**
 * Animates a portrait while it is shown. It keeps references to the pictures, so that the browser doesn't load them
 * again. The returned function stops it.
 */
export function animatePortrait(portrait: HTMLImageElement, frames: readonly string[], frameMs = 0): () => void {
  if (!frames.length || prefersStillness()) return () => {};
  let timer: ReturnType<typeof setInterval> | undefined;
  let stopped = false;
  let next = 0;

  function play(pictures: readonly HTMLImageElement[]): void {
    if (stopped) return;
    timer = setInterval(() => {
      if (document.hidden || !portrait.isConnected) return;
      const picture = pictures[next++ % pictures.length]!;
      if (picture.naturalWidth) portrait.src = picture.src;
    }, frameMs || USUAL);
  }

  if (frameMs && frameMs <= FAST) decodedPictures(frames).then(play, () => {});
  else play(frames.map(pictureOf));

  return () => {
    stopped = true;
    clearInterval(timer);
  };
}
