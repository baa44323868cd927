/*
 * Chooses the frame that an NPC shows at a given time and draws it at a size that fits their age.
 * `prepare` comes first: it reads the separate catalogues that its entities need, lays their skins
 * over the shared catalogue and loads the pictures into `images`. `paint` then works without
 * waiting: `frame` names the wanted record, `shown` swaps it for one that is there if need be, and
 * the result is remembered in `lastFrames`. `retainEntities` trims both stores when the cast
 * changes.
 */
import { own } from '../../shared/kit/own.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { ART_PROVIDER, type Facings, type FrameRecord, type SkinRecord } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { SceneImageRetention } from '../renderer/images/scene-image-retention.ts';
import type { NpcPainter as NpcPainterFace, Skinned } from '../renderer/painters.ts';
import { readSceneResource } from '../renderer/scene-catalog.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { drawFrame } from './draw-frame.ts';
import { FACTORY_CATALOG_URL, STORY_CATALOG_URL, validateFactoryCatalog, validateStoryCatalog } from './story-art.ts';

/** Draws townspeople, merchants, guards and story givers, each from the skin made for them. */

export interface NpcSkin extends SkinRecord {
  /**
   * Required by `isReviewed` for the pharmacy crafter and the medic; `load` looks at
   * `sourceReviewed` and the provider only.
   */
  motionReviewed?: boolean;
  age?: number;
  storyAttack?: FrameRecord[];
  /**
   * Index of the frame that appears at `strikeAt`; 4 if absent. The same holds for the other two
   * impact fields.
   */
  storyImpactFrame?: number;
  frontAttack?: FrameRecord[];
  frontImpactFrame?: number;
  /**
   * Replaces `height` as the reference for the scale while a `frontAttack` frame is shown.
   */
  frontAttackHeight?: number;
  batonAttack?: Facings<FrameRecord[]>;
  batonImpactFrame?: Facings<number>;
  /**
   * Milliseconds per frame of a working gesture. The default depends on who works: 125 for the
   * medic and the `work` keepers, 220 for the city builder and the pet shop keeper.
   */
  workFrameMs?: number;
  storyFrameMs?: number;
}

export interface NpcCatalog {
  skins: Record<string, NpcSkin>;
  /**
   * An explicit `false` lets `paint` use the source picture where no frame is found; leaving it
   * out doesn't.
   */
  productionApproved?: boolean;
}

/** An NPC of the map, or a loader's record that only names a skin. */
export type NpcEntity = Skinned & Partial<Pick<CharacterView, 'id'>> & { factoryStoryNpc?: unknown };

const REMEMBERED = 64;
const COOKING_FRAMES = 40;
/**
 * Milliseconds for one full walk cycle at pace 1, whatever the number of frames: eight frames last
 * 80 ms each.
 */
const STEP = 640;

const isCook = ({ id }: NpcEntity): boolean => id === 'restaurant';

/** NPCs whose art is in a catalogue of its own, which is read when one of them is first prepared. */
interface OwnCatalog {
  /**
   * Also the key under which the reading is remembered, so it has to be unique among the
   * catalogues.
   */
  url: string;
  wants(entity: NpcEntity): boolean;
  unavailable: string;
  /** Returns what the catalogue adds, or throws if its art isn't approved. */
  accept(catalog: any): { skins?: Record<string, NpcSkin>; cooking?: FrameRecord[] };
}

/**
 * Returning `never` lets it stand as a branch of `?:` or after `??` without changing the type of
 * the expression.
 */
const refuse = (message: string): never => {
  throw new Error(message);
};

const isReviewed = ({ reviewed, provider, skin }: any): boolean =>
  !!reviewed && provider === ART_PROVIDER && !!skin?.sourceReviewed && !!skin.motionReviewed;

/**
 * `prepare` goes through these in order, one after another. An entry's `accept` either returns
 * usable art or throws, so nothing half accepted gets in.
 */
const OWN_CATALOGS: readonly OwnCatalog[] = [
  {
    url: '/assets/pharmacy-crafter-v1/catalog.json',
    wants: ({ id }) => id === 'pharmacy-crafter',
    unavailable: 'Pharmacy crafter art unavailable',
    accept: (catalog) =>
      isReviewed(catalog)
        ? { skins: { 'pharmacy-crafter-v1': catalog.skin } }
        : refuse('Pharmacy crafter art needs review'),
  },
  {
    url: '/assets/medic-nid-v1/catalog.json',
    wants: ({ id }) => id === 'medic',
    unavailable: 'Medic art unavailable',
    // Asks for a filled `frames` list although only the skin is taken over.
    accept: (catalog) =>
      isReviewed(catalog) && catalog.frames?.length
        ? { skins: { 'npc-28': catalog.skin } }
        : refuse('Medic art needs review'),
  },
  {
    url: STORY_CATALOG_URL,
    // Story givers with `factoryStoryNpc` are left to the next entry, so no entity wants both
    // story catalogues.
    wants: ({ kind, factoryStoryNpc }) => kind === 'dojo-story-npc' && !factoryStoryNpc,
    unavailable: 'โหลดภาพผู้ให้ภารกิจไม่สำเร็จ',
    accept: validateStoryCatalog,
  },
  {
    url: FACTORY_CATALOG_URL,
    wants: ({ factoryStoryNpc }) => !!factoryStoryNpc,
    unavailable: 'โหลด NPC บทที่ 2 ไม่สำเร็จ',
    accept: validateFactoryCatalog,
  },
  {
    url: '/assets/mali-cooking-v1/catalog.json',
    wants: isCook,
    unavailable: 'โหลดท่าทำอาหารป้ามาลีไม่สำเร็จ',
    accept: ({ reviewed, frames }) =>
      reviewed && frames?.length === COOKING_FRAMES ? { cooking: frames } : refuse('ท่าทำอาหารป้ามาลีไม่ครบ 40 เฟรม'),
  },
];

type FrameTable = Facings<FrameRecord | FrameRecord[]> | FrameRecord[] | undefined;

/**
 * Flattens the three shapes alike: one frame per direction, a list per direction, or a bare list.
 * An absent table adds nothing.
 */
const framesIn = (...tables: FrameTable[]): (FrameRecord | undefined)[] =>
  tables.flatMap((table) => Object.values(table ?? {}).flat());

/**
 * What `load` fetches at once when it isn't lazy; gestures and attacks wait for `prepare`.
 */
const bodyFrames = ({ source, idle, walk }: NpcSkin): (FrameRecord | undefined)[] => [source, ...framesIn(idle, walk)];

const allFrames = (skin: NpcSkin): (FrameRecord | undefined)[] => [
  ...bodyFrames(skin),
  ...framesIn(skin.gesture, skin.batonAttack, skin.storyAttack, skin.frontAttack),
];

/**
 * At 125 ms a frame, 250 ms gives index 2. An empty list gives `undefined`, as the index becomes
 * NaN.
 */
const looping = (frames: FrameRecord[], time: number, each: number): FrameRecord | undefined =>
  frames[Math.floor(time / each) % frames.length];

/** Picks an attack frame by time, so that frame `contact` appears when the server applies the hit. */
function struck(frames: FrameRecord[], time: number, entity: CharacterView, contact: number): FrameRecord | undefined {
  // The caller must have checked that there is an action. An absent `strikeAt` counts as the
  // start, and an absent `until` as the strike.
  const { at, strikeAt = at, until = strikeAt } = entity.action!;
  const count = frames.length;
  // The time before the hit is spread over the frames before `contact`, the rest over the others.
  // With six frames, contact 4 and a blow of 1000, 1400 and 1800, time 1200 gives floor(0.5 × 4) =
  // 2 and 1600 gives 4 + floor(0.5 × 2) = 5. `Math.max(1, …)` avoids a division by zero for a
  // phase without length.
  const index =
    time < strikeAt
      ? Math.min(contact - 1, Math.floor(((time - at) / Math.max(1, strikeAt - at)) * contact))
      : Math.min(
          count - 1,
          contact + Math.floor(((time - strikeAt) / Math.max(1, until - strikeAt)) * (count - contact)),
        );
  // A `contact` of 0 would give -1 before the hit, hence the lower bound.
  return frames[Math.max(0, index)];
}

/** Keepers with a gesture while they wait for customers: ms per frame, or 'work' for the skin's `workFrameMs`. */
const WAITING: Record<string, number | 'work'> = {
  'duke-merchant-v1': 350,
  'npc-31': 350,
  'town-reporter-v1': 350,
  'workshop-supplier-v1': 350,
  'pharmacy-may-v1': 350,
  'salvage-mechanic-v1': 'work',
};

/**
 * Where there is no `matchMedia`, as outside a browser, motion counts as wanted.
 */
const reducedMotion = (): boolean => globalThis.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false;

export class NpcPainter implements NpcPainterFace {
  readonly catalog: NpcCatalog;
  readonly images: Map<string, Picture>;
  /** The last picture drawn of each skin, least recent first. It is shown again while another one is loading. */
  readonly lastFrames = new Map<string, { frame: FrameRecord; image: Picture }>();
  /**
   * Empty until the cook's catalogue is accepted, which also switches off her cooking rule in
   * `frame`.
   */
  private cooking: FrameRecord[] = [];
  /**
   * A second record of the skins from separate catalogues, from which `prepare` restores them in
   * `catalog.skins`.
   */
  private readonly ownSkins: Record<string, NpcSkin> = {};
  /**
   * Holds promises, not results, so calls that overlap share one fetch.
   */
  private readonly ownCatalogs = new Map<string, Promise<void>>();
  private readonly retention = new SceneImageRetention<NpcEntity>();

  constructor(catalog: NpcCatalog, images = new Map<string, Picture>()) {
    this.catalog = catalog;
    this.images = images;
  }

  static async load({
    lazy = false,
    defer = false,
    skinIds,
    url = '/assets/full-skins-v4/npc-catalog.json',
  }: { lazy?: boolean; defer?: boolean; skinIds?: readonly string[]; url?: string } = {}): Promise<NpcPainter> {
    // Starts without any skins and fetches nothing; they have to be added to `catalog.skins`
    // before anybody is drawn.
    if (defer) return new NpcPainter({ skins: {} });
    const catalog = await readSceneResource<NpcCatalog>(url, 'โหลดชุด NPC 50 ตัวไม่สำเร็จ');
    const named = skinIds ?? Object.keys(catalog.skins);
    const skins = named.map((id) => own(catalog.skins, id));
    const whole = skins.every((skin) => skin?.sourceReviewed && skin.provider === ART_PROVIDER);
    // The count matters only without `skinIds`, when there must be exactly fifty. For a given
    // list, one unknown or unapproved id is enough to refuse it.
    if (named.length !== (skinIds?.length ?? 50) || !whole) throw new Error('ชุด NPC ต้องมีภาพต้นฉบับที่ตรวจแล้วครบ 50 ตัว');
    const painter = new NpcPainter(catalog);
    if (!lazy) await painter.loadFrames((skins as NpcSkin[]).flatMap(bodyFrames));
    return painter;
  }

  private async loadFrames(frames: readonly (FrameRecord | undefined)[]): Promise<void> {
    const missing = new Map<string, FrameRecord>();
    // Keyed by path, so a picture that several skins or directions share is loaded once per call.
    for (const frame of frames) if (frame?.path && !this.images.has(frame.path)) missing.set(frame.path, frame);
    await Promise.all([...missing].map(async ([path, frame]) => this.images.set(path, await loadSprite(frame))));
  }

  async prepare(entities: readonly NpcEntity[]): Promise<void> {
    // The returned function runs in `finally`, so the retention is told of the end even if a
    // catalogue or a picture fails.
    const done = this.retention.begin(entities);
    try {
      // Awaited one by one before the skins are looked up below, since the skins may come from
      // these catalogues. A failure ends the call before any picture is loaded.
      for (const source of OWN_CATALOGS) if (entities.some(source.wants)) await this.readOwnCatalog(source);
      // A map's package may have replaced these with other skins of the same name.
      Object.assign(this.catalog.skins, this.ownSkins);
      // Entities with the same skin count once. An unknown skin is passed over here; it throws
      // only when it is drawn or measured.
      const skins = new Set(entities.map(({ skinId }) => own(this.catalog.skins, skinId)));
      await this.loadFrames([
        ...[...skins].flatMap((skin) => (skin ? allFrames(skin) : [])),
        ...(entities.some(isCook) ? this.cooking : []),
      ]);
    } finally {
      done();
    }
  }

  private readOwnCatalog(source: OwnCatalog): Promise<void> {
    let task = this.ownCatalogs.get(source.url);
    if (!task) {
      // A failed reading is forgotten, so that the next `prepare` tries again, and the error still
      // reaches everyone who waits for this one.
      task = this.fetchOwnCatalog(source).catch((error: unknown) => {
        this.ownCatalogs.delete(source.url);
        throw error;
      });
      this.ownCatalogs.set(source.url, task);
    }
    return task;
  }

  private async fetchOwnCatalog({ url, unavailable, accept }: OwnCatalog): Promise<void> {
    // `accept` runs before anything is stored, so a refused catalogue leaves the painter as it
    // was. Catalogues without cooking frames keep the present ones.
    const { skins, cooking = this.cooking } = accept(await readSceneResource(url, unavailable));
    Object.assign(this.ownSkins, skins);
    this.cooking = cooking;
  }

  retainEntities(entities: readonly NpcEntity[]): number {
    // The callback names the art that each entity needs: their skin and, for the cook, the cooking
    // frames.
    const released = this.retention.trim(this.images, entities, (entity) => [
      own(this.catalog.skins, entity.skinId),
      isCook(entity) ? this.cooking : undefined,
    ]);
    // `lastFrames` holds pictures itself, so an entry goes once its path is neither retained nor
    // in `images`. Deleting from a Map during its iteration is allowed.
    for (const [skinId, { frame }] of this.lastFrames)
      if (!this.retention.paths.has(frame.path) && !this.images.has(frame.path)) this.lastFrames.delete(skinId);
    return released;
  }

  private skinOf(entity: CharacterView): NpcSkin {
    return own(this.catalog.skins, entity.skinId) ?? refuse(`Unassigned NPC: ${entity.id}`);
  }

  height(entity: CharacterView, height: number): number {
    const { age = 20 } = this.skinOf(entity);
    // At height 100, a twelve-year-old is 72 high and a fifteen-year-old 90. Without an age they
    // count as 20 and keep the full height.
    return height * (age < 13 ? 0.72 : age < 20 ? 0.9 : 1);
  }

  /** The frame to show: the first rule that applies decides. */
  frame(entity: CharacterView, direction: string, time: number): FrameRecord | undefined {
    const skin = this.skinOf(entity);
    const { id, kind, skinId, walking, action, npcDefender } = entity;
    const still = skin.idle?.[direction] ?? skin.source;
    const work = skin.gesture?.work;
    // Stands before all other rules, so a still NPC neither works, walks nor fights.
    if (entity.mapNpcStill) return still;
    if ((id === 'pharmacy-crafter' || id === 'medic') && work?.length)
      return reducedMotion() ? skin.source : looping(work, time, id === 'medic' ? (skin.workFrameMs ?? 125) : 125);
    // The start is included and the end isn't. An absent `until` counts as 0, so such an attack
    // doesn't show.
    const strikes = action?.type === 'attack' && time >= action.at && time < (action.until ?? 0);
    if (npcDefender && strikes && skin.storyAttack?.length)
      return struck(skin.storyAttack, time, entity, skin.storyImpactFrame ?? 4);
    // This comes before the walking rule, so story givers with a southern gesture keep it in any
    // direction and even while they walk.
    if (kind === 'dojo-story-npc' && skin.gesture?.south?.length)
      return looping(skin.gesture.south, time, skin.storyFrameMs ?? 350);
    if (id === 'warehouse' && skin.gesture?.south?.length === 40) return looping(skin.gesture.south, time, 125);
    if (isCook(entity) && !walking && this.cooking.length) return looping(this.cooking, time, 125);
    if ((skinId === 'courage-uncle-v1' || skinId === 'fishing-keeper-v1') && skin.gesture?.['south-east']?.length)
      return looping(skin.gesture['south-east'], time, 125);
    if (npcDefender && strikes && skin.frontAttack?.length === 8)
      return struck(skin.frontAttack, time, entity, skin.frontImpactFrame ?? 4);
    if (kind === 'camp-guard' && strikes && skin.batonAttack?.[direction]?.length)
      return struck(skin.batonAttack[direction], time, entity, skin.batonImpactFrame?.[direction] ?? 4);
    if (!walking) {
      const gesture = this.waiting(skin, skinId, direction, time);
      if (gesture) return gesture;
    }
    if (walking) {
      const walk = skin.walk?.[direction];
      // Only roaming NPCs step by their speed, and at least at a quarter of the pace, so slow ones
      // still move their legs. At speed 2, 80 ms is 80 × 2 / 640 = a quarter of the cycle, frame 2
      // of 8.
      const pace = entity.roaming && Number.isFinite(entity.speed) ? Math.max(0.25, entity.speed!) : 1;
      return walk?.length ? walk[Math.floor(((time * pace) / STEP) * walk.length) % walk.length] : undefined;
    }
    return still;
  }

  /** The gesture of keepers without customers. */
  private waiting(skin: NpcSkin, skinId: string | undefined, direction: string, time: number): FrameRecord | undefined {
    const gesture = skin.gesture?.[direction];
    const work = skin.gesture?.work;
    // Time 0 means at rest beside the truck; any other time loops the south-east gesture, whatever
    // the direction.
    if (skinId === 'supply-delivery-v1')
      return time === 0 ? skin.source : looping(skin.gesture?.['south-east'] ?? [], time, 120);
    if (skinId === 'merchant-market-v1' && gesture?.length) {
      // Plays forwards and back without doubling the end frames: five frames make eight steps, 0 1
      // 2 3 4 3 2 1. The lower bound keeps a single frame from giving a cycle of 0.
      const steps = Math.max(1, 2 * gesture.length - 2);
      const step = Math.floor(time / 350) % steps;
      return gesture[step < gesture.length ? step : steps - step];
    }
    const each = own(WAITING, skinId);
    if (each && gesture?.length) return looping(gesture, time, each === 'work' ? (skin.workFrameMs ?? 125) : each);
    if ((skinId === 'city-builder-v1' || skinId === 'pet-shop-keeper-v1') && work?.length)
      return looping(work, time, skin.workFrameMs ?? 220);
    return undefined;
  }

  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction = 'south',
    time = 0,
  ): void {
    const skin = this.skinOf(entity);
    // With no frame at all, such as for a walk without steps, nothing is drawn unless the
    // catalogue is marked as not approved.
    const wanted =
      this.frame(entity, direction, time) ?? (this.catalog.productionApproved === false ? skin.source : undefined);
    const shown = wanted && this.shown(entity, skin, direction, wanted);
    if (!shown) return;
    const { frame, image } = shown;
    const skinId = entity.skinId!;
    // A Map keeps the place of a key that is set again, so it is deleted first to move the skin to
    // the recent end.
    this.lastFrames.delete(skinId);
    this.lastFrames.set(skinId, shown);
    trimOldest(this.lastFrames, REMEMBERED);

    // Frames of the front attack may have a reference height of their own. If the reference is
    // absent or 0, the scale comes down to the age factor.
    const reference = skin.frontAttack?.includes(frame) ? skin.frontAttackHeight : skin.height;
    const scale = this.height(entity, height) / (reference || height);
    if (skinId === 'city-builder-v1' && !entity.mapNpcStill) drawBuilderGlow(ctx, x, y, height, time);
    // Drawn before the body so that it lies behind her, and only if a cooking frame is really
    // shown, not a substitute.
    if (isCook(entity) && this.cooking.includes(frame))
      drawMaliStoveStand(ctx, x, y, this.height(entity, height) / STAND_BODY);
    drawFrame(ctx, frame, image, x, y, scale);
  }

  /** The wanted picture, or while it is loading the closest one that is there. */
  private shown(
    entity: CharacterView,
    skin: NpcSkin,
    direction: string,
    wanted: FrameRecord,
  ): { frame: FrameRecord; image: Picture } | undefined {
    const image = this.images.get(wanted.path);
    if (image) return { frame: wanted, image };
    // A still NPC skips the last picture, which may come from a walk or a gesture; others prefer
    // it to a sudden change of pose.
    const last = entity.mapNpcStill ? undefined : this.lastFrames.get(entity.skinId!);
    if (last) return last;
    for (const frame of [skin.idle?.[direction], skin.source]) {
      const ready = frame && this.images.get(frame.path);
      if (ready) return { frame, image: ready };
    }
    return undefined;
  }
}

function drawBuilderGlow(ctx: CanvasRenderingContext2D, x: number, y: number, h: number, time: number): void {
  ctx.save();
  // Later alphas are multiplied by this one, so a figure that the caller draws faded has an
  // equally faded glow.
  const alpha = ctx.globalAlpha;
  const glow = ctx.createRadialGradient(x, y - 0.4 * h, 0, x, y - 0.4 * h, 0.72 * h);
  glow.addColorStop(0, 'rgb(255 213 117 / 0.13)');
  glow.addColorStop(1, 'rgb(255 213 117 / 0)');
  ctx.fillStyle = glow;
  ctx.fillRect(x - h, y - 1.25 * h, 2 * h, 1.55 * h);
  const radius = 0.42 * h;
  // The ring pulses slowly between 0.68 and 0.92 of its strength, once in about 6.9 seconds (2π ×
  // 1100 ms).
  ctx.globalAlpha = alpha * 0.38 * (0.8 + 0.12 * Math.sin(time / 1100));
  ctx.strokeStyle = 'rgb(244 200 99)';
  ctx.lineWidth = 1.5;
  ctx.beginPath();
  ctx.ellipse(x, y + 2, radius, radius * 0.36, 0, 0, 2 * Math.PI);
  ctx.stroke();
  ctx.fillStyle = '#ffdc8a';
  // Five sparks rise a fifth of a cycle apart, each for 4.2 seconds. The sine makes them invisible
  // at both ends, which hides the jump back to the ground.
  for (let i = 0; i < 5; i++) {
    const phase = (time / 4200 + i / 5) % 1;
    ctx.globalAlpha = alpha * Math.sin(phase * Math.PI) * 0.5;
    ctx.fillRect(x + Math.cos(i * 2.4) * 0.7 * radius, y - phase * 0.95 * h, 2, 2);
  }
  ctx.restore();
}

/** The cook's height in the pixels of `STOVE_STAND`, whose rows are left, top, width, height and colour. */
const STAND_BODY = 176;
/**
 * Order matters: each lighter strip is painted over the dark one before it, which remains as an
 * outline.
 */
const STOVE_STAND = [
  [101, 126, 5, 51, '#1c211e'],
  [103, 128, 2, 45, '#636c64'],
  [130, 126, 5, 53, '#1c211e'],
  [131, 129, 2, 45, '#697169'],
  [104, 155, 29, 5, '#222a25'],
  [106, 156, 25, 2, '#657069'],
  [99, 176, 13, 4, '#1b211e'],
  [125, 178, 14, 4, '#1b211e'],
] as const;

/** Draws the stand of the cook's stove, which is behind her. */
export function drawMaliStoveStand(ctx: CanvasRenderingContext2D, x: number, y: number, scale: number): void {
  ctx.save();
  for (const [left, top, width, height, colour] of STOVE_STAND) {
    ctx.fillStyle = colour;
    // The point (96, 181) of the stand falls on `x`, `y`. At scale 1, the first strip starts 5 to
    // the right and 55 above.
    ctx.fillRect(x + (left - 96) * scale, y + (top - 181) * scale, width * scale, height * scale);
  }
  ctx.restore();
}
