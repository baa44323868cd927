import { clamp, mix } from '../../pixels/curve.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import type { RigPartKit } from '../kit/part-kit.ts';
import {
  blank,
  clearBox,
  copyOf,
  FRAME,
  lay,
  type Layer,
  mirrored,
  repaint,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import { meanColumn, redrawRows } from '../../pixels/rows.ts';
import { genderOf, type LegKey, type RegisteredBody } from './anatomy.ts';
import { withoutSkin } from './generated-outfit.ts';
import { type Rows, withLegs } from './legs.ts';
import { type Dress, garment } from './wardrobe.ts';

/** Hips and legs of trousers share one picture, in which their rows overlap. */
const TOP = 100;
const HIPS_END = 123;
const WAISTBAND = 104;
const DARK = 0xff120b09;
const EDGE = 3;

/** Dark pixels between a round hem and the waistband. They hide what is held on the other side of the body. */
export const behindHem = (body: Layer, top: number): Layer =>
  repaint(rowsOf(body, top, WAISTBAND), (_, x, y) => {
    const i = y * FRAME + x;
    return body.pixels[i - EDGE] && body.pixels[i + EDGE] ? DARK : 0;
  });

const LEGS: Rows = [115, 176];

/** Puts on trousers that were drawn for this body. The waistband stays with the hips, the legs follow their bones. */
export const generatedPants: Dress = async (base, assets, id, skinId, direction) => {
  const image = await garment(assets, 'pants', id, direction);
  if (!image) return base;
  const { profile, diagonal } = FACINGS[direction];
  const width = profile ? 23 : diagonal ? 34 : genderOf(skinId) === 'female' ? 36 : 40;
  const drawn = stretch(blank(), image, [0, 0, image.width, image.height], [96 - width / 2, TOP, width, LEGS[1] - TOP]);
  const source = direction.includes('west') ? mirrored(drawn) : drawn;
  const body = clearBox(copyOf(base.body), [0, TOP, FRAME, HIPS_END + 1 - TOP]);
  lay(body, behindHem(base.body, TOP));
  return {
    ...base,
    ...withLegs(base, direction, LEGS, (key) => alongLeg(source, base, key, profile)),
    body: lay(body, rowsOf(source, TOP, HIPS_END)),
    pantsSelection: { id, newArt: true },
  };
};

/** In profile, both legs use the whole picture, narrowed to the width of a leg. */
function alongLeg(source: Layer, { legBindings }: RegisteredBody, key: LegKey, profile: boolean): Layer {
  const { S, E, H } = legBindings[key];
  const own = rowsOf(source, LEGS[0], FRAME);
  if (!profile) clearBox(own, [S[0] < 96 ? 96 : 0, LEGS[0], 96, FRAME - LEGS[0]]);
  const middle = (row: number): number => meanColumn(own, row, row + 3) ?? 96;
  const [hip, knee, ankle] = [middle(118), middle(148), middle(173)];
  const scale = profile ? 0.75 : 1;
  return redrawRows(own, ...LEGS, (y) => {
    const [thigh, shin] = [clamp((y - 118) / 30), clamp((y - 148) / 26)];
    const [from, to] =
      y < 148 ? [mix(hip, knee, thigh), mix(S[0], E[0], thigh)] : [mix(knee, ankle, shin), mix(E[0], H[0], shin)];
    return [Math.round(to - from * scale), scale];
  });
}

/** Puts on the belt of the cut figure. That one is broader in profile, so the belt is clipped to this body. */
export function registerGeneratedBelt(
  base: RegisteredBody,
  { pelvis }: Pick<RigPartKit, 'pelvis'>,
  direction: Direction,
): RegisteredBody {
  const mode = FACINGS[direction].profile ? 'within' : 'over';
  stretch(base.body, withoutSkin(pelvis), [0, 99, FRAME, 14], [0, 101, FRAME, 12], { mode });
  return base;
}
