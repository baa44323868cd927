/**
 * How the rig's art is laid out. A sheet shows one thing, worn on one body, from all eight sides: a column for each of
 * `RIG_DIRECTIONS`, a row for each part of the body that it covers. Every cell has its joint at the same place, so that
 * what is worn lies on the body without being fitted.
 */
export const RIG_DIRECTIONS = [
  'south',
  'south-east',
  'east',
  'north-east',
  'north',
  'north-west',
  'west',
  'south-west',
] as const;

export interface Cell {
  width: number;
  height: number;
  /** The joint by which the part hangs: hips for trunk, head and back; shoulder, wrist, hip and ankle for the limbs. */
  jointX: number;
  jointY: number;
}

const cell = (width: number, height: number, jointX: number, jointY: number): Cell => ({
  width,
  height,
  jointX,
  jointY,
});

/** Limbs hang straight down in their cells; both sides of the body share them. */
export const CELLS = {
  trunk: cell(56, 72, 28, 40),
  head: cell(56, 76, 28, 68),
  back: cell(64, 72, 32, 52),
  arm: cell(20, 44, 10, 8),
  hand: cell(16, 16, 8, 6),
  leg: cell(24, 52, 12, 8),
  foot: cell(24, 18, 12, 8),
} satisfies Record<string, Cell>;

export type CellName = keyof typeof CELLS;

/** One art pixel is two pixels of the 192 × 192 frame in which poses are reckoned. */
export const ART_PIXEL = 2;

/** The colours in which the bare body is drawn; a player's own take their place. */
export const BODY_TONES = {
  skin: [0xbf865e, 0xcd9065, 0xeca674],
  shirt: [0xb9a988, 0xe3d8ba, 0xf3ecd6],
  /** Hair and trousers. */
  dark: [0x2f343e, 0x414853, 0x596270],
} as const;

/** Weapons stand upright, or point to the right where they are shot; seen flat, and turned by an eighth. */
export const WEAPON_CELL = { width: 96, height: 96, gripX: 48, gripY: 56 } as const;

type Point = readonly [x: number, y: number];

/** Joints in art pixels; x to the right and y down from the middle of the hips. */
export interface BodyJoints {
  neck: Point;
  shoulder: Record<'l' | 'r', Point>;
  hip: Record<'l' | 'r', Point>;
}

export interface BodyPlan {
  /** From the ground up to the hips. */
  stand: number;
  arm: readonly [upper: number, lower: number];
  leg: readonly [upper: number, lower: number];
  joints: Record<(typeof RIG_DIRECTIONS)[number], BodyJoints>;
}

/** `bodies.json`: the bare bodies by skin. */
export type BodyPlans = Record<'male-02' | 'female-01', BodyPlan>;

/** Where a sheet lies under the rig's art. Fashions have a colon in their name. */
export const wearSheet = (skinId: string, id: string): string => `wear/${skinId}/${id.replace(':', '-')}.png`;
