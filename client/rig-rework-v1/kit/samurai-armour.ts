import {
  nativeKey,
  SAMURAI_STANDING,
  type SamuraiGeometry,
  type SamuraiStanding,
} from '../../characters/sakura/native-catalog.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { clearBox, copyOf, type Layer } from '../../pixels/layer.ts';
import { withoutLine } from '../../pixels/outline.ts';
import type { SkinId } from '../policy.ts';
import type { RigSource } from './worn-art.ts';

/** The complete samurai armour on a body, for each direction. */

const ARMOUR = '/assets/sakura-native-layers-v3';
const STANDING = 0;

export async function dressedFrame(source: RigSource, skin: SkinId, direction: Direction): Promise<SamuraiGeometry> {
  const { geometry } = await source.json<SamuraiStanding>(SAMURAI_STANDING);
  const frame = geometry[nativeKey(skin, 'idle', direction, STANDING)];
  if (!frame) throw new Error(`Missing samurai geometry ${skin}/${direction}`);
  return frame;
}

/** The armour without the sword's blade. */
export async function armourView(source: RigSource, skin: SkinId, direction: Direction): Promise<Layer> {
  const [image, { cut }] = await Promise.all([
    source.sheet(`${ARMOUR}/${nativeKey(skin, 'idle', direction, STANDING)}-source.png`),
    dressedFrame(source, skin, direction),
  ]);
  const view = copyOf(withoutLine(image));
  for (const [y, x, width] of cut) clearBox(view, [x, y, width, 1]);
  return view;
}

/** The samurai's cloth and sword. */
export interface SakuraMaterial {
  prepare(skin: SkinId, direction: Direction): Promise<void>;
  /** A piece as it is seen from one side. */
  piece(id: string, skin: SkinId, direction: Direction): Layer | undefined;
  /** An ordinary item in the cloth of a samurai's piece. */
  fitted(image: Layer, id: string, skin: SkinId, direction: Direction): Layer;
  /** The sword, pointing up, and the point at which it is held. */
  katana(): Promise<{ image: Layer; grip: Vec2 }>;
}
