import type { Service } from '../core/services.ts';
import { drawAtlas } from './atlas-drawing.ts';

/** The minimap with everybody who moves nearby. */
export function mountMinimap(): Service {
  const canvas = document.querySelector<HTMLCanvasElement>('#minimap')!;
  const panel = canvas.closest('.minimap-panel')!;
  return {
    update(state) {
      if (!panel.classList.contains('minimap-collapsed')) drawAtlas(canvas, state);
    },
  };
}
