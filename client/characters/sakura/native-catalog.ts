import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { Box, SpriteSheetPage } from '../../renderer/art-formats.ts';

/** Catalogue of the samurai's frames: armed in the whole set, without armour, and every piece by itself. */

export const NATIVE_CATALOG = '/assets/sakura-native-layers-v3/catalog-reviewed.json';

export interface SakuraNativeCatalog {
  scope: string;
  complete: boolean;
  productionApproved: boolean;
  /** By skin, action, direction and index, such as "male-02/walk/south/3". */
  frames: Record<string, SakuraNativeFrame>;
  /** Digests of layers that are files of their own. */
  fileHashes: Record<string, string>;
  /** The same pictures packed into a few sheets, which load much faster. */
  sheets?: SpriteSheetPage[];
}

export interface SakuraNativeFrame {
  /** The armed samurai in the whole set. */
  source: string;
  sourceFrameSha256: string;
  /** The bare body as a file. It is also on `atlas`, a picture with all pieces of the frame. */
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
  /** Areas on the atlas: the piece, and what it replaces of the body. Without an atlas both are files. */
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

/** Positions of body parts and of the blade in each frame of the armed samurai. */
export interface DressingGeometry {
  scope: string;
  frames: Record<string, SamuraiGeometry>;
}

export const GEOMETRY = '/assets/sakura-dressed-v1/geometry.json';
export const GEOMETRY_SCOPE = 'original-samurai-dressing';

/** The standing frames of both catalogues, which are enough to dress a figure. */
export const SAMURAI_STANDING = '/assets/sakura-dressed-v1/standing.json';

export interface SamuraiStanding {
  frames: Record<string, SakuraNativeFrame>;
  geometry: Record<string, SamuraiGeometry>;
}

/** Adjacent pixels of one row. */
export type Run = readonly [y: number, x: number, width: number];

export interface SamuraiGeometry {
  /** The blade and the fingers on it; empty while it is hidden. */
  cut: Run[];
  headBox: Box;
  torsoCenter: number;
  /** The hand on the hilt, and the direction in which the blade points from there. */
  grip: [x: number, y: number];
  forward: [x: number, y: number];
  /** Both arms down to the fingertips, as far as they are visible. */
  arms: Run[];
  /** Joints of the sword arm, then of the other one. */
  bones: readonly [ArmBones, ArmBones];
}

type Joint = readonly [x: number, y: number];
export type ArmBones = readonly [shoulder: Joint, elbow: Joint, wrist: Joint];

/** Complete trousers for every frame, as those of the set are cut off where the armour hides them. */
export const UNDRESS_CATALOG = '/assets/sakura-complete-pants-v1/catalog.json';
export const UNDRESS_SCOPE = 'sakura-complete-original-pants';
/** Rows to draw of them; further down the set's own trousers are visible. */
export const CLOTH_ROWS = 40;

export interface UndressCatalog {
  scope: string;
  provider: string;
  originalVisiblePixels: unknown;
  image: string;
  frames: Record<string, UndressFrame>;
}

export interface UndressFrame {
  /** The trousers' area on the common picture, and their position in the frame. */
  rect: Box;
  offset: [x: number, y: number];
  /** To which piece pixels of the armed samurai belong, as an index of `OWNERS`. */
  ownership: [...run: Run, owner: number][];
  /** Single pixels that are kept if they have exactly this colour. */
  retain?: [y: number, x: number, r: number, g: number, b: number, a: number][];
  erase?: Run[];
}

/** The first entry is for pixels that belong to no piece. */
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

/** Complete chest plates: a column for each direction, men in the upper row. */
export const CHEST_ATLAS = '/assets/sakura-clean-chest-v1.png';
export const CHEST_CELL = { width: 48, height: 64 } as const;

/** A picture in which the katana is held upright, and its area there. */
export const KATANA_SOURCE = '/assets/sakura-full-armour-v1/male-02/idle/east.png';
export const KATANA_BOX: Box = [112, 14, 10, 68];
/** Blade, guard and hilt within that area. */
export const KATANA_ZONES: readonly Box[] = [
  [0, 0, 7, 53],
  [1, 53, 9, 5],
  [2, 58, 5, 10],
];
