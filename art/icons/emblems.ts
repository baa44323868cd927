/*
 * Tables that give roles, skills and other parts of the game's interface their signs. A sign is a
 * shape name and two tones; `built` in `draw.ts` looks up the shape's function and hands it both
 * ramps, so a change here alters the picture without touching any drawing code. The keys of
 * `TRADES` are checked against the shared role types. The other tables accept any string as a key,
 * so there a misspelt key compiles and its sign is just not found.
 */
import type { EffectOf } from '../../shared/careers/survivor-builds.ts';
import type { SurvivorRoleId } from '../../shared/types/careers.ts';
import type { Tone } from '../kit/palette.ts';
import type { Sign } from './draw.ts';

/**
 * The skill names follow from the role's effects, so a new effect is a type error until it has a
 * sign. `Capitalize` changes just the first letter: `fieldrepair` becomes `Fieldrepair`, not
 * `FieldRepair`. The first two entries are what `badge` takes as its arguments.
 */
type Trade<Role extends SurvivorRoleId> = readonly [
  tone: Tone,
  sign: Sign,
  skills: Readonly<Record<Capitalize<EffectOf<Role>>, Sign>>,
];

/** Signs of the roles and of their skills. */
export const TRADES: { readonly [Role in SurvivorRoleId]: Trade<Role> } = {
  hunter: [
    'brick',
    ['crossbow', 'silver', 'wood'],
    {
      Interrupt: ['fist', 'sand', 'steel'],
      Mark: ['aim', 'coral', 'amber'],
      Cleave: ['slash', 'paper', 'amber'],
      Guardbreak: ['cracked', 'steel', 'amber'],
      Brace: ['shield', 'steel', 'amber'],
      Execute: ['twin', 'silver', 'amber'],
    },
  ],
  medic: [
    'jade',
    ['medkit', 'paper', 'coral'],
    {
      Heal: ['cross', 'paper', 'paper'],
      Stabilize: ['pulse', 'paper', 'coral'],
      Cleanse: ['drop', 'sky', 'paper'],
      Recoveryzone: ['haven', 'paper', 'leaf'],
      Triage: ['tag', 'paper', 'coral'],
      Evac: ['hands', 'coral', 'paper'],
    },
  ],
  engineer: [
    'ochre',
    ['wrench', 'silver', 'steel'],
    {
      Decoy: ['horn', 'paper', 'coral'],
      Trap: ['clamp', 'silver', 'coral'],
      Barricade: ['plank', 'wood', 'sand'],
      Fieldrepair: ['toolbox', 'coral', 'brick'],
      Pulse: ['waves', 'sky', 'paper'],
      Supplyzone: ['box', 'khaki', 'paper'],
    },
  ],
  runner: [
    'denim',
    ['shoes', 'coral', 'paper'],
    {
      Dash: ['speed', 'amber', 'paper'],
      Disengage: ['retreat', 'paper', 'amber'],
      Feint: ['twinmask', 'paper', 'violet'],
      Route: ['map', 'bone', 'coral'],
      Precision: ['aim', 'paper', 'amber'],
      Smoke: ['cloud', 'paper', 'steel'],
    },
  ],
  scavenger: [
    'plum',
    ['pack', 'ochre', 'amber'],
    {
      Salvage: ['scraps', 'steel', 'silver'],
      Survey: ['lens', 'amber', 'silver'],
      Fieldkit: ['pouchBelt', 'wood', 'umber'],
      Resourcecache: ['sack', 'sand', 'wood'],
      Distribution: ['gift', 'coral', 'amber'],
      Team: ['people', 'amber', 'jade'],
    },
  ],
};

/**
 * A key may mean another picture elsewhere: `journal` is a book here but a sheet of paper in
 * `MENU`. Look up a sign in the table of its own place.
 */
export const SYSTEMS: Record<string, Sign> = {
  journal: ['book', 'coral', 'amber'],
  training: ['weights', 'coral', 'amber'],
  radio: ['radio', 'jade', 'amber'],
  collection: ['medal', 'amber', 'coral'],
  shortcuts: ['keypad', 'amber', 'jade'],
};

/**
 * `crossbowPin` has the same sign as the hunter role, and the two look alike unless their
 * backgrounds differ.
 */
export const TECHNIQUES: Record<string, Sign> = {
  fistsShove: ['fist', 'tan', 'coral'],
  bladeWithdrawal: ['knife', 'silver', 'wood'],
  swordRiposte: ['sword', 'silver', 'coral'],
  bluntInterrupt: ['bat', 'wood', 'silver'],
  breachChop: ['axe', 'silver', 'wood'],
  reachSetpoint: ['spear', 'silver', 'wood'],
  hookDrawaside: ['hook', 'silver', 'orange'],
  pistolCover: ['pistol', 'silver', 'wood'],
  rifleBracedshot: ['rifle', 'steel', 'wood'],
  crossbowPin: ['crossbow', 'silver', 'wood'],
};

/**
 * The two stages of fatigue share a shape, and the main tone alone tells them apart: amber for
 * high, coral for full. `training` repeats the sign in `SYSTEMS`, so change both to keep them
 * alike.
 */
export const EFFECTS: Record<string, Sign> = {
  starving: ['empty', 'silver', 'coral'],
  'fatigue-full': ['weary', 'coral', 'sky'],
  'fatigue-high': ['weary', 'amber', 'sky'],
  training: ['weights', 'coral', 'amber'],
  'food-fried-rice': ['bowl', 'lemon', 'coral'],
  'food-basil-egg': ['eggRice', 'moss', 'coral'],
  'food-chicken-soup': ['soup', 'amber', 'jade'],
  'food-free-meal': ['bowl', 'paper', 'jade'],
};

/** The tabs of the game's menu, by the panel that they open. */
export const MENU: Record<string, Sign> = {
  town: ['house', 'bone', 'coral'],
  bag: ['pack', 'ochre', 'amber'],
  character: ['book', 'coral', 'amber'],
  stats: ['medal', 'amber', 'coral'],
  map: ['map', 'bone', 'coral'],
  pets: ['paw', 'amber', 'sand'],
  journal: ['paper', 'bone', 'coral'],
  vehicles: ['scooter', 'jade', 'paper'],
  group: ['people', 'jade', 'coral'],
  friends: ['hands', 'coral', 'jade'],
  mail: ['letter', 'paper', 'steel'],
  rankings: ['cup', 'amber', 'wood'],
  help: ['query', 'amber', 'coral'],
  wiki: ['book', 'jade', 'amber'],
  discord: ['bubble', 'violet', 'paper'],
  more: ['dots', 'paper', 'amber'],
  market: ['coins', 'amber', 'lemon'],
  'login-rewards': ['gift', 'coral', 'amber'],
  settings: ['gear', 'silver', 'amber'],
};
