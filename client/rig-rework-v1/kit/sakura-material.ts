import { KATANA_SOURCE } from '../../characters/sakura/native-catalog.ts';
import { cutKatana } from '../../characters/sakura/sakura-katana-prop.ts';
import { SakuraMaterialFit } from '../../characters/sakura/sakura-material-fit.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { withoutLine } from '../../pixels/outline.ts';
import type { SakuraMaterial } from './samurai-armour.ts';
import type { RigSource } from './worn-art.ts';

const HILT: Vec2 = [4, 62];

/** The samurai's own art, for all kits of a page. */
export function sakuraMaterial(source: RigSource): SakuraMaterial {
  const fit = new SakuraMaterialFit();
  return {
    prepare: (skin, direction) => fit.prepare(skin, direction),
    piece(id, skin, direction) {
      const piece = fit.sources.get(`${skin}/${direction}`)?.[id]?.data;
      return piece && withoutLine(piece);
    },
    fitted: (image, id, skin, direction) => fit.dressed(image, id, skin, direction),
    katana: async () => ({ image: cutKatana(await source.sheet(KATANA_SOURCE)), grip: HILT }),
  };
}
