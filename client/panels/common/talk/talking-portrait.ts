import { decodedPictures, pictureOf } from './giver-art.ts';
import { prefersStillness } from './speech.ts';

/** Faster than this, a picture that is not there yet would be seen to flicker. */
const FAST = 50;
const USUAL = 125;

/**
 * Moves the lips of a portrait for as long as it is shown. The pictures are held on to, so that the page never asks
 * for them again while somebody talks; the answer stops the motion.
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
