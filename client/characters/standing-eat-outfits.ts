/*
 * Turns a player's look and clothes into sixteen finished canvases of the eating pose. An instance
 * comes from load, which fetches and checks the catalog. Clips are then asked for by prepare,
 * which waits for them, or by framesFor, which starts the work and answers undefined until the
 * clip is stored. Both use one signature of gender, colours and choices, so players who look alike
 * share the same canvases. Each frame is layered as body, clothes, front arms, moving parts,
 * headgear and food.
 */
import { Failures } from '../kit/loading/failures.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { joinRunning } from '../kit/loading/shared-tasks.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { colorSignature } from './appearance-colors.ts';
import { dyeRegion, type Region, REGIONS } from './body-regions.ts';
import type { PartSelection } from './wearables/catalog.ts';
import { dyed } from './wearables/cloth-dye.ts';
import { outfitOf } from './wearables/outfit.ts';
import { pixelsOf, repainted, sketch, within } from './wearables/pixels.ts';
import { firstThreeVisualEntity } from './wearables/visual-entity.ts';

/**
 * Players who eat standing, with clothes drawn for every frame. All frames of a look are made before any is shown, so
 * that nobody is half dressed during a meal.
 */

export const EATING_FRAMES = 16;
const COLUMNS = 8;
const SIDE = 192;
const SIZE = [SIDE, SIDE] as const;
const MOST_CLIPS = 12;
const FORGOTTEN_MS = 30_000;

type Gender = 'male' | 'female';

/** 16 cells in two rows of eight; `offset` is the position of a cell in the whole frame. */
interface CellsRecord extends FrameRecord {
  empty?: boolean;
  frameSize?: [width: number, height: number];
  offset?: [x: number, y: number];
}

export interface EatingPart {
  sheet: CellsRecord;
  /** The parts that move with the arms and are drawn over them. */
  motion: CellsRecord;
  dyeMask: CellsRecord;
  z: number;
  baseColor: string;
}

export interface EatingOutfits {
  provider: string;
  reviewed: boolean;
  scope: string;
  frameCount: number;
  skins: Record<
    Gender,
    {
      frames: unknown[];
      /** Masks of the body's regions to recolour, of the arms in front of the clothes, and of the food. */
      masks: Record<Region | 'foreground' | 'food', CellsRecord>;
      parts: Record<string, EatingPart>;
    }
  >;
}

export type Choice = Pick<PartSelection, 'id' | 'color'> & { slot: string };
type Art = ReadonlyMap<string, Picture>;

const genderOf = ({ appearance }: CharacterView): Gender => (appearance?.gender === 'female' ? 'female' : 'male');

/**
 * Key of a clip. JSON keeps the order of the choices, so the same clothes listed in another order
 * count as a different look and are drawn again.
 */
const signatureOf = (entity: CharacterView, choices: Choice[]): string =>
  JSON.stringify([genderOf(entity), colorSignature(entity.appearance), choices]);

/** The clothes to show during a meal, without the weapon. Undefined for samurai pieces, which have no art for it. */
export function eatingOutfitSelection(entity: CharacterView): Choice[] | undefined {
  const visual = firstThreeVisualEntity(entity);
  const worn = Object.entries(visual ? outfitOf(visual).parts : {});
  // Checked before the weapon is taken out, so a weapon with a materialId also rules out the whole
  // selection.
  if (worn.some(([, { materialId }]) => materialId)) return undefined;
  return worn
    .filter(([slot]) => slot !== 'weapon')
    .map(([slot, { id, variant, color }]) => ({ slot, id: variant ?? id, color }));
}

/**
 * Puts one cell of a sheet in its place on a full 192 by 192 canvas, so that layers can be stacked
 * at 0, 0. With a frameSize of 64 by 48 and an offset of 60, 20, frame 10 is column 2 of row 1: it
 * is read from x 128, y 48 and drawn at 60, 20.
 */
function cellOf(record: CellsRecord, art: Art, frame: number): HTMLCanvasElement {
  const { canvas, ctx } = sketch(...SIZE);
  // Has to come before the lookup in art, since make loads no picture for empty records.
  if (record.empty) return canvas;
  const [width, height] = record.frameSize ?? SIZE;
  const [x, y] = record.offset ?? [0, 0];
  const [column, row] = [frame % COLUMNS, Math.floor(frame / COLUMNS)];
  ctx.drawImage(art.get(record.path)!, column * width, row * height, width, height, x, y, width, height);
  return canvas;
}

export class StandingEatOutfits {
  private readonly catalog: EatingOutfits;
  /**
   * Gives the undressed body at once, without waiting, so its pictures must be at hand before a
   * clip is made.
   */
  private readonly bodyFrame: (gender: Gender, frame: number) => Picture;
  private readonly clips = new Map<string, HTMLCanvasElement[]>();
  /**
   * Running makes by signature, so that prepare and framesFor can join one run instead of
   * composing the same clip twice.
   */
  private readonly pending = new Map<string, Promise<void>>();
  private readonly failures = new Failures();
  /** Clips in use, by player. They are kept until the meal ends, even if the cache has dropped them. */
  private readonly active = new Map<string, { signature: string; frames: HTMLCanvasElement[]; seenAt: number }>();

  constructor(catalog: EatingOutfits, bodyFrame: (gender: Gender, frame: number) => Picture) {
    this.catalog = catalog;
    this.bodyFrame = bodyFrame;
  }

  static async load(bodyFrame: (gender: Gender, frame: number) => Picture): Promise<StandingEatOutfits> {
    const reply = await fetch('/assets/player-standing-eat-outfits-v2/catalog.json');
    if (!reply.ok) throw new Error('โหลดชุดท่ากินอาหารไม่สำเร็จ');
    const catalog = (await reply.json()) as EatingOutfits;
    const { provider, reviewed, scope, frameCount, skins } = catalog;
    // Optional chaining turns a missing skin into a failed check and not a TypeError. Parts are
    // looked at later, in make.
    const whole = (['male', 'female'] as const).every((gender) => skins?.[gender]?.frames?.length === EATING_FRAMES);
    if (
      provider !== `${ART_PROVIDER}+Aseprite` ||
      reviewed !== true ||
      scope !== 'standing-eat-exact-frame-outfits' ||
      frameCount !== EATING_FRAMES ||
      !whole
    )
      throw new Error('ชุดท่ากินอาหารยังไม่ผ่านการตรวจ');
    return new StandingEatOutfits(catalog, bodyFrame);
  }

  /** Makes all frames of a meal in advance. */
  async prepare(entity: CharacterView, choices: Choice[]): Promise<true> {
    const signature = signatureOf(entity, choices);
    if (!this.clips.has(signature)) await this.makeOnce(signature, entity, choices);
    return true;
  }

  private makeOnce(signature: string, entity: CharacterView, choices: Choice[]): Promise<void> {
    return joinRunning(this.pending, signature, () => this.make(signature, entity, choices));
  }

  /** The frames of the player's meal; undefined until all of them are made. */
  framesFor(entity: CharacterView, choices: Choice[]): HTMLCanvasElement[] | undefined {
    const signature = signatureOf(entity, choices);
    const shown = this.active.get(entity.id);
    // The held clip comes first because the cache may have dropped it. After a change of clothes
    // the signatures differ, and the cache is asked for the new look.
    const frames = shown?.signature === signature ? shown.frames : this.clips.get(signature);
    if (!frames) {
      // Started but not awaited, so the caller has to ask again later for the frames.
      this.failures.attempt(signature, () => this.makeOnce(signature, entity, choices));
      return undefined;
    }
    const now = Date.now();
    for (const [id, { seenAt }] of this.active) if (now - seenAt > FORGOTTEN_MS) this.active.delete(id);
    if (entity.id) this.active.set(entity.id, { signature, frames, seenAt: now });
    return frames;
  }

  release({ id }: CharacterView): void {
    this.active.delete(id);
  }

  private async make(signature: string, entity: CharacterView, choices: Choice[]): Promise<void> {
    const gender = genderOf(entity);
    const { masks, parts } = this.catalog.skins[gender];
    const worn = choices.map(({ id }) => parts[id]);
    // An unknown id stops the work here, before any loading, and lets compose rely on each part
    // being there.
    if (!worn.every((part) => part !== undefined)) throw new Error('ชุดท่ากินอาหารไม่ครบ');
    const records = [
      ...Object.values(masks),
      ...worn.flatMap(({ sheet, motion, dyeMask }) => [sheet, motion, dyeMask]),
    ];
    const wanted = records.filter(({ empty }) => !empty);
    const art = new Map(
      await Promise.all(wanted.map(async (record) => [record.path, await loadSprite(record)] as const)),
    );
    // The art is complete by now and composing never waits, so the clip is stored with all 16
    // frames or, if something throws, not at all.
    const frames = Array.from({ length: EATING_FRAMES }, (_, i) => this.compose(entity, choices, art, i));
    this.clips.set(signature, frames);
    trimOldest(this.clips, MOST_CLIPS);
  }

  /** The body in the player's colours. Masks tell the regions apart, as rice is as pale as a shirt. */
  private bodyOf(entity: CharacterView, art: Art, frame: number): HTMLCanvasElement {
    const gender = genderOf(entity);
    const { masks } = this.catalog.skins[gender];
    return repainted(
      this.bodyFrame(gender, frame),
      (pixels) => {
        for (const region of REGIONS)
          dyeRegion(pixels, pixelsOf(cellOf(masks[region], art, frame)), region, entity.appearance?.[region]);
      },
      ...SIZE,
    );
  }

  private compose(entity: CharacterView, choices: Choice[], art: Art, frame: number): HTMLCanvasElement {
    const gender = genderOf(entity);
    const { masks, parts } = this.catalog.skins[gender];
    const body = this.bodyOf(entity, art, frame);
    const { canvas, ctx } = sketch(...SIZE);
    // The sort works on a new array and leaves the caller's choices in order. A piece with z 20 is
    // drawn after one with z 10 and covers it.
    const worn = choices.map((choice) => ({ ...choice, ...parts[choice.id]! })).sort((a, b) => a.z - b.z);
    const clothes = worn.filter(({ slot }) => slot !== 'head');
    const wear = ({ sheet, dyeMask, ...colors }: (typeof worn)[number]): void => {
      const mask = dyeMask.empty ? undefined : cellOf(dyeMask, art, frame);
      ctx.drawImage(dyed(cellOf(sheet, art, frame), mask, colors, SIZE), 0, 0);
    };
    ctx.drawImage(body, 0, 0);
    clothes.forEach(wear);
    // Cut from the recoloured body and laid over the clothes, so the arms in front keep the
    // player's colours.
    ctx.drawImage(within(body, cellOf(masks.foreground, art, frame)), 0, 0);
    for (const { motion } of clothes) ctx.drawImage(cellOf(motion, art, frame), 0, 0);
    worn.filter(({ slot }) => slot === 'head').forEach(wear);
    // Cut from the body before recolouring, so the food keeps its own colours, and drawn last so
    // that nothing hides it.
    ctx.drawImage(within(this.bodyFrame(gender, frame), cellOf(masks.food, art, frame)), 0, 0);
    return canvas;
  }
}
