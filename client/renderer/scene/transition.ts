import { emptied } from '../images/canvas.ts';

export interface MapSceneTransition {
  /** The old picture has faded. */
  covered: Promise<void>;
  /** Fades the cover out and takes it away. */
  reveal(): Promise<void>;
  dispose(): void;
}

const PARTS = `
  <div class="loading-card map-loading-progress">
    <strong class="wordmark" aria-label="Vesperun">VESPERUN</strong>
    <div class="loading-progress">
      <span class="loading-stage" aria-live="polite"></span>
      <span class="loading-percent">0%</span>
    </div>
    <div class="loading-track" role="progressbar" aria-label="ความคืบหน้าการโหลดแผนที่"
      aria-valuemin="0" aria-valuemax="100" aria-valuenow="0"><span></span></div>
    <p class="loading-detail"></p>
  </div>`;

/** Keeps the last picture on screen while the next map is prepared: it fades to the progress, and that to the new map. */
export function beginMapSceneTransition(canvas: HTMLCanvasElement): MapSceneTransition {
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches;
  const cover = document.createElement('div');
  cover.className = 'loading';
  cover.setAttribute('data-map-loading', '');
  cover.setAttribute('role', 'status');
  cover.style.cssText = 'z-index:90;pointer-events:none';
  cover.innerHTML = PARTS;

  const picture = document.createElement('canvas');
  picture.width = canvas.width;
  picture.height = canvas.height;
  if (canvas.width && canvas.height) picture.getContext('2d')!.drawImage(canvas, 0, 0);
  const hold = (): void => {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    picture.style.cssText = `position:fixed;left:${left}px;top:${top}px;width:${width}px;height:${height}px`;
  };
  hold();
  cover.append(picture);
  document.body.append(cover);
  window.addEventListener('resize', hold);

  const fade = async (element: HTMLElement, duration: number): Promise<void> => {
    if (still) element.style.opacity = '0';
    else
      await element
        .animate([{ opacity: 1 }, { opacity: 0 }], { duration, easing: 'steps(4)', fill: 'forwards' })
        .finished.catch(() => {});
  };
  const dispose = (): void => {
    window.removeEventListener('resize', hold);
    cover.remove();
    emptied(picture);
  };
  const covered = fade(picture, 180);
  const reveal = async (): Promise<void> => {
    await covered;
    await fade(cover, 220);
    dispose();
  };
  return { covered, reveal, dispose };
}
