import type { Box } from '../../../shared/districts/footprint.ts';
import type { Point } from '../../../shared/types/world.ts';

/**
 * What lies on the ground of a district. Everything is painted once, into the ground itself, so a frame costs no more
 * for it; where people walk it stays flat and quiet. Pictures are named as in `art/ground`.
 */
export interface GroundTable {
  /** Flat marks where people walk, the lowest first. */
  flat: readonly Layer[];
  /** How a closed plot looks; a house may have a yard of its own, by its art key. */
  plot?: Plot;
  plots?: Readonly<Record<string, Partial<Plot>>>;
  shore?: Shore;
  /** Things of which there is one, their northern corner on the point. They stand where nobody walks. */
  placed?: readonly (Point & { picture: string })[];
  /** A fence around the whole district, open at its gates. */
  border?: Border;
  /** What the wrecks on its roads once were, in their order. */
  wrecks?: readonly string[];
}

/** Pieces two tiles long, for both ways: `far` behind the district, `near` before it, where it must not hide anybody. */
export interface Border {
  far: readonly string[];
  near: readonly string[];
}

export type Layer = Scatter | Throughout | Paving | Lines;

/** "kerb" is open ground beside a road, "bank" land beside water, "yard" the ground of closed plots. */
export type Where = 'open' | 'road' | 'kerb' | 'yard' | 'bank' | 'bridge' | 'water';

/** Pictures strewn by the map's own seed: on average one on `every` tiles of that kind. */
export interface Scatter {
  strewn: readonly string[];
  on: Where;
  every: number;
  within?: Box;
  /** Cut off where that kind of ground ends: for broad spots that would look spilt on a road. */
  kept?: boolean;
  /** Left out where a house, a wreck, a lamp or another of them would stand in its middle. */
  bulky?: boolean;
}

/** Wherever one stands, a phone shows one of these: things that only this place has. */
export interface Throughout {
  throughout: readonly string[];
}

/** One picture a tile, each tile one of them. */
export interface Paving {
  paved: readonly string[];
  on?: Where;
  within?: Box;
}

/** Paint on the ground, in tiles. Dashes are as long as the gaps between them unless `gap` says more. */
export interface Lines {
  lines: readonly (readonly [x: number, y: number, toX: number, toY: number])[];
  colour: string;
  width: number;
  dash?: number;
  gap?: number;
}

export interface Plot {
  /** What the house takes, in tiles from the northern corner: wings along both far sides, or a block in the far half. */
  house: { wings: readonly [x: number, y: number] } | { block: readonly [x: number, y: number] };
  /** One picture a tile. */
  floor: readonly string[];
  /** Along the two sides that face the viewer: pictures a tile long, each drawn for both ways as `<name>-x` and `<name>-y`. */
  fence: readonly string[];
  /** Along the two far sides: low, since people before it are drawn over it. */
  kerb: readonly string[];
  /** What stands in the yard, each as often as it is named; `full` is the share of the yard that it fills. */
  goods: readonly string[];
  full: number;
}

/** Edges of the water, pictures a tile long, for both ways like fences. */
export interface Shore {
  /** The wall or bank that falls to the water. */
  edge: readonly string[];
  /** On both sides of a bridge. */
  parapet?: string;
}
