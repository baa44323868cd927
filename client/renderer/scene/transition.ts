export interface MapSceneTransition {
  /** Resolves when the old map has faded out. */
  covered: Promise<void>;
  /** Fades the loading screen out and removes it. */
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
 * Covers the old map, which stays on the canvas, by a loading screen, and later reveals the new map. Nothing is copied,
 * as copying a whole screen would be slow.
 */
export function beginMapSceneTransition(): MapSceneTransition {
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches;
  /** If another transition is running already, there is no old picture to fade. */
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
