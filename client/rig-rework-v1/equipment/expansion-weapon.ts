import type { ExpansionCatalog, ExpansionWeaponArt } from '../equipment-art.ts';
import { distance, type Vec2 } from '../../pixels/curve.ts';
import type { RigSource } from '../kit/worn-art.ts';
import { chain, linear, moved, rotated } from '../../pixels/affine.ts';
import { blank, drawThrough, type Layer } from '../../pixels/layer.ts';
import { own } from '../../../shared/kit/own.ts';
import { EXPANSION_CATALOG } from '../equipment-registry.ts';
import { BARREL, isRangedFamily } from './expansion-motion.ts';

/** A held thing, and the point by which it is held. */
export interface RigWeaponProp {
  prop: Layer;
  grip: Vec2;
  metadata?: ExpansionWeaponArt;
}

/** The size of a weapon's picture. Pikes are longer than the frame. */
const SIZE = 384;
const GRIP: Vec2 = [SIZE / 2, SIZE / 2];

/** The weapon with its grip in the middle, pointing up or like guns in the art; only its grip without `isDrawn`. */
export async function expansionWeapon(id: string, source: RigSource, isDrawn: boolean): Promise<RigWeaponProp> {
  const { weapons } = await source.json<ExpansionCatalog>(EXPANSION_CATALOG);
  const metadata = own(weapons, id);
  if (!metadata) throw new Error(`Missing reviewed weapon ${id}`);
  if (!isDrawn) return { prop: blank(), grip: GRIP, metadata };
  const { path, grip, tip, worldLength, motionFamily } = metadata;
  const art = Math.atan2(tip[1] - grip[1], tip[0] - grip[0]);
  const scale = worldLength / distance(grip, tip);
  const map = chain(
    moved(...GRIP),
    rotated(isRangedFamily(motionFamily) ? -BARREL : -Math.PI / 2 - art),
    linear(scale, 0, 0, scale),
    moved(-grip[0], -grip[1]),
  );
  return {
    prop: drawThrough(blank(SIZE, SIZE), await source.sheet(path), map),
    grip: GRIP,
    metadata,
  };
}
