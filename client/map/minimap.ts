import type { Service } from '../core/services.ts';
import { drawAtlas, findSigns } from './atlas-drawing.ts';

/** The minimap with everybody who moves nearby. */
export function mountMinimap(): Service {
  const canvas = document.querySelector<HTMLCanvasElement>('#minimap')!;
  const panel = canvas.closest('.minimap-panel')!;
  findSigns();
  return {
    update(state) {
      if (!panel.classList.contains('minimap-collapsed')) drawAtlas(canvas, state);
    },
  };
}
