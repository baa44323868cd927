import type { EquipmentKind } from '../../shared/types/item.ts';

/** What the catalogues of worn and held things say. */

/** What a figure wears and holds, by slot. */
export type Choices = Readonly<Partial<Record<EquipmentKind, string>>>;

/** Where the small pictures lie of which figures are put together. */
export const RIG_PICTURES = '/assets/rig-pictures-v1/pictures.json';

/** By path, what each file holds, in base64. */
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
  /** From grip to tip in the 192 × 192 frame of the poses. */
  worldLength: number;
  motionFamily: string;
  /** Where the second hand holds. */
  support?: [x: number, y: number];
  /** What is pulled to the shoulder to aim. */
  stock?: [x: number, y: number];
}

/** A piece of clothing, cut out. */
export interface ExpansionPiece {
  path: string;
  /** Where it lies in the picture; right and bottom are the first that no longer belong to it. */
  bounds: [left: number, top: number, right: number, bottom: number];
  /** Shows the opposite side and is worn in a mirror. */
  reflected?: boolean;
}

/** What is worn of a set, by the part of the body. */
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
