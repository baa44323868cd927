import type { Ramp } from '../kit/color.ts';
import type { Decay } from './cast/decay.ts';
import type { Growth } from './cast/growth.ts';

/** Proportions relative to an adult of average build. */
export interface Build {
  height: number;
  shoulders: number;
  belly: number;
  hips: number;
  limbs: number;
  head: number;
  /** How much lower the shoulders are, in pixels. */
  slope?: number;
}

/**
 * Something worn over the shirt: returns its material at a point of the trunk, or undefined where it covers nothing.
 * `height` runs from 0 (hips) to 1 (neck).
 */
export type Layer = (height: number, side: number, front: number) => Ramp | readonly [Ramp, number] | undefined;

export type HairStyle =
  | 'none'
  | 'crop'
  | 'part'
  | 'spike'
  | 'wave'
  | 'undercut'
  | 'ring'
  | 'bob'
  | 'long'
  | 'ponytail'
  | 'bun'
  | 'pixie'
  | 'curls';

export type HelmetKind = 'docker' | 'player' | 'pilot' | 'guard';

export type HatKind =
  | HelmetKind
  | 'cap'
  | 'hardhat'
  | 'straw'
  | 'bucket'
  | 'chef'
  | 'nurse'
  | 'helmet'
  | 'peaked'
  | 'beanie'
  | 'hood'
  | 'bandana'
  | 'welder'
  | 'weldingHood'
  | 'hairnet'
  | 'rabbit'
  | 'riot'
  | 'headset'
  | 'kabuto';

export type FaceMark =
  | 'glasses'
  | 'shades'
  | 'goggles'
  | 'moustache'
  | 'beard'
  | 'mask'
  /** Part of a mask. */
  | 'filter'
  | 'stain'
  | 'respirator'
  | 'wrinkles'
  | 'lips'
  | 'scar';

export type BackKind = 'pack' | 'box' | 'tank' | 'frame' | 'quiver' | 'sack' | 'radio' | 'basket';

export type HeldKind =
  | 'baton'
  | 'wrench'
  | 'hammer'
  | 'pan'
  | 'ladle'
  | 'tray'
  | 'clipboard'
  | 'cane'
  | 'torch'
  | 'bag'
  | 'axe'
  | 'hook'
  | 'shield'
  | 'staff'
  | 'broom'
  | 'bottle'
  | 'syringe'
  | 'radio'
  | 'book'
  | 'knife'
  | 'sword'
  | 'odachi'
  | 'microphone'
  | 'sign'
  | 'pipe'
  | 'camera'
  | 'box'
  | 'spear'
  | 'roll'
  | 'bowl'
  | 'spoon'
  | 'laptop'
  | 'gun'
  | 'rifle';

export interface Look {
  build: Build;
  skin: Ramp;
  hair: { style: HairStyle; ramp: Ramp };
  eyes: Ramp;
  top: Ramp;
  /** How far sleeves reach, from 0 (none) to 1 (wrist). */
  sleeves: number;
  bottom: Ramp;
  /** How far trousers reach, from 0 to 1 (ankle). */
  trousers: number;
  shoes: Ramp;
  /** A coat, skirt or dress: how far it reaches below the hips, its width at the hem and its material. */
  hem?: { reach: number; flare: number; ramp: Ramp };
  layers: readonly Layer[];
  gloves?: Ramp;
  hat?: { kind: HatKind; ramp: Ramp; band?: Ramp };
  face: readonly FaceMark[];
  back?: { kind: BackKind; ramp: Ramp };
  right?: { kind: HeldKind; ramp: Ramp };
  left?: { kind: HeldKind; ramp: Ramp };
  /** For players: the head to draw. They wear nothing but singlet and shorts. */
  player?: 'male' | 'female';
  /** Torn clothes, wounds and a slack jaw. */
  undead?: Decay;
  /** Parts that no human body has, by which bosses are recognised. */
  growths?: readonly Growth[];
}
