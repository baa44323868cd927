import { isColor } from '../../../shared/items/customization.ts';
import { own } from '../../../shared/kit/own.ts';
import { ART_PROVIDER } from '../../renderer/art-formats.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
import { copyOf, lay, type Layer } from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { drawWhole } from '../draw-frame.ts';
import { HairPatches } from '../hair-patches.ts';
import { canvasOf, rgbaOf } from '../picture-layers.ts';
import { baseGender } from '../player-base-avatar.ts';
import { GEAR_BRIGHTNESS, tint } from '../tint.ts';
import { sketch } from '../wearables/pixels.ts';
import { colourBody } from './compose-seated.ts';
import { dinerRegions, foregroundSkin } from './diner-regions.ts';
import { type Chosen, restSelections } from './rest-selections.ts';
import {
  EATING_CATALOG,
  EATING_CLIPS,
  type EatingCatalog,
  type EatingClipName,
  type EatingPart,
  type EatingSheet,
  ITEM_IDS,
  MEAL,
  sheetFrame,
} from './restaurant-catalog.ts';

/** Players who eat at a restaurant's table. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    restaurantEating?: RestaurantEatingPainter;
  }
}

const STANDING = 171;
const FEET = [96, 184] as const;
const MOST_COMPOSED = 128;
/** What is drawn after the diner, in this order. */
const OVER_THE_DINER = [['bag'], ['pants', 'feet'], ['head']];

/** The moment of a meal at a table; -1 before and after it, and for whoever eats on their feet. */
export function restaurantEatingFrame(action: CharacterView['action'], now: number): number {
  const { type, mealAtTable, at = 0, until = 0 } = action ?? {};
  if (type !== 'eat' || !mealAtTable || now < at || now >= until) return -1;
  return Math.min(MEAL.frames - 1, Math.floor(((now - at) / Math.max(1, until - at)) * MEAL.frames));
}

type Skin = EatingCatalog['skins']['male'];
/** A garment that decides which clip is shown has no picture of its own. */
type Garment = Pick<EatingPart, 'slot' | 'z'> & Partial<EatingPart>;

const GARMENTS: Record<string, Garment> = {
  vest: { slot: 'armor', z: 20 },
  jacket: { slot: 'armor', z: 20 },
};

interface Meal {
  skin: Skin;
  clip: EatingClipName;
  items: Chosen<EatingPart>[];
}

const sheetsOf = ({ clips, parts }: Skin): EatingSheet[] => [...Object.values(clips), ...Object.values(parts)];

function checkCatalog({ provider, reviewed, frameCount, durationMs, skins }: EatingCatalog): void {
  const isWhole = (skin: Skin | undefined): boolean =>
    EATING_CLIPS.every((clip) => skin?.clips?.[clip]?.sheet) && ITEM_IDS.every((id) => skin?.parts?.[id]?.sheet);
  const approved = provider === `${ART_PROVIDER}+Aseprite` && reviewed === true;
  const timed = frameCount === MEAL.frames && durationMs === MEAL.durationMs;
  if (!approved || !timed || !isWhole(skins?.male) || !isWhole(skins.female))
    throw new Error('ภาพกินข้าว PixelLab+Aseprite ยังไม่ผ่านการตรวจ');
}

export class RestaurantEatingPainter {
  private readonly skins: EatingCatalog['skins'];
  private readonly sheets: ReadonlyMap<string, Picture>;
  private readonly hair: Record<keyof EatingCatalog['skins'], HairPatches>;
  private readonly composed = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_COMPOSED });

  constructor(skins: EatingCatalog['skins'], sheets: ReadonlyMap<string, Picture>) {
    this.skins = skins;
    this.sheets = sheets;
    this.hair = { male: new HairPatches(skins.male?.hair), female: new HairPatches(skins.female?.hair) };
  }

  static async load(): Promise<RestaurantEatingPainter> {
    const reply = await fetch(EATING_CATALOG);
    if (!reply.ok) throw new Error('โหลดภาพกินข้าวไม่สำเร็จ');
    const catalog = (await reply.json()) as EatingCatalog;
    checkCatalog(catalog);
    const sheets = await Promise.all(
      Object.values(catalog.skins)
        .flatMap(sheetsOf)
        .map(async (sheet) => [sheet.sheet, await loadSprite(sheetFrame(sheet))] as const),
    );
    return new RestaurantEatingPainter(catalog.skins, new Map(sheets));
  }

  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    now: number,
  ): boolean {
    const frame = restaurantEatingFrame(entity.action, now);
    if (frame < 0) return false;
    drawWhole(ctx, this.compose(entity, frame), FEET, x, y, height / STANDING);
    return true;
  }

  private mealOf(entity: CharacterView): Meal {
    const skin = this.skins[baseGender(entity)];
    const chosen = restSelections<Garment>(entity, { parts: { ...skin.parts, ...GARMENTS } });
    const garment = chosen.find(({ slot }) => slot === 'armor')?.id;
    return {
      skin,
      clip: own(GARMENTS, garment) ? (garment as EatingClipName) : 'base',
      items: chosen.filter(({ id }) => (ITEM_IDS as readonly string[]).includes(id)) as Chosen<EatingPart>[],
    };
  }

  private compose(entity: CharacterView, frame: number): HTMLCanvasElement {
    const { appearance } = entity;
    const meal = this.mealOf(entity);
    const worn = meal.items.map(({ id, color = '' }) => [id, color]);
    const gender = baseGender(entity);
    const hair = this.hair[gender];
    const style = hair.styleOf(entity);
    const key = JSON.stringify([frame, meal.clip, colorSignature(appearance), worn, style]);
    const known = this.composed.get(key);
    if (known) return known;

    const plain = this.frameImage(meal.skin.clips[meal.clip], frame);
    if (style) hair.wear(plain, frame, style);
    const body = colourBody(plain, dinerRegions(plain, gender), appearance);
    const picture = copyOf(body);
    for (const slots of OVER_THE_DINER) {
      const items = meal.items.filter(({ slot }) => slots.includes(slot));
      for (const item of items) this.layOn(picture, item, meal, frame);
      // The diner's arms stay before a bag.
      if (items.some(({ slot }) => slot === 'bag'))
        lay(picture, lay(copyOf(body), foregroundSkin(plain), 0, 0, 'keep'));
    }
    const canvas = canvasOf(picture);
    this.composed.set(key, canvas);
    return canvas;
  }

  /** Items were drawn for the base clip; in the others they follow the body. */
  private layOn(picture: Layer, item: Chosen<EatingPart>, { skin, clip }: Meal, frame: number): void {
    const point = item.slot === 'head' ? 'head' : 'torso';
    const [x, y] = skin.clips[clip].anchors[frame]![point];
    const [baseX, baseY] = skin.clips.base.anchors[frame]![point];
    lay(picture, dyed(this.frameImage(item, frame), item), x - baseX, y - baseY);
  }

  private frameImage({ sheet }: EatingSheet, frame: number): Layer {
    const { side, columns } = MEAL;
    const { ctx } = sketch(side, side);
    ctx.drawImage(this.sheets.get(sheet)!, -(frame % columns) * side, -Math.floor(frame / columns) * side);
    return { width: side, height: side, pixels: new Uint32Array(ctx.getImageData(0, 0, side, side).data.buffer) };
  }
}

function dyed(image: Layer, { color, baseColor }: Chosen<EatingPart>): Layer {
  if (baseColor && isColor(color) && color.toLowerCase() !== baseColor.toLowerCase())
    tint(rgbaOf(image), color, GEAR_BRIGHTNESS);
  return image;
}

const dines = ({ restaurantMeal, action }: CharacterView): boolean =>
  Boolean(restaurantMeal || (action?.mealAtTable && action.type === 'eat'));

export const DINERS: Painter = {
  activities: [
    {
      key: 'restaurant',
      counter: 'restaurant',
      wants: dines,
      load: async (stage) => (stage.restaurantEating ??= await RestaurantEatingPainter.load()),
    },
  ],
  pose: ({ ctx, restaurantEating }, { entity, point, foot, height, now }) =>
    restaurantEating?.paint(ctx, entity, point.x, foot, height, now) ?? false,
};
