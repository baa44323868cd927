import { ART_PROVIDER } from '../../renderer/art-formats.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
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
import { EATING_CATALOG, type EatingCatalog, MEAL, sheetFrame } from './restaurant-catalog.ts';

/** Players who eat at a restaurant's table, in what they wear. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    restaurantEating?: RestaurantEatingPainter;
  }
}

const STANDING = 171;
const FEET = [96, 184] as const;
const MOST_COMPOSED = 128;

/** The moment of a meal at a table; -1 before and after it, and for whoever eats on their feet. */
export function restaurantEatingFrame(action: CharacterView['action'], now: number): number {
  const { type, mealAtTable, at = 0, until = 0 } = action ?? {};
  if (type !== 'eat' || !mealAtTable || now < at || now >= until) return -1;
  return Math.min(MEAL.frames - 1, Math.floor(((now - at) / Math.max(1, until - at)) * MEAL.frames));
}

type Skins = EatingCatalog['skins'];

function checkCatalog({ provider, reviewed, frameCount, durationMs, skins }: EatingCatalog): void {
  const approved = provider === `${ART_PROVIDER}+Aseprite` && reviewed === true;
  const timed = frameCount === MEAL.frames && durationMs === MEAL.durationMs;
  const whole = skins?.male?.clips?.base?.sheet && skins.female?.clips?.base?.sheet;
  if (!approved || !timed || !whole) throw new Error('ภาพกินข้าว PixelLab+Aseprite ยังไม่ผ่านการตรวจ');
}

export class RestaurantEatingPainter {
  private readonly sheets: Record<keyof Skins, Picture>;
  private readonly hair: Record<keyof Skins, HairPatches>;
  private readonly gear = new LateArt(() => WornGear.load());
  private readonly bodies = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_COMPOSED });

  constructor({ male, female }: Skins, sheets: Record<keyof Skins, Picture>) {
    this.sheets = sheets;
    this.hair = { male: new HairPatches(male.hair), female: new HairPatches(female.hair) };
  }

  static async load(): Promise<RestaurantEatingPainter> {
    const reply = await fetch(EATING_CATALOG);
    if (!reply.ok) throw new Error('โหลดภาพกินข้าวไม่สำเร็จ');
    const catalog = (await reply.json()) as EatingCatalog;
    checkCatalog(catalog);
    const { skins } = catalog;
    const [male, female] = await Promise.all(
      [skins.male, skins.female].map(({ clips }) => loadSprite(sheetFrame(clips.base))),
    );
    const painter = new RestaurantEatingPainter(skins, { male: male!, female: female! });
    await painter.gear.ask();
    return painter;
  }

  /** Clothes are fetched while somebody walks to the table: nobody sits there without them. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    now: number,
  ): boolean {
    const frame = restaurantEatingFrame(entity.action, now);
    const picture = this.dressed(entity, Math.max(0, frame));
    if (frame < 0 || !picture) return false;
    drawWhole(ctx, picture, FEET, x, y, height / STANDING);
    return true;
  }

  private dressed(entity: CharacterView, frame: number): HTMLCanvasElement | undefined {
    void this.gear.ask();
    const gear = this.gear.value;
    const body = this.bodyOf(entity, frame);
    return (
      gear?.dress(body, entity, wornCell('meal', 0, frame), false) ?? (gear?.wears(entity, false) ? undefined : body)
    );
  }

  private bodyOf(entity: CharacterView, frame: number): HTMLCanvasElement {
    const { appearance } = entity;
    const gender = baseGender(entity);
    const hair = this.hair[gender];
    const style = hair.styleOf(entity);
    const key = JSON.stringify([gender, frame, colorSignature(appearance), style]);
    const known = this.bodies.get(key);
    if (known) return known;
    const plain = frameOf(this.sheets[gender], frame);
    if (style) hair.wear(plain, frame, style);
    const canvas = canvasOf(colourBody(plain, dinerRegions(plain, gender), appearance));
    this.bodies.set(key, canvas);
    return canvas;
  }
}

function frameOf(sheet: Picture, frame: number): Layer {
  const { side, columns } = MEAL;
  const { ctx } = sketch(side, side);
  ctx.drawImage(sheet, -(frame % columns) * side, -Math.floor(frame / columns) * side);
  return { width: side, height: side, pixels: new Uint32Array(ctx.getImageData(0, 0, side, side).data.buffer) };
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
