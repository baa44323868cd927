import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { Box, SpriteSheetPage } from '../../renderer/art-formats.ts';

/** The samurai in all movements: armed and in the whole set, bare, and every piece of the set by itself. */

export const NATIVE_CATALOG = '/assets/sakura-native-layers-v3/catalog-reviewed.json';

export interface SakuraNativeCatalog {
  scope: string;
  complete: boolean;
  productionApproved: boolean;
  /** By skin, action, direction and index, such as "male-02/walk/south/3". */
  frames: Record<string, SakuraNativeFrame>;
  /** Digests of layers that are files of their own. */
  fileHashes: Record<string, string>;
  /** The same pictures on a few sheets, which come much faster. */
  sheets?: SpriteSheetPage[];
}

export interface SakuraNativeFrame {
  /** The armed samurai in the whole set. */
  source: string;
  sourceFrameSha256: string;
  /** The bare body, and where it lies among the pieces. */
  body: string;
  bodySha256: string;
  atlas?: { path: string; sha256: string; body: Box };
  parts: Record<string, SakuraNativePart>;
  bodyHeight?: number;
  pivot?: [x: number, y: number];
}

export interface SakuraNativePart {
  slot: EquipmentKind;
  /** The frame that the piece was cut from. */
  sourceFrameSha256: string;
  layers: SakuraPartLayer[];
}

export interface SakuraPartLayer {
  z: number;
  x?: number;
  y?: number;
  /** The piece, and what it takes the place of, in the frame's atlas; without one both are files. */
  atlasImage?: Box;
  atlasMask?: Box;
  path?: string;
  mask?: string;
}

export type SamuraiSkin = 'male-02' | 'female-01';

/** How many frames each movement has. */
export const SAMURAI_ACTIONS = { idle: 1, walk: 8, attack: 8 } as const;
export type SamuraiAction = keyof typeof SAMURAI_ACTIONS;

export const nativeKey = (skin: string, action: string, direction: string, index: number): string =>
  `${skin}/${action}/${direction}/${index}`;

/** Where things are in the armed samurai of each frame. */
export interface DressingGeometry {
  scope: string;
  frames: Record<string, SamuraiGeometry>;
}

export const GEOMETRY = '/assets/sakura-dressed-v1/geometry.json';
export const GEOMETRY_SCOPE = 'original-samurai-dressing';

/** Of both catalogues only what shows the samurai standing: all that a figure is dressed from. */
export const SAMURAI_STANDING = '/assets/sakura-dressed-v1/standing.json';

export interface SamuraiStanding {
  frames: Record<string, SakuraNativeFrame>;
  geometry: Record<string, SamuraiGeometry>;
}

/** A stretch of one row. */
export type Run = readonly [y: number, x: number, width: number];

export interface SamuraiGeometry {
  /** The blade and what of the fingers lies on it; nothing while it cannot be seen. */
  cut: Run[];
  headBox: Box;
  torsoCenter: number;
  /** The hand on the hilt, and the way in which the blade points from there. */
  grip: [x: number, y: number];
  forward: [x: number, y: number];
  /** Both arms down to the fingertips, as far as they are seen. */
  arms: Run[];
  /** Those of the sword arm, and of the other one. */
  bones: readonly [ArmBones, ArmBones];
}

type Joint = readonly [x: number, y: number];
export type ArmBones = readonly [shoulder: Joint, elbow: Joint, wrist: Joint];

/** Whole trousers for every frame: under the armour those of the set are cut short. */
export const UNDRESS_CATALOG = '/assets/sakura-complete-pants-v1/catalog.json';
export const UNDRESS_SCOPE = 'sakura-complete-original-pants';
/** From there on the trousers' own rows are seen. */
export const CLOTH_ROWS = 40;

export interface UndressCatalog {
  scope: string;
  provider: string;
  originalVisiblePixels: unknown;
  image: string;
  frames: Record<string, UndressFrame>;
}

export interface UndressFrame {
  /** The trousers on the common picture, and where they go. */
  rect: Box;
  offset: [x: number, y: number];
  /** Whose the pixels of the armed samurai are: a place in `OWNERS`. */
  ownership: [...run: Run, owner: number][];
  /** Single pixels that stay while they have this very colour. */
  retain?: [y: number, x: number, r: number, g: number, b: number, a: number][];
  erase?: Run[];
}

/** The first stands for what belongs to no piece. */
export const OWNERS: readonly string[] = [
  '',
  'sakuraHead',
  'sakuraArmor',
  'sakuraPants',
  'sakuraFeet',
  'sakuraBag',
  'sakuraHands',
  'sakuraArms',
  'sakuraBelt',
  'sakuraTool',
  'sakuraAccessory',
  'sakuraCharm',
  'sakuraBook',
];

/** The lacquered plates of the battle outfit, as a texture. */
export const PLATES = '/assets/sakura-battle-outfit-v1/plates.png';
export const PLATE_SHEET = { width: 64, height: 32 } as const;

/** Chest plates in one piece: a cell for each way to face, men above women. */
export const CHEST_ATLAS = '/assets/sakura-clean-chest-v1.png';
export const CHEST_CELL = { width: 48, height: 64 } as const;

/** A picture in which the katana stands upright, and its place there. */
export const KATANA_SOURCE = '/assets/sakura-full-armour-v1/male-02/idle/east.png';
export const KATANA_BOX: Box = [112, 14, 10, 68];
/** Blade, guard and hilt within that place. */
export const KATANA_ZONES: readonly Box[] = [
  [0, 0, 7, 53],
  [1, 53, 9, 5],
  [2, 58, 5, 10],
];
