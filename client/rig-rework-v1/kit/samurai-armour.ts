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

/** The samurai armour as it was drawn whole, on a body from each side. */

const ARMOUR = '/assets/sakura-native-layers-v3';
const STANDING = 0;

export async function dressedFrame(source: RigSource, skin: SkinId, direction: Direction): Promise<SamuraiGeometry> {
  const { geometry } = await source.json<SamuraiStanding>(SAMURAI_STANDING);
  const frame = geometry[nativeKey(skin, 'idle', direction, STANDING)];
  if (!frame) throw new Error(`Missing samurai geometry ${skin}/${direction}`);
  return frame;
}

/** Without the blade. */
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
  /** An ordinary thing in the cloth of a piece. */
  fitted(image: Layer, id: string, skin: SkinId, direction: Direction): Layer;
  /** Upright, with the point by which it is held. */
  katana(): Promise<{ image: Layer; grip: Vec2 }>;
}
