import { isColor } from '../../shared/items/customization.ts';
import type { Appearance } from '../../shared/types/appearance.ts';
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { colorSignature, ORIGINAL_COLORS, ORIGINAL_SKIN } from './appearance-colors.ts';
import { drawGesture, GestureCells, gestureFrame, type GestureRecord } from './gesture-sheet.ts';
import type { LateArt } from './late-art.ts';
import { wornCell } from './worn-cells.ts';
import { dressedForGesture, type WornGear } from './worn-gear.ts';

/** Players who eat on their feet, spoon by spoon from a bowl. */

const FRAMES = 16;
const [COLUMNS, ROWS] = [8, 4];
/** Composed cells of the four or five looks that eat at once. */
const MOST_CELLS = 80;

type Gender = 'male' | 'female';

interface EatingCatalog {
  provider: string;
  visualReview: boolean;
  sheet: GestureRecord;
  pivot: [x: number, y: number];
  skins: Partial<Record<Gender, { frames: unknown[] }>>;
}

/** What of the picture is hair, shirt, trousers and skin; a bowl of rice is as pale as a shirt. */
type Region = 'hairColor' | 'shirt' | 'pants' | 'skin';
type MaskRecord = GestureRecord & { empty?: boolean };

interface RegionCatalog {
  provider: string;
  reviewed: boolean;
  scope: string;
  frameCount: number;
  skins: Record<Gender, { frames: unknown[]; masks: Record<Region, MaskRecord> }>;
}

const ORIGINAL: Record<Region, string> = { ...ORIGINAL_COLORS, skin: ORIGINAL_SKIN };
const REGIONS = Object.keys(ORIGINAL) as Region[];
/** The brightness that becomes the chosen colour itself; skin is measured colour by colour. */
const REFERENCE: Record<Region, readonly [r: number, g: number, b: number]> = {
  hairColor: [65, 65, 65],
  shirt: [216, 216, 216],
  pants: [65, 65, 65],
  skin: [199, 140, 98],
};

export const standingEatFrame = (action: CharacterView['action'], now: number): number =>
  action?.mealAtTable ? -1 : gestureFrame(action, 'eat', now, FRAMES);

/** Gives one region of a picture its chosen colour; the shading stays. */
export function dyeRegion(pixels: Uint8ClampedArray, mask: Uint8ClampedArray, region: Region, chosen: unknown): void {
  if (!isColor(chosen) || chosen.toLowerCase() === ORIGINAL[region]) return;
  const target = [1, 3, 5].map((at) => parseInt(chosen.slice(at, at + 2), 16));
  for (let i = 0; i < pixels.length; i += 4) {
    if (!pixels[i + 3] || !mask[i + 3]) continue;
    const light = (pixels[i]! + pixels[i + 1]! + pixels[i + 2]!) / 3;
    for (let k = 0; k < 3; k++) {
      const shade = region === 'skin' ? pixels[i + k]! : light;
      pixels[i + k] = Math.round((target[k]! * shade) / REFERENCE[region][k]!);
    }
  }
}

const pixelsOf = (picture: HTMLCanvasElement): ImageData =>
  picture.getContext('2d')!.getImageData(0, 0, picture.width, picture.height);

export class PlayerStandingEatPainter {
  private readonly catalog: EatingCatalog;
  private readonly cells: GestureCells;
  private readonly masks: Record<Gender, Record<Region, GestureCells>>;
  private readonly gear: LateArt<WornGear>;
  private readonly bodies = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_CELLS });

  constructor(
    catalog: EatingCatalog,
    sheet: Picture,
    masks: Record<Gender, Record<Region, GestureCells>>,
    gear: LateArt<WornGear>,
  ) {
    this.catalog = catalog;
    this.cells = new GestureCells(catalog.sheet, sheet);
    this.masks = masks;
    this.gear = gear;
  }

  static async load(gear: LateArt<WornGear>): Promise<PlayerStandingEatPainter> {
    const [reply, regions] = await Promise.all([
      fetch('/assets/player-standing-eat-v1/catalog.json'),
      fetch('/assets/player-standing-eat-outfits-v2/catalog.json'),
    ]);
    if (!reply.ok) throw new Error('โหลดท่ายืนกินอาหารไม่สำเร็จ');
    if (!regions.ok) throw new Error('โหลดชุดท่ากินอาหารไม่สำเร็จ');
    const catalog = (await reply.json()) as EatingCatalog;
    const { provider, visualReview, sheet, skins } = catalog;
    const whole = skins?.male?.frames?.length === FRAMES && skins.female?.frames?.length === FRAMES;
    const drawn = sheet?.columns === COLUMNS && sheet.rows === ROWS;
    if (provider !== ART_PROVIDER || visualReview !== true || !drawn || !whole)
      throw new Error('ท่ายืนกินอาหาร PixelLab ไม่ครบ');
    const outfits = (await regions.json()) as RegionCatalog;
    const [image, masks] = await Promise.all([loadSprite(sheet), loadMasks(outfits)]);
    return new PlayerStandingEatPainter(catalog, image, masks, gear);
  }

  /** Everybody eats towards the viewer, whichever way they face. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    _direction: Direction,
    _time: number,
    now: number,
  ): boolean {
    const frame = standingEatFrame(entity.action, now);
    if (frame < 0) return false;
    const body = this.body(entity.appearance, frame);
    const shown = dressedForGesture(this.gear, body, entity, wornCell('eat', 0, frame));
    if (shown) drawGesture(ctx, shown, this.catalog.pivot, x, y, height);
    return !!shown;
  }

  private body(look: Appearance | undefined, frame: number): HTMLCanvasElement {
    const gender = look?.gender === 'female' ? 'female' : 'male';
    const key = `${gender} ${frame} ${colorSignature(look)}`;
    const known = this.bodies.get(key);
    if (known) return known;
    const [column, row] = [frame % COLUMNS, Math.floor(frame / COLUMNS)];
    const cell = this.cells.at(column, row + (gender === 'female' ? ROWS / 2 : 0));
    const picture = pixelsOf(cell);
    for (const region of REGIONS)
      dyeRegion(picture.data, pixelsOf(this.masks[gender][region].at(column, row)).data, region, look?.[region]);
    const { canvas, ctx } = makeDrawing(cell.width, cell.height);
    ctx.putImageData(picture, 0, 0);
    this.bodies.set(key, canvas);
    return canvas;
  }
}

async function loadMasks(catalog: RegionCatalog): Promise<Record<Gender, Record<Region, GestureCells>>> {
  const { provider, reviewed, scope, frameCount, skins } = catalog;
  const whole = skins?.male?.frames?.length === FRAMES && skins.female?.frames?.length === FRAMES;
  if (
    provider !== `${ART_PROVIDER}+Aseprite` ||
    reviewed !== true ||
    scope !== 'standing-eat-exact-frame-outfits' ||
    frameCount !== FRAMES ||
    !whole
  )
    throw new Error('ชุดท่ากินอาหารยังไม่ผ่านการตรวจ');
  const ofSkin = async ({ masks }: (typeof skins)[Gender]): Promise<Record<Region, GestureCells>> => {
    const loaded = REGIONS.map(async (region) => {
      const record = { ...masks[region], columns: COLUMNS, rows: ROWS / 2 };
      return [region, new GestureCells(record, await loadSprite(record))] as const;
    });
    return Object.fromEntries(await Promise.all(loaded)) as Record<Region, GestureCells>;
  };
  const [male, female] = await Promise.all([ofSkin(skins.male), ofSkin(skins.female)]);
  return { male, female };
}
