/*
 * Draws people who eat at a restaurant table, in one of two ways. When the player painter can pose
 * the entity, its figure is painted between a stool and a table. Otherwise a picture of diner and
 * table together is cut from a sheet, given hair and colours, dressed, and drawn whole. `DINERS`
 * keeps the painter in the stage and picks the way on each drawing. Furniture is there from the
 * start, while body sheets and clothes load on demand, so `paint` can return false until they
 * arrive.
 */
import { ART_PROVIDER } from '../../renderer/art-formats.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import type { Figure, Painter, PlayerPainter } from '../../renderer/painters.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Surface } from '../../renderer/surface.ts';
import type { Layer } from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { drawWhole } from '../draw-frame.ts';
import { HairPatches } from '../hair-patches.ts';
import { LateArt } from '../late-art.ts';
import { canvasOf } from '../picture-layers.ts';
import { baseGender } from '../player-base-avatar.ts';
import { sketch } from '../wearables/pixels.ts';
import { wornCell } from '../worn-cells.ts';
import { WornGear } from '../worn-gear.ts';
import { colourBody } from './compose-seated.ts';
import { dinerRegions } from './diner-regions.ts';
import {
  EATING_CATALOG,
  type EatingCatalog,
  type EatingSheet,
  MEAL,
  restaurantEatingFrame,
  sheetFrame,
} from './restaurant-catalog.ts';

/** Players who eat at a restaurant's table, in what they wear. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    restaurantEating?: RestaurantEatingPainter;
  }
}

const STANDING = 171;
const FEET = [96, 184] as const;
/** How far the stool is to the right of the diner's position, in pixels of the art. */
const STOOL = 35;
const MOST_COMPOSED = 128;

type Skins = EatingCatalog['skins'];

/**
 * The JSON is merely cast to its type, so the fields are tested here, with optional chaining
 * because parts of it may be absent. The frame count has to equal that of `MEAL`, since frames 0
 * to 39 are later cut from the sheet without a further check.
 */
function checkCatalog({ provider, reviewed, frameCount, durationMs, furniture, skins }: EatingCatalog): void {
  const approved = provider === `${ART_PROVIDER}+Aseprite` && reviewed === true;
  const timed = frameCount === MEAL.frames && durationMs === MEAL.durationMs;
  const whole = skins?.male?.clips?.base?.sheet && skins.female?.clips?.base?.sheet;
  const furnished = furniture?.stool?.sheet && furniture.table?.sheet;
  if (!approved || !timed || !whole || !furnished) throw new Error('ภาพกินข้าว PixelLab+Aseprite ยังไม่ผ่านการตรวจ');
}

type Furniture = Record<keyof EatingCatalog['furniture'], Picture>;

/**
 * `Promise.all` keeps the order of `names`, so index i pairs each picture with its name again. One
 * failed picture rejects the whole set.
 */
async function loadEach<Name extends string>(sheets: Record<Name, EatingSheet>): Promise<Record<Name, Picture>> {
  const names = Object.keys(sheets) as Name[];
  const pictures = await Promise.all(names.map((name) => loadSprite(sheetFrame(sheets[name]))));
  return Object.fromEntries(names.map((name, i) => [name, pictures[i]!])) as Record<Name, Picture>;
}

export class RestaurantEatingPainter {
  private readonly furniture: Furniture;
  /** Only needed for diners whom the player painter can't pose. */
  private readonly sheets: LateArt<Record<keyof Skins, Picture>>;
  private readonly hair: Record<keyof Skins, HairPatches>;
  private readonly gear = new LateArt(() => WornGear.load());
  /**
   * One entry is one frame of one look, so a single diner's whole meal takes up to 40 of the 128.
   */
  private readonly bodies = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_COMPOSED });

  constructor({ male, female }: Skins, furniture: Furniture) {
    this.furniture = furniture;
    this.sheets = new LateArt(() => loadEach({ male: male.clips.base, female: female.clips.base }));
    this.hair = { male: new HairPatches(male.hair), female: new HairPatches(female.hair) };
  }

  static async load(): Promise<RestaurantEatingPainter> {
    const reply = await fetch(EATING_CATALOG);
    if (!reply.ok) throw new Error('โหลดภาพกินข้าวไม่สำเร็จ');
    const catalog = (await reply.json()) as EatingCatalog;
    checkCatalog(catalog);
    // Furniture is awaited before the painter exists, so `seat` can use it without asking whether
    // it has loaded.
    return new RestaurantEatingPainter(catalog.skins, await loadEach(catalog.furniture));
  }

  /** Draws the player painter's figure between stool and table. */
  seat(avatar: PlayerPainter, { ctx }: Surface, { entity, point, foot, height, time, now }: Figure): boolean {
    if (restaurantEatingFrame(entity.action, now) < 0) return false;
    const scale = height / STANDING;
    const { stool, table } = this.furniture;
    entity.atTable = true;
    // The order matters: stool, then figure, then table, so that each covers what lies behind it.
    // All three share the foot line and the scale; at a height of 171 the scale is 1 and the
    // figure sits 35 pixels to the right.
    drawWhole(ctx, stool, FEET, point.x, foot, scale);
    avatar.paint(ctx, entity, point.x + STOOL * scale, foot, height, 'south-west', time, now);
    drawWhole(ctx, table, FEET, point.x, foot, scale);
    return true;
  }

  /** Loads the clothes even before the meal begins, so that players never sit there without them. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    now: number,
  ): boolean {
    const frame = restaurantEatingFrame(entity.action, now);
    // Outside the meal `frame` is -1, yet `dressed` still runs, with frame 0, because that call is
    // what starts the loading. Returning before it would put off the loading until the meal
    // begins.
    const picture = this.dressed(entity, Math.max(0, frame));
    if (frame < 0 || !picture) return false;
    drawWhole(ctx, picture, FEET, x, y, height / STANDING);
    return true;
  }

  private dressed(entity: CharacterView, frame: number): HTMLCanvasElement | undefined {
    // Neither request is awaited; this drawing goes on with what `value` holds by now.
    void this.gear.ask();
    void this.sheets.ask();
    const gear = this.gear.value;
    const body = this.sheets.value && this.bodyOf(this.sheets.value, entity, frame);
    if (!body) return undefined;
    return (
      gear?.dress(body, entity, wornCell('meal', 0, frame), false) ?? (gear?.wears(entity, false) ? undefined : body)
    );
  }

  private bodyOf(sheets: Record<keyof Skins, Picture>, entity: CharacterView, frame: number): HTMLCanvasElement {
    const { appearance } = entity;
    const gender = baseGender(entity);
    const hair = this.hair[gender];
    const style = hair.styleOf(entity);
    // The key names what changes the pixels made below: body, frame, colours and hair style.
    // Clothes aren't part of it, as `dressed` deals with them afterwards.
    const key = JSON.stringify([gender, frame, colorSignature(appearance), style]);
    const known = this.bodies.get(key);
    if (known) return known;
    const plain = frameOf(sheets[gender], frame);
    // Hair goes on before the regions are found and coloured, so both steps work on pixels that
    // include it.
    if (style) hair.wear(plain, frame, style);
    const canvas = canvasOf(colourBody(plain, dinerRegions(plain, gender), appearance));
    this.bodies.set(key, canvas);
    return canvas;
  }
}

function frameOf(sheet: Picture, frame: number): Layer {
  const { side, columns } = MEAL;
  const { ctx } = sketch(side, side);
  // The sheet is shifted until the wanted cell falls on the small canvas. Frame 13 is in column 5
  // of row 1, so the offset is -960, -192.
  ctx.drawImage(sheet, -(frame % columns) * side, -Math.floor(frame / columns) * side);
  // The four bytes of each pixel are viewed as one 32-bit number, which gives 192 × 192 entries.
  return { width: side, height: side, pixels: new Uint32Array(ctx.getImageData(0, 0, side, side).data.buffer) };
}

/**
 * `restaurantMeal` is enough by itself, so the art can load before the player starts to eat.
 */
const dines = ({ restaurantMeal, action }: CharacterView): boolean =>
  Boolean(restaurantMeal || (action?.mealAtTable && action.type === 'eat'));

export const DINERS: Painter = {
  activities: [
    {
      key: 'restaurant',
      counter: 'restaurant',
      wants: dines,
      // A painter already in the stage is kept, and the catalogue isn't fetched again.
      load: async (stage) => (stage.restaurantEating ??= await RestaurantEatingPainter.load()),
    },
  ],
  pose(stage, figure) {
    const { ctx, avatar, restaurantEating } = stage;
    const { entity, point, foot, height, now } = figure;
    // A player whom the avatar can pose never falls through to `paint`, even when `seat` returns
    // false.
    if (avatar?.poses?.(entity)) return restaurantEating?.seat(avatar, stage, figure) ?? false;
    return restaurantEating?.paint(ctx, entity, point.x, foot, height, now) ?? false;
  },
};
