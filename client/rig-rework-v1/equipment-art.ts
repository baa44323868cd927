import type { EquipmentKind } from '../../shared/types/item.ts';

/** Types of the catalogues of clothes and weapons. */

/** The ids of worn and held items, by slot. */
export type Choices = Readonly<Partial<Record<EquipmentKind, string>>>;

/** One file with the small pictures that figures are made of. */
export const RIG_PICTURES = '/assets/rig-pictures-v1/pictures.json';

/** The content of each picture file in base64, by path. */
export type RigPictures = Readonly<Record<string, string>>;

export interface RigItem {
  id: string;
  slot: EquipmentKind;
  name: string;
  cosmetic?: boolean;
  sprite?: string;
  level?: number;
  attackCooldown?: number;
}

export interface ActiveEquipment {
  items: RigItem[];
  /** The slots that are drawn, in the order in which they lie over each other. */
  slots: Partial<Record<EquipmentKind, string>>;
  /** Outfits to try on, by name. */
  sets: Record<string, { name: string; items: string[] }>;
}

/** Points are pixels of the picture. */
export interface ExpansionWeaponArt {
  path: string;
  grip: [x: number, y: number];
  tip: [x: number, y: number];
  /** Distance from grip to tip in the 192 × 192 frame of the poses. */
  worldLength: number;
  motionFamily: string;
  /** Where the second hand holds. */
  support?: [x: number, y: number];
  /** The part of the weapon that is pulled to the shoulder when aiming. */
  stock?: [x: number, y: number];
}

/** A cut-out picture of a piece of clothing. */
export interface ExpansionPiece {
  path: string;
  /** Its box in the picture; `right` and `bottom` are exclusive. */
  bounds: [left: number, top: number, right: number, bottom: number];
  /** Drawn from the opposite side, so it must be mirrored. */
  reflected?: boolean;
}

/** The pieces of a set, by body part. */
export type ExpansionView = Record<string, ExpansionPiece>;

export interface ExpansionCatalog {
  /** False while some of the art is still being drawn. */
  complete: boolean;
  items: RigItem[];
  /** By set, skin and direction. */
  sets: Record<string, Record<string, Record<string, ExpansionView>>>;
  extras: Record<string, ExpansionPiece>;
  weapons: Record<string, ExpansionWeaponArt>;
}
