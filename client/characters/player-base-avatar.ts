/*
 * Draws a player by trying several painters in turn: samurai outfits, then a running gesture, then
 * the wardrobe, and at last the base sprite. For that sprite `frameRecord` picks a frame by
 * action, walking and time, then adds hair, colours and gear. Pictures sit in one map keyed by
 * path, filled by `prepare` ahead of time or on demand while painting, where a standing frame
 * fills in until the wanted one arrives. `load` checks the catalog first, because later lookups
 * rely on its being complete.
 */
import type { FrameRecord, SpriteSheetPage } from '../renderer/art-formats.ts';
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import type { PlayerPainter } from '../renderer/painters.ts';
import { sidesFrom } from '../renderer/facing.ts';
import { spriteAtlas } from '../renderer/sprite-atlas.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { GoldPouchPainter } from './gold-pouch-avatar.ts';
import { type HairSheets, HairPatches } from './hair-patches.ts';
import { LateArt } from './late-art.ts';
import { BandagePainter, bandageDirection, bandageFrame } from './player-bandage.ts';
import { PlayerFishingPainter } from './player-fishing.ts';
import { PlayerStandingEatPainter, standingEatFrame } from './player-standing-eat.ts';
import { SamuraiOutfits } from './samurai/samurai-outfits.ts';
import { Wardrobe } from './wardrobe.ts';
import { WORN_DIRECTIONS, wornCell } from './worn-cells.ts';

/** Draws players from base sprites, recoloured and with their gear on, where the rig (`rig-rework-v1`) can't. */

export const BASE_DIRECTIONS = WORN_DIRECTIONS;

const CATALOG = '/assets/player-bases-v1/catalog.json';
const ATTACK_SCOPE = 'base-idle-walk-unarmed-attack';
const SCOPES = ['base-only-idle-walk', ATTACK_SCOPE];
const FRAMES = 8;
const BACKDROP = '#12211c';

type Frame = FrameRecord & { pivot: [number, number] };

interface BaseSkin {
  height: number;
  idle: Record<Direction, Frame>;
  walk: Record<Direction, Frame[]>;
  /** Milliseconds of one whole walk cycle. */
  duration: Record<Direction, number>;
  attack?: Record<Direction, Frame[]>;
  /** For each direction the standing frame, then the walk frames. */
  hair?: HairSheets;
}

export interface BaseCatalog {
  provider: string;
  visualReview: boolean;
  scope: string;
  skins: Record<'male' | 'female', BaseSkin>;
  /** The same frames packed into a few sheets, which load much faster. */
  sheets?: SpriteSheetPage[];
}

/** Draws players during a gesture, such as eating. `paint` returns true if it drew the whole figure. */
interface GesturePainter {
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): boolean;
}

/**
 * Anything but `female`, even a missing appearance, counts as male, so there is always a body to
 * choose.
 */
export const baseGender = (entity: Pick<CharacterView, 'appearance'>): 'male' | 'female' =>
  entity.appearance?.gender === 'female' ? 'female' : 'male';

export const baseUnarmed = ({ look, equipmentVisuals, equipment }: CharacterView): boolean =>
  !look?.weapon && !equipmentVisuals?.weapon && !equipment?.weapon;

/**
 * `begins` only decides whether the art gets loaded; once it is there, its painter judges for
 * itself by what `paint` returns.
 */
interface Gesture {
  begins(entity: CharacterView, now: number): boolean;
  art: LateArt<GesturePainter>;
}

const knownDirection = (direction: string): Direction =>
  (BASE_DIRECTIONS as readonly string[]).includes(direction) ? (direction as Direction) : 'south';

/**
 * Demands exactly eight entries, since steps are computed up to 7 and looked up unchecked.
 */
const hasPaths = (frames: unknown, digests = false): boolean =>
  Array.isArray(frames) &&
  frames.length === FRAMES &&
  frames.every((frame) => frame?.path && (!digests || frame.sha256));

/** Throws if the art hasn't been reviewed or frames are missing. */
export function checkBaseCatalog(catalog: BaseCatalog): void {
  if (catalog.visualReview !== true || !SCOPES.includes(catalog.scope) || catalog.provider !== ART_PROVIDER)
    throw new Error('ตัวละครพื้นฐานยังไม่พร้อม');
  for (const gender of ['male', 'female'] as const) {
    const skin = catalog.skins?.[gender];
    // The duration must be above zero because the walk step is found by dividing by it; a missing
    // one fails the comparison too.
    const walks = (direction: Direction): boolean =>
      !!skin.idle?.[direction]?.path && hasPaths(skin.walk?.[direction]) && skin.duration?.[direction] > 0;
    // The height is tested first, so `walks` never runs on a missing skin.
    if (!(skin?.height > 0) || !BASE_DIRECTIONS.every(walks)) throw new Error('ท่าเดินตัวละครไม่ครบ');
    if (
      catalog.scope === ATTACK_SCOPE &&
      !BASE_DIRECTIONS.every((direction) => hasPaths(skin.attack?.[direction], true))
    )
      throw new Error('ท่าต่อสู้มือเปล่าไม่ครบ');
  }
}

const framesOf = ({ idle, walk, attack }: BaseSkin): Frame[] =>
  BASE_DIRECTIONS.flatMap((direction) => [idle[direction], ...walk[direction], ...(attack?.[direction] ?? [])]);

/**
 * Doesn't ask whether the blow has begun, so an action that starts slightly in the future already
 * shows its first frame. A missing `until` counts as 0, a time long past.
 */
const strikes = ({ action }: CharacterView, now: number): boolean =>
  action?.type === 'attack' && (action.until ?? 0) > now;

/**
 * Goes from 0 to 1 and stays within them: from 1000 to 1800, the time 1400 gives 0.5. The divisor
 * is at least 1, so an action without `until` doesn't divide by zero.
 */
const progressOf = ({ at, until = at }: NonNullable<CharacterView['action']>, now: number): number =>
  Math.max(0, Math.min(1, (now - at) / Math.max(1, until - at)));

/**
 * Holds the newest token for a canvas weakly, so canvases that were removed can be freed.
 */
const previews = new WeakMap<HTMLCanvasElement, symbol>();

/** Starts a preview on a canvas and returns a function that tells whether it is still the newest one there. */
export function beginPreview(canvas: HTMLCanvasElement): () => boolean {
  const token = Symbol('preview');
  previews.set(canvas, token);
  return () => previews.get(canvas) === token;
}

export class PlayerBasePainter implements PlayerPainter {
  readonly catalog: BaseCatalog;
  readonly images: Map<string, Picture>;
  readonly colors = new AppearanceColors();
  readonly wardrobe = new Wardrobe();
  /**
   * Must come after `wardrobe`, because fields are initialised in order and this one reads its
   * wearables.
   */
  readonly samurai = new SamuraiOutfits(this.wardrobe.wearables);
  private readonly fishing = new LateArt(() => PlayerFishingPainter.load(this.wardrobe.gear));
  private readonly standingEat = new LateArt(() => PlayerStandingEatPainter.load(this.wardrobe));
  /**
   * The order is the priority: the first painter that returns true ends the search.
   */
  private readonly gestures: readonly Gesture[] = [
    { begins: ({ action }, now) => standingEatFrame(action, now) >= 0, art: this.standingEat },
    { begins: ({ fishing }) => Boolean(fishing?.auto), art: this.fishing },
    {
      begins: ({ action }, now) => bandageFrame(action, now) >= 0,
      art: new LateArt(() => BandagePainter.load(this.wardrobe)),
    },
  ];
  /** All frames of a body, loaded on demand for players who weren't prepared, as the rig has drawn them so far. */
  private readonly skins = {
    male: new LateArt(() => this.loadSkin('male')),
    female: new LateArt(() => this.loadSkin('female')),
  };
  /** The standing frames of both bodies, loaded first so that players are visible at once. */
  private readonly standing = new LateArt(async () => {
    const { male, female } = this.catalog.skins;
    await this.loadFrames([male, female].flatMap(({ idle }) => Object.values(idle)));
    return true;
  });
  readonly pouches: GoldPouchPainter | undefined;
  private readonly hair: Record<'male' | 'female', HairPatches>;

  constructor(catalog: BaseCatalog, images = new Map<string, Picture>(), pouches?: GoldPouchPainter) {
    this.catalog = catalog;
    this.images = images;
    this.pouches = pouches;
    const { male, female } = catalog.skins;
    this.hair = { male: new HairPatches(male.hair), female: new HairPatches(female.hair) };
  }

  static async load({ lazy = false } = {}): Promise<PlayerBasePainter> {
    const [reply, pouches] = await Promise.all([fetch(CATALOG, { cache: 'no-cache' }), GoldPouchPainter.load()]);
    if (!reply.ok) throw new Error('โหลดตัวละครพื้นฐานไม่สำเร็จ');
    const catalog = (await reply.json()) as BaseCatalog;
    checkBaseCatalog(catalog);
    spriteAtlas.install(catalog.sheets ?? []);
    const painter = new PlayerBasePainter(catalog, new Map(), pouches);
    // Lazy loading returns without waiting for pictures; `frameRecord` requests the rest of a body
    // when a frame is first missed.
    if (lazy) void painter.standing.ask();
    else await Promise.all([painter.loadSkin('male'), painter.loadSkin('female')]);
    return painter;
  }

  private loadSkin(gender: 'male' | 'female'): Promise<void> {
    return this.loadFrames(framesOf(this.catalog.skins[gender]));
  }

  private async loadFrames(frames: readonly Frame[]): Promise<void> {
    const missing = frames.filter(({ path }) => !this.images.has(path));
    await Promise.all(missing.map(async (frame) => this.images.set(frame.path, await loadSprite(frame))));
  }

  /** Loads the fishing pose. Players stand at the water until then. */
  ensureFishing(): Promise<unknown> {
    return this.fishing.ask();
  }

  /** Loads the painter for players who combine pieces of the samurai set with ordinary gear. */
  ensureSakuraWeapon(): ReturnType<SamuraiOutfits['mixed']['ask']> {
    return this.samurai.mixed.ask();
  }

  /** Rejects only if the body can't be loaded; players are shown even if a garment or a gesture is missing. */
  async prepare(entity: CharacterView): Promise<true> {
    const { pouches, wardrobe, samurai } = this;
    // Started before the body so that all load side by side. `allSettled` never rejects, so a lost
    // garment can't fail `prepare` or leave a rejection unhandled while the body is awaited.
    const extras = Promise.allSettled([
      pouches?.prepare(entity),
      wardrobe.prepare(entity),
      samurai.prepare(entity),
      this.standingEat.value?.prepare(entity),
    ]);
    const gender = baseGender(entity);
    await Promise.all([this.loadSkin(gender), this.hair[gender].prepare(entity)]);
    await extras;
    return true;
  }

  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction = 'south',
    time = 0,
    now = Date.now(),
  ): void {
    const facing = knownDirection(direction);
    // Bandaging is drawn in three facings only, so the pouch follows the one shown: a player
    // facing `north-west` gets the pouch for `south-west`.
    const back = bandageFrame(entity.action, now) < 0 ? facing : bandageDirection(facing);
    this.pouches?.paint(ctx, entity, x, y, height, back, 'behind');
    this.paintBody(ctx, entity, x, y, height, facing, time, now);
    this.pouches?.paint(ctx, entity, x, y, height, back, 'front');
  }

  paintBody(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): void {
    if (this.samurai.paint(ctx, entity, x, y, height, direction, time, now)) return;
    for (const { begins, art } of this.gestures) {
      // Loaded painters are tried first. If the art is absent or declines, it is requested when
      // the gesture has begun, and the loop goes on, so that the player can still be drawn another
      // way in the meantime.
      if (art.value?.paint(ctx, entity, x, y, height, direction, time, now)) return;
      if (begins(entity, now)) void art.ask();
    }
    if (this.wardrobe.paint(ctx, entity, x, y, height, direction, time, now)) return;
    this.paintSprite(ctx, entity, x, y, height, direction, time, now);
  }

  frameRecord(
    entity: CharacterView,
    direction: string,
    walking: boolean,
    time: number,
    now = Date.now(),
  ): { skin: BaseSkin; frame: Frame; image: Picture | HTMLCanvasElement | undefined; blow: boolean } {
    const gender = baseGender(entity);
    const skin = this.catalog.skins[gender];
    const facing = knownDirection(direction);
    const side = BASE_DIRECTIONS.indexOf(facing);
    const { action } = entity;
    /** Attack frames are used for bare hands, and for weapons that can be drawn over them. */
    const blow = strikes(entity, now) && !!skin.attack && (baseUnarmed(entity) || this.wardrobe.showsWeapon(entity));
    let frame = skin.idle[facing];
    // Numbers the hair frames: nine for each direction, standing first. Side 2 at walk step 3 is 2
    // × 9 + 1 + 3 = 22.
    let moment = side * (FRAMES + 1);
    let cell = wornCell('stand', side, 0);
    if (blow) {
      // Halfway through the blow this is 0.5 × 8 = 4. The cap below 1 keeps the result at 7 or
      // less, the last index.
      const stroke = Math.floor(Math.min(0.999999, progressOf(action!, now)) * FRAMES);
      frame = skin.attack![facing][stroke]!;
      cell = wornCell('attack', side, stroke);
    } else if (walking) {
      // A negative or infinite time would give an index outside the frames.
      const elapsed = Number.isFinite(time) ? Math.max(0, time) : 0;
      // At 1150 ms of an 800 ms cycle this is 11.5, rounded down to 11, and the remainder by 8 is
      // step 3.
      const step = Math.floor((elapsed / skin.duration[facing]) * FRAMES) % FRAMES;
      frame = skin.walk[facing][step]!;
      moment += 1 + step;
      cell = wornCell('walk', side, step);
    }
    let source = this.images.get(frame.path);
    if (!source) {
      void this.skins[gender].ask();
      // While this direction is loading, show the nearest one that is there.
      const shown = sidesFrom(facing).find((way) => this.images.has(skin.idle[way].path)) ?? facing;
      const turned = BASE_DIRECTIONS.indexOf(shown);
      source = this.images.get(skin.idle[shown].path);
      // All three change together: the pivot, the hair and the gear must fit the picture that is
      // really drawn, not the one still loading.
      if (source) [frame, moment, cell] = [skin.idle[shown], turned * (FRAMES + 1), wornCell('stand', turned, 0)];
    }
    // Hair sheets hold standing and walking frames only, so a blow keeps the hair of its own art.
    const own = source && !blow ? this.hair[gender].image(source, moment, entity) : source;
    const body = this.colors.image(own, entity.appearance);
    return { skin, frame, image: body && this.wardrobe.over(body, entity, cell), blow };
  }

  frame(entity: CharacterView, direction: string, walking = false, time = 0): Picture | HTMLCanvasElement | undefined {
    return this.frameRecord(entity, direction, walking, time).image;
  }

  private paintSprite(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: string,
    time: number,
    now: number,
  ): void {
    const { skin, frame, image, blow } = this.frameRecord(entity, direction, !!entity.walking, time, now);
    if (!image) return;
    const scale = height / skin.height;
    // If no attack frames are used for this blow, a short sideways lunge and an arc stand in for
    // them.
    const swings = strikes(entity, now) && !blow;
    // A sine over half a turn rises from 0 to 1 at mid-blow and falls back, so the lunge reaches 4
    // pixels and ends where it began.
    const swing = swings ? Math.sin(progressOf(entity.action!, now) * Math.PI) : 0;
    ctx.save();
    ctx.imageSmoothingEnabled = false;
    if (swings) x += swing * 4 * (direction.includes('west') ? -1 : 1);
    const [footX, footY] = frame.pivot;
    // The pivot marks the feet, so they land on `x` and `y` at whatever scale.
    ctx.drawImage(image, x - footX * scale, y - footY * scale, image.width * scale, image.height * scale);
    if (swings) {
      // Multiplied instead of set, so the arc fades in and out within the opacity that the caller
      // chose.
      ctx.globalAlpha *= swing;
      ctx.strokeStyle = '#fff2b9';
      ctx.lineWidth = 2;
      ctx.beginPath();
      ctx.ellipse(x, y - 0.45 * height, 0.4 * height, 0.22 * height, -0.4, -1.1, 1.7);
      ctx.stroke();
    }
    ctx.restore();
  }

  async preview(
    canvas: HTMLCanvasElement,
    entity: CharacterView,
    direction: Direction = 'south',
    time = 0,
  ): Promise<void> {
    // Taken before the first wait, so that a later call on the same canvas makes this one stale;
    // it then stops before touching the canvas.
    const isNewest = beginPreview(canvas);
    await this.prepare(entity);
    await this.samurai.prepare(entity, direction).catch(() => undefined);
    await this.wardrobe.preparePreview(entity, direction);
    if (!isNewest()) return;
    const { width, height } = canvas;
    const ctx = canvas.getContext('2d')!;
    ctx.clearRect(0, 0, width, height);
    ctx.fillStyle = BACKDROP;
    ctx.fillRect(0, 0, width, height);
    // On a canvas 100 high, the feet stand at 90 and the figure is 78 tall, so its top is near 12.
    this.paint(ctx, entity, width / 2, 0.9 * height, 0.78 * height, direction, time);
  }
}
