import type { Ramp } from '../kit/color.ts';
import type { Decay } from './cast/decay.ts';
import type { Growth } from './cast/growth.ts';

/** Sizes against a grown person of plain build. */
export interface Build {
  height: number;
  shoulders: number;
  belly: number;
  hips: number;
  limbs: number;
  head: number;
  /** How far the shoulders hang below a broad chest's. */
  slope?: number;
}

/** Something worn over the shirt: painted where it answers with a material. Height runs 0 (hips) to 1 (neck). */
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
  /** On a mask. */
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
  /** A player: the drawn head of that body, and nothing on but singlet and shorts. */
  player?: 'male' | 'female';
  /** Torn clothes, wounds and a slack jaw. */
  undead?: Decay;
  /** What no human body has: a boss is known by it. */
  growths?: readonly Growth[];
}
