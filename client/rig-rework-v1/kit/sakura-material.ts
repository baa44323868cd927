/*
 * Supplies samurai cloth and the katana from one fit object, which asks its loader for the idle
 * frame's record and the atlas sheet that holds it. `prepare` is asynchronous while `piece` and
 * `fitted` are not, so await it for the same skin and direction first. The katana is loaded
 * separately and needs no preparation.
 */
import {
  KATANA_SOURCE,
  nativeKey,
  SAMURAI_STANDING,
  type SamuraiStanding,
} from '../../characters/sakura/native-catalog.ts';
import { cutKatana } from '../../characters/sakura/sakura-katana-prop.ts';
import { SakuraMaterialFit } from '../../characters/sakura/sakura-material-fit.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { withoutLine } from '../../pixels/outline.ts';
import type { SakuraMaterial } from './samurai-armour.ts';
import type { RigSource } from './worn-art.ts';

const HILT: Vec2 = [4, 62];

/** The samurai's own art, shared by all kits. */
export function sakuraMaterial(source: RigSource): SakuraMaterial {
  const fit = new SakuraMaterialFit(async (skin, direction) => {
    const { frames } = await source.json<SamuraiStanding>(SAMURAI_STANDING);
    const frame = frames[nativeKey(skin, 'idle', direction, 0)];
    if (!frame?.atlas) throw new Error(`Missing samurai ${skin}/${direction}`);
    return [frame, await source.sheet(frame.atlas.path)];
  });
  return {
    prepare: (skin, direction) => fit.prepare(skin, direction),
    piece(id, skin, direction) {
      // Without a piece, undefined passes through and `withoutLine` isn't called.
      const piece = fit.piece(id, skin, direction)?.data;
      return piece && withoutLine(piece);
    },
    fitted: (image, id, skin, direction) => fit.dressed(image, id, skin, direction),
    katana: async () => ({ image: cutKatana(await source.sheet(KATANA_SOURCE)), grip: HILT }),
  };
}
