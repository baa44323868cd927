import type { ExpansionWeaponArt } from '../../../client/rig-rework-v1/equipment-art.ts';
import { BUILT_IN_WEAPONS, type RigWeaponCatalog } from '../../../client/rig-rework-v1/held/generated-weapon.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Output } from '../../kit/output.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { crop, type Raster } from '../../kit/raster.ts';
import { smoothed, stitched, type Thread } from '../../kit/stitches.ts';
import { type Drawing, DRAWINGS, END_ON, type Shape } from './weapon-drawings.ts';

/** Every weapon of the live character: its drawing, its materials, and how it is swung. */

type Row = readonly [shape: Shape, main: Tone, trim: Tone, handle: Tone, family: string];

// prettier-ignore
export const WEAPONS: Record<string, Row> = {
  khomFaek:          ['club',        'wood',   'amber',  'umber',  'club'],
  sakuraKatana:      ['katana',      'silver', 'amber',  'rose',   'sword'],
  nailedBat:         ['bat',         'ochre',  'silver', 'umber',  'heavy'],
  restoredBaton:     ['tapedBaton',  'slate',  'bone',   'coal',   'club'],
  kitchenKnife:      ['chefKnife',   'silver', 'steel',  'umber',  'knife'],
  surgicalKnife:     ['scalpel',     'silver', 'sky',    'steel',  'knife'],
  restoredPistol:    ['sidearm',     'iron',   'wood',   'wood',   'pistol'],
  reinforcedCrowbar: ['wreckingBar', 'slate',  'silver', 'coal',   'heavy'],
  crowbar:           ['crowbar',     'steel',  'brick',  'brick',  'heavy'],

  'gear-freightMace':        ['mace',       'steel',  'orange', 'umber',  'heavy'],
  'gear-cargoHook':          ['hook',       'steel',  'wood',   'wood',   'hook'],
  'gear-campusBlade':        ['fieldKnife', 'silver', 'jade',   'coal',   'shortBlade'],
  'gear-sportsBaton':        ['baton',      'jade',   'paper',  'coal',   'club'],
  'gear-runwaySpear':        ['lampSpear',  'silver', 'amber',  'slate',  'spear'],
  'gear-aircraftAxe':        ['axe',        'steel',  'coral',  'coal',   'heavy'],
  'gear-terminalPistol':     ['machinePistol', 'iron', 'sky',   'sky',    'pistol'],
  'gear-mallHammer':         ['hammer',     'steel',  'amber',  'wood',   'heavy'],
  'gear-canalCrossbow':      ['crossbow',   'steel',  'wood',   'wood',   'crossbow'],
  'gear-factoryRifle':       ['rifle',      'iron',   'wood',   'wood',   'rifle'],
  'gear-railCutter':         ['railCutter', 'steel',  'violet', 'coal',   'heavyBlade'],
  'weapon-freightCutter':    ['strapCutter', 'steel', 'orange', 'orange', 'shortBlade'],
  'weapon-campusKnuckle':    ['knuckle',    'amber',  'jade',   'jade',   'knuckle'],
  'weapon-runwayKnife':      ['toolKnife',  'silver', 'amber',  'amber',  'shortBlade'],
  'weapon-canalSickle':      ['sickle',     'silver', 'steel',  'wood',   'hook'],
  'weapon-civicShortBlade':  ['sword',      'silver', 'violet', 'violet', 'shortBlade'],
  'weapon-cargoPike':        ['pike',       'steel',  'orange', 'umber',  'spear'],
  'weapon-campusPole':       ['pole',       'wood',   'jade',   'jade',   'pole'],
  'weapon-hangarLance':      ['lance',      'silver', 'sky',    'steel',  'spear'],
  'weapon-riverGlaive':      ['glaive',     'silver', 'teal',   'wood',   'glaive'],
  'weapon-railHalberd':      ['halberd',    'silver', 'violet', 'umber',  'glaive'],
  'weapon-terminalCompact':  ['flareGun',   'coral',  'silver', 'coal',   'pistol'],
  'weapon-civicServicePistol': ['servicePistol', 'denim', 'violet', 'violet', 'pistol'],
};

const EDGE = 0xf4f0e2;

function threadOf([, main, trim, handle]: Row): Thread {
  const [k, a, b, c] = of[main];
  const [, x, y, z] = of[trim];
  const [, p, q, r] = of[handle];
  return { a, b, c, k, x, y, z, p, q, r, w: EDGE };
}

/** One pixel of the drawing becomes two, as many as the page's frame has. */
const SCALE = 2;

export function weaponPicture(id: string): Raster {
  const row = WEAPONS[id]!;
  const picture = smoothed(stitched(DRAWINGS[row[0]].rows, threadOf(row)));
  const known = own(BUILT_IN_WEAPONS, id);
  if (!known) return picture;
  /** The page stretches these to an odd length: cut to it, they keep their pixels. */
  const { width, height } = picture;
  const [right, bottom] = known.family === 'pistol' ? [known.length, height] : [width, known.length];
  return crop(picture, { left: 0, top: 0, right, bottom });
}

type Point = [x: number, y: number];
const point = ([x, y]: readonly [number, number]): Point => [x * SCALE, y * SCALE];

/** Whatever shoots, as it is seen along its barrel: by who it is aimed at, and from behind. */
export const endOnArt = (out: Output, root: string): RigWeaponCatalog['endOn'] =>
  Object.fromEntries(
    Object.entries(END_ON).map(([side, drawings]) => [
      side,
      Object.fromEntries(
        Object.entries(WEAPONS).flatMap(([id, row]) => {
          const drawing = own(drawings, row[4]);
          if (!drawing) return [];
          const { path } = out.picture(
            `${root}/${id}/end-on-${side}.png`,
            smoothed(stitched(drawing.rows, threadOf(row))),
          );
          return [[id, { path, grip: point(drawing.grip), tip: point(drawing.tip) }]];
        }),
      ),
    ]),
  );

/** Where a weapon is held, and which way it points; `path` is its picture. */
export function weaponArt(id: string, path: string): ExpansionWeaponArt {
  const [shape, , , , motionFamily] = WEAPONS[id]!;
  const { grip, tip, support, stock }: Drawing = DRAWINGS[shape];
  return {
    path,
    grip: point(grip),
    tip: point(tip),
    worldLength: Math.hypot(tip[0] - grip[0], tip[1] - grip[1]) * SCALE,
    motionFamily,
    ...(support && { support: point(support) }),
    ...(stock && { stock: point(stock) }),
  };
}
