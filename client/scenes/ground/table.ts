import type { Box } from '../../../shared/districts/footprint.ts';
import type { Point } from '../../../shared/types/world.ts';

/**
 * The ground details of a district. They are painted once into the ground, so they cost nothing per frame. Walkable
 * ground stays flat and simple. Pictures have the names of `art/ground`.
 */
export interface GroundTable {
  /** Flat marks on walkable ground, the lowest first. */
  flat: readonly Layer[];
  /** The look of closed plots; a building can have its own, by its art key. */
  plot?: Plot;
  plots?: Readonly<Record<string, Partial<Plot>>>;
  shore?: Shore;
  /** Single things at places where nobody walks. The point is their northern corner. */
  placed?: readonly (Point & { picture: string })[];
  /** A fence around the whole district, open at its gates. */
  border?: Border;
  /** Vehicle types of the wrecks, in order. */
  wrecks?: readonly string[];
}

/**
 * Fence pieces, two tiles long, in both directions: `far` behind the district, `near` in front of it, where it must not
 * hide people.
 */
export interface Border {
  far: readonly string[];
  near: readonly string[];
}

export type Layer = Scatter | Throughout | Paving | Lines;

/** "kerb" is open ground beside a road, "bank" land beside water, "yard" the ground of closed plots. */
export type Where = 'open' | 'road' | 'kerb' | 'yard' | 'bank' | 'bridge' | 'water';

/** Randomly scattered pictures: on average one on `every` tiles of that kind. */
export interface Scatter {
  strewn: readonly string[];
  on: Where;
  every: number;
  within?: Box;
  /** Cut at the edge of that kind of ground, for large stains. */
  kept?: boolean;
  /** Left out if a building, wreck, lamp or another one is in the way. */
  bulky?: boolean;
}

/** Pictures so frequent that one is always visible, for things that characterise the district. */
export interface Throughout {
  throughout: readonly string[];
}

/** One of these pictures on each tile. */
export interface Paving {
  paved: readonly string[];
  on?: Where;
  within?: Box;
}

/** Painted lines, in tiles. Gaps between dashes are as long as the dashes unless `gap` is given. */
export interface Lines {
  lines: readonly (readonly [x: number, y: number, toX: number, toY: number])[];
  colour: string;
  width: number;
  dash?: number;
  gap?: number;
}

export interface Plot {
  /** The area of the building, in tiles from the northern corner: wings along both far sides, or a block. */
  house: { wings: readonly [x: number, y: number] } | { block: readonly [x: number, y: number] };
  /** One picture per tile. */
  floor: readonly string[];
  /** Fences at the front: pictures one tile long, drawn for both directions as `<name>-x` and `<name>-y`. */
  fence: readonly string[];
  /** Low kerbs at the back, as people in front are drawn above them. */
  kerb: readonly string[];
  /** Things in the yard; repeated names are more frequent. `full` is the fraction of the yard that they fill. */
  goods: readonly string[];
  full: number;
}

/** Edges of water: pictures one tile long in both directions. */
export interface Shore {
  /** The wall or bank that falls to the water. */
  edge: readonly string[];
  /** On both sides of a bridge. */
  parapet?: string;
}
