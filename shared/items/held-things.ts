/**
 * What each weapon is to the figure that holds it, one row a weapon. Art draws the shape in its materials, and the page
 * swings it by its family. The build names whatever is held and has no row.
 */

/** Poses of sprites that hold a weapon; `unarmed` for worn items. Live figures use the family instead. */
export type PoseFamily = 'unarmed' | 'heavy' | 'crowbar' | 'knife' | 'pistol';

type Row = readonly [
  shape: string,
  materials: readonly [main: string, trim: string, handle: string],
  /** How live figures swing the weapon, or aim with it. */
  family: string,
];
type MeasuredRow = readonly [
  ...Row,
  /** Length on a figure, share of that length at which it is held, and number of hands. */
  measures: readonly [length: number, gripRow: number, hands: 1 | 2],
];
type FullRow = readonly [
  ...MeasuredRow,
  icon: readonly [shape: string, main: string, second: string],
  pose: PoseFamily,
  /** Colour for items that have none of their own. */
  tint: string,
  /** For the artists: the look, the holding hand, and what must not appear. */
  description: string,
];

/** Weapons drawn both on live figures and on sprites. */
// prettier-ignore
const EVERYWHERE = {
  crowbar:           ['crowbar',     ['steel', 'brick', 'brick'],  'heavy',  [54, 0.75, 2], ['crowbar', 'steel', 'slate'],  'crowbar', '#818990', 'Plain steel crowbar with one curved claw, held by its straight end in the right hand; no blade and no second hook.'],
  reinforcedCrowbar: ['wreckingBar', ['slate', 'silver', 'coal'],  'heavy',  [57, 0.75, 2], ['crowbar', 'silver', 'coral'], 'crowbar', '#414853', 'Dark crowbar with a bolted steel sleeve behind the claw, held in the right hand; never an axe blade.'],
  khomFaek:          ['club',        ['wood', 'amber', 'umber'],   'club',   [52, 0.86, 1], ['club', 'wood', 'umber'],      'heavy',   '#604226', 'Short dark hardwood club with a cord-wrapped grip, held low in the right hand; no nails, no hook and no metal head.'],
  restoredPistol:    ['sidearm',     ['iron', 'wood', 'wood'],     'pistol', [27, 0.7, 2],  ['pistol', 'iron', 'wood'],     'pistol',  '#454b50', 'Compact dark repaired pistol aimed level from the right hand with the left hand steadying it; no silencer, no scope and no muzzle flash.'],
  restoredBaton:     ['tapedBaton',  ['slate', 'bone', 'coal'],    'club',   [42, 0.87, 1], ['baton', 'slate', 'coral'],    'crowbar', '#383d42', 'Straight black police baton with a taped grip and a small side handle, held in the right hand; no hook and no blade.'],
  kitchenKnife:      ['chefKnife',   ['silver', 'steel', 'umber'], 'knife',  [29, 0.83, 1], ['knife', 'silver', 'wood'],    'knife',   '#969f9f', 'Broad kitchen knife with a dark wooden grip, held point forward in the right hand; short blade, no guard.'],
  surgicalKnife:     ['scalpel',     ['silver', 'sky', 'steel'],   'knife',  [24, 0.83, 1], ['scalpel', 'silver', 'sky'],   'knife',   '#aab7b9', 'Slender bright surgical knife with a ridged steel handle, held low in the right hand; no saw edge and no guard.'],
  nailedBat:         ['bat',         ['ochre', 'silver', 'umber'], 'heavy',  [60, 0.79, 2], ['bat', 'wood', 'silver'],      'heavy',   '#876649', 'Brown wooden bat with a few short nails near its thick end, held in the right hand; no hook, no chain and no axe blade.'],
} as const satisfies Record<string, FullRow>;

const OF_THE_SAMURAI = {
  sakuraKatana: ['katana', ['silver', 'amber', 'rose'], 'sword', [67, 0.79, 2]],
} as const satisfies Record<string, MeasuredRow>;

/** Weapons whose length is taken from their pictures. */
// prettier-ignore
const OF_THE_OUTER_DISTRICTS = {
  'gear-freightMace':          ['mace',          ['steel', 'orange', 'umber'],   'heavy'],
  'gear-cargoHook':            ['hook',          ['steel', 'wood', 'wood'],      'hook'],
  'gear-campusBlade':          ['fieldKnife',    ['silver', 'jade', 'coal'],     'shortBlade'],
  'gear-sportsBaton':          ['baton',         ['jade', 'paper', 'coal'],      'club'],
  'gear-runwaySpear':          ['lampSpear',     ['silver', 'amber', 'slate'],   'spear'],
  'gear-aircraftAxe':          ['axe',           ['steel', 'coral', 'coal'],     'heavy'],
  'gear-terminalPistol':       ['machinePistol', ['iron', 'sky', 'sky'],         'pistol'],
  'gear-mallHammer':           ['hammer',        ['steel', 'amber', 'wood'],     'heavy'],
  'gear-canalCrossbow':        ['crossbow',      ['steel', 'wood', 'wood'],      'crossbow'],
  'gear-factoryRifle':         ['rifle',         ['iron', 'wood', 'wood'],       'rifle'],
  'gear-railCutter':           ['railCutter',    ['steel', 'violet', 'coal'],    'heavyBlade'],
  'weapon-freightCutter':      ['strapCutter',   ['steel', 'orange', 'orange'],  'shortBlade'],
  'weapon-campusKnuckle':      ['knuckle',       ['amber', 'jade', 'jade'],      'knuckle'],
  'weapon-runwayKnife':        ['toolKnife',     ['silver', 'amber', 'amber'],   'shortBlade'],
  'weapon-canalSickle':        ['sickle',        ['silver', 'steel', 'wood'],    'hook'],
  'weapon-civicShortBlade':    ['sword',         ['silver', 'violet', 'violet'], 'shortBlade'],
  'weapon-cargoPike':          ['pike',          ['steel', 'orange', 'umber'],   'spear'],
  'weapon-campusPole':         ['pole',          ['wood', 'jade', 'jade'],       'pole'],
  'weapon-hangarLance':        ['lance',         ['silver', 'sky', 'steel'],     'spear'],
  'weapon-riverGlaive':        ['glaive',        ['silver', 'teal', 'wood'],     'glaive'],
  'weapon-railHalberd':        ['halberd',       ['silver', 'violet', 'umber'],  'glaive'],
  'weapon-terminalCompact':    ['flareGun',      ['coral', 'silver', 'coal'],    'pistol'],
  'weapon-civicServicePistol': ['servicePistol', ['denim', 'violet', 'violet'],  'pistol'],
} as const satisfies Record<string, Row>;

/** Each has its own motion, sound and blow; those of the outer districts have them by family. */
export type BaseWeapon = keyof typeof EVERYWHERE | keyof typeof OF_THE_SAMURAI;

type CommonRow = (typeof EVERYWHERE)[keyof typeof EVERYWHERE];
type Measured = CommonRow | (typeof OF_THE_SAMURAI)[keyof typeof OF_THE_SAMURAI];
type OuterRow = (typeof OF_THE_OUTER_DISTRICTS)[keyof typeof OF_THE_OUTER_DISTRICTS];
type AnyRow = Measured | OuterRow;

export interface HeldThing {
  shape: AnyRow[0];
  materials: AnyRow[1];
  family: AnyRow[2];
}

/** The families of the outer districts' weapons. */
export type OuterFamily = OuterRow[2];

export interface OuterWeapon extends HeldThing {
  family: OuterFamily;
}

export interface MeasuredWeapon extends HeldThing {
  length: number;
  gripRow: number;
  twoHand: boolean;
}

export interface CommonWeapon extends MeasuredWeapon {
  icon: CommonRow[4];
  pose: PoseFamily;
  tint: string;
  description: string;
}

const plain = ([shape, materials, family]: AnyRow): HeldThing => ({ shape, materials, family });

function measured(row: Measured): MeasuredWeapon {
  const [length, gripRow, hands] = row[3];
  return { ...plain(row), length, gripRow, twoHand: hands === 2 };
}

function common(row: CommonRow): CommonWeapon {
  const [, , , , icon, pose, tint, description] = row;
  return { ...measured(row), icon, pose, tint, description };
}

const each = <Kind, Made>(
  rows: Readonly<Record<string, Kind>>,
  make: (row: Kind) => Made,
): Readonly<Record<string, Made>> => Object.fromEntries(Object.entries(rows).map(([id, row]) => [id, make(row)]));

/** Weapons drawn both on live figures and on sprites. */
export const COMMON_WEAPONS = each(EVERYWHERE, common);

/** Weapons with a length in their row. */
export const MEASURED_WEAPONS = each({ ...EVERYWHERE, ...OF_THE_SAMURAI }, measured);

export const OUTER_WEAPONS = each(OF_THE_OUTER_DISTRICTS, (row: OuterRow): OuterWeapon => ({
  ...plain(row),
  family: row[2],
}));

export const HELD_THINGS: Readonly<Record<string, HeldThing>> = { ...MEASURED_WEAPONS, ...OUTER_WEAPONS };
