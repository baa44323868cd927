/*
 * Draws the furniture of the pet shop from one catalogue, and pets from another that is read when
 * the first pet needs it. Pets are loaded by kind: a kind's skin is checked for completeness, then
 * its frames go into a map by path, which all kinds share. Drawing chooses a frame from direction,
 * movement and time and looks its picture up in that map. Loading has to finish first; until then
 * a pet's drawing returns false.
 */
import { own } from '../../../shared/kit/own.ts';
import type { MapBuilding } from '../../../shared/types/world.ts';
import { drawFrame } from '../../characters/draw-frame.ts';
import type { NpcSkin } from '../../characters/npc-avatar.ts';
import { ART_PROVIDER, type Box, type Facings, type FrameRecord } from '../../renderer/art-formats.ts';
import { type Direction, DIRECTIONS } from '../../renderer/directions.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point, Stage, Surface } from '../../renderer/surface.ts';
import { drawStanding, loadPictures } from '../pictures.ts';

/** Draws the pet shop, and pets beside their owners everywhere. */

interface PetShop {
  productionApproved: boolean;
  skin: NpcSkin;
  images: Record<string, FrameRecord & { crop: Box }>;
}

type PetFrame = FrameRecord & Required<Pick<FrameRecord, 'bounds' | 'pivot'>>;

export interface PetSkin {
  provider: string;
  sourceReviewed: boolean;
  idle: Facings<PetFrame>;
  walk: Facings<PetFrame[]>;
  idleAnimation?: Facings<PetFrame[]>;
  idleFrameCounts?: Facings<number>;
  idleFrameCount?: number;
  idleFrameMs?: number;
  /** Height of the figure in source pixels, and as drawn. */
  height: number;
  worldHeight?: number;
}

export interface PetArt {
  skins: Record<string, PetSkin>;
  /** Pictures by path. */
  images: Map<string, Picture>;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    petShop?: { catalog: PetShop; images: Record<string, Picture> };
    petArt?: PetArt;
  }
}

export async function loadPetShop({ npcAvatar }: Stage): Promise<NonNullable<Stage['petShop']>> {
  const path = '/assets/pet-shop-v1/catalog.json';
  const catalog = await readSceneResource<PetShop>(path, 'โหลดร้านสัตว์เลี้ยงไม่สำเร็จ');
  const { productionApproved, skin } = catalog;
  if (productionApproved !== true) throw new Error('ร้านสัตว์ยังไม่ผ่านตรวจภาพ');
  if (npcAvatar) {
    // The keeper's skin joins the shared avatar catalogue first, so that it can then be prepared
    // by its id.
    npcAvatar.catalog.skins[skin.id!] = skin;
    await npcAvatar.prepare([{ skinId: skin.id }]);
  }
  return { catalog, images: await loadPictures(catalog.images) };
}

export function drawShopFurniture({ ctx, zoom, project, petShop }: Stage, building: MapBuilding): boolean {
  const { x, y, w, h, petShopSprite, displayWidth = 0 } = building;
  if (!petShopSprite) return false;
  const image = own(petShop?.images ?? {}, petShopSprite);
  const p = project(x + w / 2, y + h / 2);
  if (image)
    drawStanding(ctx, image, petShop!.catalog.images[petShopSprite]!.crop, p.x, p.y + 20 * zoom, displayWidth * zoom);
  // Furniture with a pet shop sprite counts as handled here even while its picture is missing.
  return true;
}

const PETS = '/assets/pets-v1/catalog.json';
/**
 * Fewest walking frames a skin needs in each direction.
 */
const STEPS = 4;
/**
 * Limits for the resting frames per direction, and the number expected when the skin states none.
 */
const [FEWEST, MOST, USUAL] = [4, 40, 10];

const isFrame = ({ path, reviewed }: PetFrame): boolean => !!path && reviewed === true;

/** The fault in a pet's art, if there is one. */
function faultOf(type: string, skin: PetSkin | undefined): string | undefined {
  const whole =
    skin?.provider === ART_PROVIDER &&
    skin.sourceReviewed === true &&
    DIRECTIONS.every((way) => skin.idle[way] && (skin.walk[way]?.length ?? 0) >= STEPS);
  if (!whole) return `ภาพสัตว์ยังไม่ครบ ${type}`;
  const { idleAnimation, idleFrameCounts, idleFrameCount = USUAL } = skin;
  const rests = DIRECTIONS.every((way) => {
    // A direction's own count goes before the common one. With a common count of 12 and 8 for one
    // direction, that direction needs exactly 8 frames and the others 12.
    const count = idleFrameCounts?.[way] ?? idleFrameCount;
    const frames = idleAnimation?.[way] ?? [];
    return (
      Number.isInteger(count) && count >= FEWEST && count <= MOST && frames.length === count && frames.every(isFrame)
    );
  });
  // The resting animation may be left out altogether, but a partial one is a fault: each direction
  // needs its full count of reviewed frames.
  return idleAnimation && !rests ? `ท่า Idle สัตว์ยังไม่ครบ ${type}` : undefined;
}

async function readPets(): Promise<PetArt> {
  const catalog = await readSceneResource<{ productionApproved: boolean; skins: Record<string, PetSkin> }>(
    PETS,
    'โหลดสัตว์เลี้ยงไม่สำเร็จ',
  );
  if (catalog.productionApproved !== true) throw new Error('ภาพสัตว์เลี้ยงยังไม่ครบ');
  return { skins: catalog.skins, images: new Map() };
}

async function loadPet({ skins, images }: PetArt, type: string): Promise<void> {
  const skin = own(skins, type);
  const fault = faultOf(type, skin);
  if (fault) throw new Error(fault);
  // A missing skin is already a fault above, so it is present from here on.
  const { idle, walk, idleAnimation = {} } = skin!;
  // Idle holds one frame per direction and the others hold lists; `flat` brings both into one
  // list.
  const frames = [idle, walk, idleAnimation].flatMap((facings) => Object.values(facings).flat()) as PetFrame[];
  await Promise.all(
    frames
      .filter(({ path }) => !images.has(path))
      .map(async (frame) => images.set(frame.path, await loadSprite(frame))),
  );
}

/** Loads the pets' art. A failure affects only its own kind. */
export async function loadPetSprites(stage: Pick<Stage, 'petArt'>, pets: readonly { type?: unknown }[]): Promise<void> {
  if (!pets.length) return;
  const art = (stage.petArt ??= await readPets());
  // Kinds are loaded once each, however many pets share them: three pets of one kind make one
  // call.
  await Promise.all([...new Set(pets.map(({ type }) => String(type)))].map((type) => loadPet(art, type)));
}

const WALK_MS = 140;
const IDLE_MS = 160;

export function petSpriteFrame(
  { idle, walk, idleAnimation, idleFrameMs = IDLE_MS }: PetSkin,
  { walking }: { walking?: boolean },
  direction: Direction,
  time: number,
  reduced: boolean,
): PetFrame | undefined {
  const frames = walking ? walk[direction] : idleAnimation?.[direction];
  // Without a list for this direction, the single idle picture stands in, for walking too.
  if (!frames) return idle[direction];
  // The negated comparison also catches NaN and negative times, which would give an index outside
  // the list.
  const elapsed = reduced || !(time > 0) ? 0 : time;
  // Walking at time 700 gives 700 / 140 = 5, so frame 1 of 4.
  return frames[Math.floor(elapsed / (walking ? WALK_MS : idleFrameMs)) % frames.length];
}

const HEIGHT = 38;

/** Draws a pet with its feet at the point; returns whether its picture was loaded. */
export function drawPetSprite(
  { ctx, petArt, zoom, reduced }: Surface & { petArt?: PetArt },
  pet: Pick<CharacterView, 'walking'> & { type?: unknown },
  { x, y }: Point,
  direction: Direction,
  time: number,
): boolean {
  const skin = petArt && own(petArt.skins, pet.type);
  const frame = skin && petSpriteFrame(skin, pet, direction, time, reduced);
  const image = frame && petArt.images.get(frame.path);
  // Missing art, an unknown kind and a picture not yet loaded all end here, so the caller can tell
  // that nothing was drawn.
  if (!image) return false;
  // Scales the figure, not the whole picture: a figure of 152 source pixels at zoom 2 and the
  // usual height gets 76 / 152 = 0.5.
  drawFrame(ctx, frame, image, x, y, ((skin.worldHeight ?? HEIGHT) * zoom) / skin.height);
  return true;
}

export const PETS_AND_SHOP: Painter = {
  art: [{ slot: 'petShop', when: (map) => map.shopRenovation, load: loadPetShop }],
  prepare: (stage, { pets }) => loadPetSprites(stage, pets ?? []),
  building: drawShopFurniture,
  pet: drawPetSprite,
};
