import type { Painter } from '../../renderer/painters.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { drawAuraEffect, preloadAuraEffect } from './aura-effects.ts';
import { drawCreatorAura } from './content-creator-aura.ts';
import { drawHorsePillAura } from './horse-pill-aura.ts';
import { drawMapBossAura } from './map-boss-aura.ts';

type Glowing = Pick<CharacterView, 'aura' | 'supporterAura'>;

const chosen = ({ aura, supporterAura }: Glowing): unknown => (supporterAura ? 'supporter' : aura);

/** Resolves when the sprite of somebody's aura has loaded, so that a still picture can be drawn again. */
export const preloadAura = (wearer: Glowing): Promise<unknown> => preloadAuraEffect(chosen(wearer));

/** Draws auras: the one that a player has chosen, the horse pill's over it, and the smoke of bosses. */
export const AURAS_AROUND: Painter = {
  aura({ ctx, zoom, reduced }, wearer, point, time) {
    const { x, y } = point;
    if (wearer.creatorAura) drawCreatorAura(ctx, point, zoom, time, reduced);
    else drawAuraEffect(ctx, { id: chosen(wearer), x, y, scale: zoom, time, reduced });
    drawHorsePillAura(ctx, { kind: wearer.horsePillEffect, x, y, scale: zoom, time, reduced });
  },
  behind: ({ ctx, reduced }, { enemy, entity, point, foot, height, time }) => {
    if (enemy) drawMapBossAura(ctx, entity, { x: point.x, y: foot, height, time, reduced });
  },
  front: ({ ctx, reduced }, { enemy, entity, point, foot, height, time }) => {
    if (enemy) drawMapBossAura(ctx, entity, { x: point.x, y: foot, height, time, reduced, front: true });
  },
};
