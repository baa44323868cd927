import type { Direction } from '../../renderer/directions.ts';
import { clamp, mix } from '../curve.ts';
import { FACINGS } from '../facing.ts';
import type { RigPartKit } from '../kit/part-kit.ts';
import { blank, clearBox, copyOf, FRAME, lay, type Layer, mirrored, rowsOf, stretch } from '../pixels/layer.ts';
import { genderOf, type LegKey, type RegisteredBody } from './anatomy.ts';
import { legSegmentsOf } from './generated-look-colours.ts';
import { withoutSkin } from './generated-outfit.ts';
import { meanColumn, redrawRows } from './rows.ts';
import {
  viewOf,
  WARDROBE,
  type WardrobeAssets,
  wardrobeArt,
  type WardrobeCatalog,
  withFarLegShaded,
} from './wardrobe.ts';

/** Hips and legs of the trousers share one picture; legs begin below the row in which the hips end. */
const TOP = 100;
const HIPS_END = 123;
const LEGS = [115, 176] as const;

/** Dresses a body in trousers that were drawn for it: the waistband stays with the hips, each leg is laid along its bones. */
export async function generatedPants(
  base: RegisteredBody,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
): Promise<RegisteredBody> {
  const views = (await assets.json<WardrobeCatalog>(WARDROBE)).pants[id];
  if (!views) return base;
  const image = await wardrobeArt(assets, { path: views[viewOf(direction)].path });
  const { profile, diagonal } = FACINGS[direction];
  const width = profile ? 23 : diagonal ? 34 : genderOf(skinId) === 'female' ? 36 : 40;
  const drawn = stretch(blank(), image, [0, 0, image.width, image.height], [96 - width / 2, TOP, width, LEGS[1] - TOP]);
  const source = direction.includes('west') ? mirrored(drawn) : drawn;

  const body = copyOf(base.body);
  lay(clearBox(body, [0, TOP, FRAME, HIPS_END + 1 - TOP]), rowsOf(source, TOP, HIPS_END));
  const leg = (key: LegKey): Layer => {
    const dressed = lay(
      clearBox(copyOf(base.legParts[key]), [0, LEGS[0], FRAME, LEGS[1] - LEGS[0]]),
      alongLeg(source, base, key, profile),
    );
    return withFarLegShaded(dressed, key, direction, ...LEGS);
  };
  const legParts = { ll: leg('ll'), rl: leg('rl') };
  return {
    ...base,
    body,
    legParts,
    legSegments: {
      ll: legSegmentsOf(legParts.ll, base.legBindings.ll.H[0]),
      rl: legSegmentsOf(legParts.rl, base.legBindings.rl.H[0]),
    },
    pantsSelection: { id, newArt: true },
  };
}

/** Seen from the side, both legs wear the whole picture, as narrow as a leg. */
function alongLeg(source: Layer, { legBindings }: RegisteredBody, key: LegKey, profile: boolean): Layer {
  const { S, E, H } = legBindings[key];
  const own = clearBox(copyOf(source), [0, 0, FRAME, LEGS[0]]);
  if (!profile) clearBox(own, [S[0] < 96 ? 96 : 0, LEGS[0], 96, FRAME - LEGS[0]]);
  const [hip, knee, ankle] = [118, 148, 173].map((row) => meanColumn(own, row, row + 3) ?? 96) as [
    number,
    number,
    number,
  ];
  const scale = profile ? 0.75 : 1;
  return redrawRows(own, ...LEGS, (y) => {
    const [thigh, shin] = [clamp((y - 118) / 30), clamp((y - 148) / 26)];
    const [from, to] =
      y < 148 ? [mix(hip, knee, thigh), mix(S[0], E[0], thigh)] : [mix(knee, ankle, shin), mix(E[0], H[0], shin)];
    return [Math.round(to - from * scale), scale];
  });
}

/** Lays the belt of the cut figure round the waist. */
export function registerGeneratedBelt(base: RegisteredBody, { pelvis }: Pick<RigPartKit, 'pelvis'>): RegisteredBody {
  stretch(base.body, withoutSkin(pelvis), [0, 99, FRAME, 14], [0, 101, FRAME, 12]);
  return base;
}
