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

/**
 * The last picture stays on the canvas while the next map is prepared: it fades to the progress, and that to the new map.
 * Nothing of it is copied, as a whole screen takes too long for one step.
 */
export function beginMapSceneTransition(): MapSceneTransition {
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches;
  /** Whoever travels on before a map has opened has seen the last of the old picture. */
  const again = document.querySelector('[data-map-loading]') !== null;
  const cover = document.createElement('div');
  cover.className = 'loading';
  cover.setAttribute('data-map-loading', '');
  cover.setAttribute('role', 'status');
  cover.style.cssText = 'z-index:90;pointer-events:none';
  cover.innerHTML = PARTS;
  document.body.append(cover);

  const fade = async (from: number, to: number, duration: number): Promise<void> => {
    cover.style.opacity = String(to);
    if (still) return;
    const steps = cover.animate([{ opacity: from }, { opacity: to }], { duration, easing: 'steps(4)' });
    await steps.finished.catch(() => {});
  };
  const covered = again ? Promise.resolve() : fade(0, 1, 180);
  const reveal = async (): Promise<void> => {
    await covered;
    await fade(1, 0, 220);
    cover.remove();
  };
  return { covered, reveal, dispose: () => cover.remove() };
}
