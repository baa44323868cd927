/*
 * Paints samurai plates onto the parts of a south-facing kit, guided by tables of slots, pictures
 * and boxes. For the items worn, it first clears the areas they replace, then lays the lining, and
 * finally stretches each picture into its box. The kit that is passed in is itself changed and
 * returned.
 */
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { SkinId } from '../policy.ts';
import { type Box, bounds, clearBox, colorOf, fillPolygon, FRAME, type Layer, stretch } from '../../pixels/layer.ts';
import type { PartName } from './part-kit.ts';
import type { Choices } from '../equipment-art.ts';

/** Samurai clothes aren't layers on a whole body: each plate has its place on the part that it covers. */

export const SAMURAI_CLOTH_IDS: ReadonlySet<string> = new Set([
  'sakuraArmor',
  'sakuraPants',
  'sakuraArms',
  'sakuraHands',
  'sakuraFeet',
  'sakuraHead',
  'sakuraBelt',
]);

/**
 * `place` is in frame pixels for the male body; `placeOf` derives the female box from it.
 */
type Plate = readonly [picture: string, part: PartName, place: Box, mirrored?: boolean];

/** The same plate for both sides; `turned` is the side on which it is mirrored. */
const pair = (
  picture: string,
  part: 'u' | 'f' | 'h' | 't' | 's' | 'p',
  left: Box,
  right: Box,
  turned = 'l',
): Plate[] => [
  [picture, `l${part}`, left, turned === 'l'],
  [picture, `r${part}`, right, turned === 'r'],
];

const FOREARMS = pair('forearm', 'f', [68, 77, 14, 37], [111, 77, 14, 37]);
const BELT: Plate = ['belt', 'pelvis', [68, 98, 57, 40]];

/**
 * A row applies only if its slot holds exactly this id. Rows and their plates are painted from top
 * to bottom, so on one part the later covers the earlier: the torso ends at 47 + 42 = 89, and the
 * obi, starting at 87, covers its last two rows.
 */
const PLATES: readonly (readonly [slot: EquipmentKind, id: string, plates: readonly Plate[]])[] = [
  [
    'armor',
    'sakuraArmor',
    [
      ['torso', 'torso', [73, 47, 47, 42]],
      ['obi', 'torso', [73, 87, 47, 15]],
      BELT,
      ...pair('upper', 'u', [66, 49, 22, 39], [105, 49, 22, 39]),
      ...FOREARMS,
    ],
  ],
  ['arms', 'sakuraArms', FOREARMS],
  ['hands', 'sakuraHands', pair('glove', 'h', [69, 105, 14, 14], [111, 105, 14, 14])],
  [
    'pants',
    'sakuraPants',
    [
      ...pair('thigh', 't', [73, 117, 28, 42], [92, 117, 28, 42]),
      ...pair('shin', 's', [76, 152, 22, 26], [95, 152, 22, 26]),
    ],
  ],
  ['feet', 'sakuraFeet', pair('foot', 'p', [74, 172, 20, 12], [99, 172, 20, 12], 'r')],
  ['head', 'sakuraHead', [['helmet-v3', 'head', [74, 9, 45, 50]]]],
  ['belt', 'sakuraBelt', [BELT]],
];

const ROOT = 'samurai-coherent-rig-parts-v1/';
const WHOLE: Box = [0, 0, FRAME, FRAME];

/** Areas that are cleared first, as the plates replace them instead of covering them. */
const REPLACED: Readonly<Record<string, readonly (readonly [PartName, Box])[]>> = {
  sakuraFeet: [
    ['lp', WHOLE],
    ['rp', WHOLE],
  ],
  sakuraHands: [
    ['lh', WHOLE],
    ['rh', WHOLE],
  ],
  sakuraPants: [
    ['pelvis', [0, 116, FRAME, 24]],
    ['lt', WHOLE],
    ['rt', WHOLE],
    ['ls', WHOLE],
    ['rs', WHOLE],
  ],
  sakuraHead: [['head', WHOLE]],
};

/** The dark cloth that shows where the armour leaves a gap. */
const LINING = colorOf(0x24, 0x27, 0x2b);
const LINED = [
  [82, 48],
  [90, 48],
  [96, 51],
  [103, 48],
  [111, 48],
  [116, 57],
  [113, 78],
  [113, 99],
  [80, 99],
  [80, 78],
  [76, 57],
] as const;

/** Plates with separate art for women, who also wear some parts narrower. */
const OF_HER_OWN = new Set(['helmet-v3', 'torso', 'obi', 'belt', 'thigh', 'shin', 'foot']);
const NARROWER: Partial<Record<PartName, number>> = { torso: 0.91, head: 0.95 };
const HER_BELT = 33;

/**
 * Narrows around the middle column, 96, so that a part stays centred. The female torso plate goes
 * from x 73 and width 47 to 96 - 23 × 0.91 = 75.07 and 42.77. The belt keeps its width, as the
 * pelvis has no factor, and only gets shorter.
 */
function placeOf([picture, part, [x, y, width, height]]: Plate, skin: SkinId): Box {
  if (skin !== 'female-01') return [x, y, width, height];
  const narrow = NARROWER[part] ?? 1;
  return [96 + (x - 96) * narrow, y, width * narrow, picture === 'belt' ? HER_BELT : height];
}

export async function dressSamuraiRig<Kit extends Record<PartName, Layer>>(
  kit: Kit,
  choices: Choices,
  image: (path: string) => Promise<Layer>,
  skin: SkinId = 'male-02',
): Promise<Kit> {
  const worn = PLATES.filter(([slot, id]) => choices[slot] === id);
  // Everything is cleared before anything is painted. Clearing item by item would let the
  // trousers, which come after the armour, wipe rows 116 to 137 of the belt that the armour has
  // just put on the pelvis.
  for (const [, id] of worn) for (const [part, box] of REPLACED[id] ?? []) clearBox(kit[part], box);
  // Has to precede the plates, or it would cover them.
  if (choices.armor === 'sakuraArmor') fillPolygon(kit.torso, LINED, LINING);
  // Pictures are awaited one at a time, which keeps the painting in table order.
  for (const [, , plates] of worn)
    for (const plate of plates) {
      const [picture, part, , flip] = plate;
      const hers = skin === 'female-01' && OF_HER_OWN.has(picture) ? 'female/' : '';
      const art = await image(`${ROOT}${hers}${picture}.png`);
      const box = bounds(art);
      // Only the bounds of the drawn pixels are stretched, so margins in a picture don't matter.
      // An empty picture is skipped.
      if (box) stretch(kit[part], art, box, placeOf(plate, skin), { flip });
    }
  return kit;
}
