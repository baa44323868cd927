import { cutOf } from '../../../shared/items/worn-things.ts';
import { type Layer, largestGroup } from '../../pixels/layer.ts';
import type { SkinId } from '../policy.ts';
import { registerBoots } from './boots.ts';
import { fitted } from './fit.ts';
import type { RigPartKit } from './part-kit.ts';
import { armourView, dressedFrame, type SakuraMaterial } from './samurai-armour.ts';
import { type RigSource, together, type WornLayer } from './worn-art.ts';
import type { Choices } from '../equipment-art.ts';

export interface FrontOptions {
  skin: SkinId;
  selected: Choices;
  source: RigSource;
  /** The whole dressed figure. */
  full: Layer;
  material: SakuraMaterial;
  footLayers: readonly WornLayer[];
  /** Whether the figure is drawn part by part. Otherwise its head and shoes aren't used. */
  posesParts: boolean;
}

/** Cuts shoes and helmets of the front view again, as they are cut too tightly together with the other parts. */
export async function repairFrontRegistration(kit: RigPartKit, options: FrontOptions): Promise<RigPartKit> {
  const { skin, selected, source, full, material, footLayers, posesParts } = options;
  const female = skin === 'female-01';
  kit.straightAnkles = female;
  if (!posesParts) return kit;
  const { headBox, torsoCenter } = await dressedFrame(source, skin, 'south');
  const [left, , width] = headBox;
  if (selected.head === 'sakuraHead') {
    const head = largestGroup(await armourView(source, skin, 'south'), [left - 7, 5, width + 14, 50]);
    kit.head = fitted(head, [0, 0, head.width, 55], [75, 9, 43, 50]) ?? kit.head;
  }
  const sneakers = cutOf(selected.feet) === 'sneakers';
  let shoes = sneakers ? together(footLayers) : full;
  if (selected.feet === 'sakuraFeet') {
    await material.prepare(skin, 'south');
    shoes = material.piece('sakuraFeet', skin, 'south') ?? (await armourView(source, skin, 'south'));
  }
  registerBoots(kit, shoes, 'south', torsoCenter, { female, shoeOnly: sneakers, barefoot: !selected.feet });
  return kit;
}
