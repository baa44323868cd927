import type { CellName } from './cells.ts';

/** What the catalogues of worn and held things say. */

export interface RigItem {
  id: string;
  slot: string;
  name: string;
  /** The parts of the body that its sheet covers, from the top row down. */
  parts?: CellName[];
  /** What it hides of the hair: all styles have a second head for those who wear a hat. */
  hat?: boolean;
  cosmetic?: boolean;
  sprite?: string;
  level?: number;
  attackCooldown?: number;
}

export interface ActiveEquipment {
  items: RigItem[];
  /** The slots that are drawn, in the order in which they lie over each other. */
  slots: Record<string, string>;
  weapons: Record<string, WeaponArt>;
}

/** Points are pixels of the picture. */
export interface WeaponArt {
  path: string;
  grip: [x: number, y: number];
  tip: [x: number, y: number];
  /** From grip to tip in the 192 × 192 frame of the poses. */
  worldLength: number;
  motionFamily: string;
  /** Where the second hand holds. */
  support?: [x: number, y: number];
}

export interface ExpansionCatalog {
  complete: boolean;
  items: RigItem[];
  weapons: Record<string, WeaponArt>;
}
