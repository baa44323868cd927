/*
 * Builds pictures of held weapons from simple solids and says where hands hold them. Each row of
 * the table gives a shape, two tones and a reach; `held` turns these into limbs, blocks and balls
 * on a stage whose origin is the grip. `weaponPicture` returns that whole frame, and `weaponArt`
 * gives the grip, tip and support points in the same frame's pixels, so the two belong together
 * and must change together. `heldArt` draws the same solids, optionally turned, but cuts them to
 * the proportions in `BUILT_IN_WEAPONS`.
 */
import { BUILT_IN_WEAPONS } from '../../client/rig-rework-v1/held/generated-weapon.ts';
import type { ExpansionWeaponArt } from '../../client/rig-rework-v1/equipment-art.ts';
import type { Ramp } from '../kit/color.ts';
import { of, type Tone } from '../kit/palette.ts';
import { bounds, crop, type Raster } from '../kit/raster.ts';
import { Stage, type Vec } from '../kit/solid.ts';
import { block } from './carried.ts';
import { VIEW } from './figure.ts';
import { unlined } from './rig-cells.ts';

/** Weapons as they are held: the grip at the origin, the business end `reach` pixels away from it. */

type Shape =
  | 'club'
  | 'crowbar'
  | 'bat'
  | 'baton'
  | 'knife'
  | 'scalpel'
  | 'sword'
  | 'katana'
  | 'mace'
  | 'hook'
  | 'axe'
  | 'hammer'
  | 'cutter'
  | 'spear'
  | 'pole'
  | 'glaive'
  | 'sickle'
  | 'knuckle'
  | 'pistol'
  | 'rifle'
  | 'crossbow';

/**
 * `shape` alone decides the drawing, while `family` is only passed on as the motion family. The
 * two may differ: `weapon-civicShortBlade` is drawn as a sword but moves as a `shortBlade`.
 */
type Row = readonly [shape: Shape, tone: Tone, trim: Tone, reach: number, family: string];

// prettier-ignore
export const WEAPONS: Record<string, Row> = {
  khomFaek:          ['club',    'wood',   'umber',  22, 'club'],
  sakuraKatana:      ['katana',  'silver', 'rose',   27, 'sword'],
  nailedBat:         ['bat',     'wood',   'silver', 24, 'heavy'],
  restoredBaton:     ['baton',   'coal',   'steel',  18, 'club'],
  kitchenKnife:      ['knife',   'silver', 'umber',  12, 'knife'],
  surgicalKnife:     ['scalpel', 'paper',  'steel',  10, 'knife'],
  restoredPistol:    ['pistol',  'asphalt','coal',    9, 'pistol'],
  reinforcedCrowbar: ['crowbar', 'slate',  'orange', 22, 'heavy'],
  crowbar:           ['crowbar', 'steel',  'brick',  21, 'heavy'],

  'gear-freightMace':        ['mace',     'iron',   'orange', 22, 'heavy'],
  'gear-cargoHook':          ['hook',     'steel',  'wood',   15, 'hook'],
  'gear-campusBlade':        ['knife',    'silver', 'jade',   14, 'shortBlade'],
  'gear-sportsBaton':        ['baton',    'coral',  'paper',  18, 'club'],
  'gear-runwaySpear':        ['spear',    'steel',  'amber',  32, 'spear'],
  'gear-aircraftAxe':        ['axe',      'silver', 'coral',  23, 'heavy'],
  'gear-terminalPistol':     ['pistol',   'asphalt','sky',     9, 'pistol'],
  'gear-mallHammer':         ['hammer',   'iron',   'amber',  25, 'heavy'],
  'gear-canalCrossbow':      ['crossbow', 'wood',   'steel',  14, 'crossbow'],
  'gear-factoryRifle':       ['rifle',    'iron',   'wood',   20, 'rifle'],
  'gear-railCutter':         ['cutter',   'steel',  'orange', 29, 'heavyBlade'],
  'weapon-freightCutter':    ['knife',    'steel',  'orange', 13, 'shortBlade'],
  'weapon-campusKnuckle':    ['knuckle',  'amber',  'jade',    4, 'knuckle'],
  'weapon-runwayKnife':      ['knife',    'silver', 'amber',  13, 'shortBlade'],
  'weapon-canalSickle':      ['sickle',   'silver', 'wood',   15, 'hook'],
  'weapon-civicShortBlade':  ['sword',    'silver', 'violet', 19, 'shortBlade'],
  'weapon-cargoPike':        ['spear',    'iron',   'orange', 33, 'spear'],
  'weapon-campusPole':       ['pole',     'wood',   'jade',   30, 'pole'],
  'weapon-hangarLance':      ['spear',    'sky',    'amber',  34, 'spear'],
  'weapon-riverGlaive':      ['glaive',   'silver', 'teal',   31, 'glaive'],
  'weapon-railHalberd':      ['glaive',   'iron',   'violet', 32, 'glaive'],
  'weapon-terminalCompact':  ['pistol',   'steel',  'sky',     8, 'pistol'],
  'weapon-civicServicePistol': ['pistol', 'denim',  'violet',  9, 'pistol'],
};

/**
 * These get a second hand 9 pixels below the grip, which lies on the shaft because the shaft runs
 * down to −24.
 */
const LONG = new Set<Shape>(['spear', 'pole', 'glaive']);
/**
 * These extend sideways from the grip instead of upwards, so `reach` is measured along `out`.
 */
const SHOT = new Set<Shape>(['pistol', 'rifle', 'crossbow']);

/**
 * The id must be in `WEAPONS`; an unknown one throws here, as there is no row to read.
 */
export const isShot = (id: string): boolean => SHOT.has(WEAPONS[id]![0]);

/** Room for a pike; the grip lies a little below the middle. */
const FRAME = { width: 96, height: 96, gripX: 48, gripY: 56 } as const;

/**
 * Left uncropped, since cropping would shift the picture against the points from `weaponArt`.
 */
export const weaponPicture = (id: string): Raster => held(WEAPONS[id]!, 0);

type Point = [x: number, y: number];

/** Where a weapon is held, and which way it points; `path` is its picture. */
export function weaponArt(id: string, path: string): ExpansionWeaponArt {
  const [shape, , , reach, motionFamily] = WEAPONS[id]!;
  const { gripX, gripY } = FRAME;
  // Rows count downwards, so `up` is subtracted. The arguments come in the opposite order to those
  // of `at` in `held`. A pistol with reach 9 has its tip at `at(9, 3)`, which is pixel (57, 53).
  const at = (out: number, up: number): Point => [gripX + out, gripY - up];
  const shouldered = shape === 'rifle' || shape === 'crossbow';
  // Spreading `false` adds nothing, so a weapon without a second hold has no `support` or `stock`
  // key at all.
  return {
    path,
    grip: at(0, 0),
    tip: SHOT.has(shape) ? at(reach, 3) : at(0, reach),
    worldLength: reach * 2,
    motionFamily,
    ...(LONG.has(shape) && { support: at(0, -9) }),
    ...(shouldered && { support: at(8, 2), stock: at(-9, 1) }),
  };
}

function held([shape, tone, trim, reach]: Row, turn: number): Raster {
  const { width, height, gripX, gripY } = FRAME;
  const stage = new Stage(width, height, VIEW, gripX, gripY);
  // The turn is around the upright axis: heights stay as they are, and only `out` and `deep` are
  // mixed.
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const [main, second] = [of[tone], of[trim]];
  /** `out` is the side to which an edge or a hook looks, `up` towards the tip. */
  const at = (up: number, out = 0, deep = 0): Vec => [out * cos - deep * sin, out * sin + deep * cos, up];
  // With `end` left out the rod keeps one thickness; a different `end` makes it taper or swell.
  const rod = (from: number, to: number, thick: number, ramp: Ramp, end = thick): void =>
    stage.limb(at(from), at(to), thick, end, { ramp, part: 1 });
  const bar = (a: Vec, b: Vec, thick: number, ramp: Ramp, end = thick): void =>
    stage.limb(a, b, thick, end, { ramp, part: 2 });
  // `up` and `out` are the middle, `high`, `wide` and `deep` half sizes. The upright axis needs no
  // `at`, as turning leaves it unchanged.
  const slab = (up: number, out: number, high: number, wide: number, ramp: Ramp, deep = 0.7): void =>
    block(stage, at(up, out), at(0, wide), at(0, 0, deep), [0, 0, high], { ramp, part: 3 });
  const handle = (down = -4): void => rod(down, 3, 1.2, second);

  switch (shape) {
    case 'club':
      rod(-3, 4, 1.2, second);
      rod(4, reach, 1.4, main, 2.3);
      break;
    case 'bat':
      rod(-5, 6, 1.1, main);
      rod(6, reach, 1.3, main, 2.5);
      for (const [up, out] of [
        [reach - 2, 3],
        [reach - 5, -3],
        [reach - 8, 3],
      ] as const)
        bar(at(up), at(up, out), 0.6, second);
      break;
    case 'baton':
      handle();
      rod(3, reach, 1.3, main);
      bar(at(4), at(4, 3.4), 0.9, main);
      break;
    case 'crowbar':
      rod(-8, reach - 3, 1.1, main);
      rod(-3, 3, 1.4, second);
      // The claw rises outwards and then bends back down: with reach 22 it goes from height 19 to
      // 22 and ends at 19.4, 5 to the side.
      bar(at(reach - 3), at(reach, 2.4), 1.2, main);
      bar(at(reach, 2.4), at(reach - 2.6, 5), 1.1, main, 0.7);
      break;
    case 'knife':
    case 'scalpel':
      rod(-2.5, 2, shape === 'knife' ? 1.2 : 0.9, second);
      // Middle and half height are chosen so that the blade runs from 2.5 to `reach`: with reach
      // 12, 7.25 ± 4.75.
      slab((reach + 2.5) / 2, 0.3, (reach - 2.5) / 2, shape === 'knife' ? 1.5 : 0.9, main);
      bar(at(reach - 1), at(reach + 1, -0.5), 0.9, main, 0.4);
      break;
    case 'sword':
    case 'katana':
      rod(shape === 'katana' ? -7 : -3.5, 2, 1.1, second);
      slab(2.6, 0, 0.6, 2.6, of.amber, 1.4);
      // The blade is a chain of short pieces, so that it can bend. The offset grows with the
      // square of the height: a katana of reach 27 is 0.3 aside at height 9 and 2.4 at the tip,
      // while a sword stays straight. Only the last two pieces taper.
      for (let up = 3; up < reach; up++)
        bar(
          at(up, (up / reach) ** 2 * (shape === 'katana' ? 2.4 : 0)),
          at(up + 1, ((up + 1) / reach) ** 2 * (shape === 'katana' ? 2.4 : 0)),
          1.1,
          main,
          up > reach - 3 ? 0.5 : 1.1,
        );
      break;
    case 'mace':
      rod(-5, reach - 4, 1.2, second);
      stage.ball(at(reach - 3), [3.6, 0, 0], [0, 3.6, 0], [0, 0, 4], { ramp: main, part: 2 });
      for (const out of [-4.4, 4.4]) bar(at(reach - 3), at(reach - 3, out), 1, main, 0.6);
      break;
    case 'hammer':
      rod(-7, reach - 3, 1.2, of.wood);
      slab(reach - 3, 0, 2.8, 5.4, main, 2.6);
      // Slightly higher and deeper than the head, so that the band stands out from it.
      slab(reach - 3, 0, 3, 1, second, 2.8);
      break;
    case 'axe':
      rod(-7, reach, 1.2, second);
      slab(reach - 4, 3, 3.6, 2.6, main);
      slab(reach - 4, 5.6, 4.6, 0.8, of.paper);
      break;
    case 'cutter':
      rod(-8, 4, 1.3, second);
      slab((reach + 4) / 2, 0.8, (reach - 4) / 2, 2.4, main);
      slab((reach + 4) / 2, 3, (reach - 6) / 2, 0.6, of.paper);
      break;
    case 'hook':
    case 'sickle': {
      handle();
      rod(3, reach - 5, 1, main);
      const round = shape === 'sickle' ? 6 : 3.6;
      for (let i = 0; i < 8; i++) {
        // The angle starts at π, where the arc meets the end of the shaft at `out` 0. It passes
        // over the top and runs 15% beyond a half circle, so the point ends below the height at
        // which the arc began.
        const [a, b] = [i / 8, (i + 1) / 8].map((share) => Math.PI * (1 - share * 1.15));
        bar(
          at(reach - 5 + Math.sin(a!) * round, round + Math.cos(a!) * round),
          at(reach - 5 + Math.sin(b!) * round, round + Math.cos(b!) * round),
          1.2 - i * 0.08,
          main,
        );
      }
      break;
    }
    case 'spear':
    case 'pole':
    case 'glaive':
      rod(-24, shape === 'pole' ? reach : reach - 8, 1.1, shape === 'pole' ? main : of.wood);
      // A pole has bands near both ends and above the grip; the others have one collar where the
      // wooden shaft ends and the head begins.
      if (shape === 'pole') for (const up of [reach - 1, -22, 6]) rod(up - 2, up, 1.6, second);
      else rod(reach - 10, reach - 8, 1.7, second);
      if (shape === 'spear') rod(reach - 8, reach, 2, main, 0.5);
      if (shape === 'glaive') {
        slab(reach - 4, 1.4, 5, 2, main);
        bar(at(reach), at(reach + 2, -0.4), 1.4, main, 0.5);
      }
      break;
    case 'knuckle':
      for (const out of [-2, 0, 2])
        stage.ball(at(0.6, out), [1.5, 0, 0], [0, 1.8, 0], [0, 0, 1.8], { ramp: main, part: 1 });
      break;
    case 'pistol':
      slab(3, reach / 2 - 1, 1.2, reach / 2 + 2, main, 1);
      slab(2, reach / 2 - 1.6, 0.8, reach / 2 - 0.6, second, 1);
      slab(-0.6, -1.4, 3, 1.3, second, 1);
      slab(4.4, reach - 0.4, 0.5, 0.6, second);
      break;
    case 'rifle':
      slab(2.4, reach / 2, 1.1, reach / 2, main, 1);
      slab(1.6, 2, 2, 4.4, second, 1.3);
      slab(0.6, -7, 2.4, 4, second, 1.3);
      slab(-1.6, 4, 2.4, 1.2, main, 1);
      break;
    case 'crossbow':
      slab(2, reach / 2 - 4, 1.2, reach / 2 + 5, main, 1.3);
      // The bow is four arms meeting at the front end: this pair spreads in depth, the next one up
      // and down. Unturned, only the latter pair spreads upright in the side view.
      bar(at(2, reach - 3, -9), at(2, reach - 1), 1.1, second);
      bar(at(2, reach - 3, 9), at(2, reach - 1), 1.1, second);
      bar(at(8, reach - 5), at(2, reach - 1), 1, second);
      bar(at(-5, reach - 5), at(2, reach - 1), 1, second);
      break;
  }
  return unlined(stage);
}

/** A weapon in the proportions in which the page draws it: as long, and held as far down, as its table says. */
export function heldArt(id: string, turned: boolean): Raster {
  // Weapons that shoot turn by 0.3, which keeps about 96% of their sideways length; the others
  // turn by an eighth of a circle, which leaves about 71% of an edge's width.
  const picture = held(WEAPONS[id]!, turned ? (isShot(id) ? 0.3 : Math.PI / 4) : 0);
  const { left, right, top } = bounds(picture);
  // The id must be in this table as well as in `WEAPONS`, and the family tested below is this
  // table's.
  const { length, gripRow, family } = BUILT_IN_WEAPONS[id]!;
  if (family === 'pistol') return crop(picture, bounds(picture));
  const high = Math.round(length / 2);
  // Puts the grip at the share `gripRow` of the height, but never starts below the topmost pixel,
  // so the tip is not cut off. With length 40 and `gripRow` 0.75, `high` is 20 and the cut starts
  // at row 41; if the picture begins at 38, it covers rows 38 to 57 instead, and whatever lies
  // lower is lost.
  const first = Math.min(top, Math.round(FRAME.gripY - gripRow * high));
  return crop(picture, { left, right, top: first, bottom: first + high });
}
