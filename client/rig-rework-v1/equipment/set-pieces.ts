import type { Box } from '../../pixels/layer.ts';

/** The equipment sets of the outer districts: the pieces for each slot, and their place on the part that they cover. */

/** In the order in which people dress. */
export const SET_PIECES = {
  pants: ['pelvis', 'lt', 'rt', 'ls', 'rs'],
  armor: ['torso', 'lu', 'ru'],
  arms: ['lf', 'rf'],
  hands: ['lh', 'rh'],
  feet: ['lp', 'rp'],
  head: ['helmet'],
  belt: ['belt'],
  bag: ['bag', 'straps'],
} as const;

export type SetSlot = keyof typeof SET_PIECES;
export type SetPiece = (typeof SET_PIECES)[SetSlot][number];

/** Boots have no fixed place, as they are aligned with the leg's axis. */
export const PIECE_PLACES: Readonly<Record<Exclude<SetPiece, 'lp' | 'rp'>, Box>> = {
  /** Larger than a head, as brims and visors stick out. */
  helmet: [64, -15, 64, 68],
  torso: [72, 48, 49, 51],
  lu: [66, 50, 20, 40],
  ru: [107, 50, 20, 40],
  lf: [66, 80, 20, 33],
  rf: [109, 80, 20, 33],
  lh: [68, 105, 15, 17],
  rh: [110, 105, 15, 17],
  belt: [74, 100, 46, 17],
  pelvis: [74, 100, 45, 37],
  lt: [77, 136, 20, 23],
  rt: [98, 136, 20, 23],
  ls: [77, 153, 20, 24],
  rs: [98, 153, 20, 24],
  bag: [78, 52, 36, 52],
  straps: [76, 51, 40, 50],
};
export const HER_TORSO: Box = [75, 48, 43, 51];
