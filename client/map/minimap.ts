import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Game } from '../core/game.ts';
import type { Widget } from '../core/widgets.ts';
import { whenIdle } from '../kit/loading/idle.ts';
import { drawAtlas, findSigns } from './atlas-drawing.ts';

/** The minimap with everybody who moves nearby. */
export function mountMinimap(game: Pick<Game, 'state'>): Widget {
  const canvas = document.querySelector<HTMLCanvasElement>('#minimap')!;
  const panel = canvas.closest('.minimap-panel')!;
  let ready = false;

  function update(state: StateSnapshot): void {
    if (ready && !panel.classList.contains('minimap-collapsed')) drawAtlas(canvas, state);
  }

  // The first drawing takes longest, and gets a moment in which nothing else is updated.
  void whenIdle(findSigns()).then(() => {
    ready = true;
    if (game.state) update(game.state);
  });
  return { update };
}
