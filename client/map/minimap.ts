import type { Service } from '../core/services.ts';
import { whenIdle } from '../kit/idle.ts';
import { drawAtlas, findSigns } from './atlas-drawing.ts';

/** The minimap with everybody who moves nearby. */
export function mountMinimap(): Service {
  const canvas = document.querySelector<HTMLCanvasElement>('#minimap')!;
  const panel = canvas.closest('.minimap-panel')!;
  let ready = false;
  void whenIdle(findSigns()).then(() => (ready = true));
  return {
    update(state) {
      if (ready && !panel.classList.contains('minimap-collapsed')) drawAtlas(canvas, state);
    },
  };
}
