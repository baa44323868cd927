/*
 * Compares the player's look on each update and, when it differs from the remembered one, has the
 * painter prepare the figure at ease before it is painted on the card's canvas.
 */
import type { SelfState } from '../../../shared/types/self.ts';
import { jsonOf } from '../../kit/drawing/json.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { atEase } from './hud-portrait.ts';

/** The player's face on their card, painted anew when their look has changed. */
export function mountPortrait(
  game: Game,
  paint: (painter: PlayerPainter, canvas: HTMLCanvasElement, self: SelfState) => boolean,
): Widget {
  let signature = '';
  return {
    update({ self }) {
      const look = [self.appearance, self.look, self.equipmentVisuals, self.avatar].map(jsonOf).join();
      const painter = game.renderer.avatar;
      // Without a painter the look isn't remembered, so a later update tries again.
      if (look === signature || !painter) return;
      signature = look;
      const again = (): void => {
        // Forgetting the look makes the next update retry, unless a newer look has taken its place
        // meanwhile.
        if (signature === look) signature = '';
      };
      const still = atEase(self);
      const ready = painter.preparePortrait ? painter.preparePortrait(still, 'south') : painter.prepare(still);
      ready.then(
        () => {
          const canvas = game.hud.element('#portrait') as HTMLCanvasElement;
          // A preparation that finishes late must not paint an old look over a newer one.
          if (signature === look && !paint(painter, canvas, self)) again();
        },
        (error) => {
          console.error('Portrait failed', error);
          again();
        },
      );
    },
  };
}
