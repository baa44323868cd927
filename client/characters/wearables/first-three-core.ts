import { Failures } from '../../kit/loading/failures.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import type { Direction } from '../../renderer/directions.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
import { attackProgress, paintWeaponAttack } from '../weapon-attack-motion.ts';
import { AppearanceColors } from '../appearance-colors.ts';
import { SakuraBattleOutfit } from '../sakura/sakura-battle-outfit.ts';
import { SakuraMaterialFit } from '../sakura/sakura-material-fit.ts';
import type {
  ComposedFrame,
  FoundFrame,
  LoadoutAudit,
  MissingFrame,
  ResolvedLayer,
  RigFrameRequest,
  WearablesCatalog,
  Wearer,
} from './catalog.ts';
import { auditLoadout, resolveRigFrame, rigPlayback } from './first-three-equipment.ts';
import { drawFrame, picturesOf, RESPIRATOR, type Subject } from './layer-easel.ts';
import { LegacyWornArt } from './legacy-worn-art.ts';
import { frameSignature, type Outfit, outfitOf } from './outfit.ts';
import { CARGO_PANTS } from './released-slots.ts';
import { RespiratorFaceAngles } from './respirator-face-angles.ts';
import { WELDING_MASK } from './welding-mask.ts';

/**
 * Composes players from frames: the body in its own colours, and the layers of every worn item. A composed frame is
 * kept and shared by all who look alike.
 */

/** Enough for a walking crowd, with eight frames each. With fewer, players would lose their frames and flicker. */
const MOST_FRAMES = 512;
const MOST_AUDITS = 128;
const MOST_FALLBACKS = 16;
const MOST_MOMENTS = 512;
const MOST_IMAGES = 512;

const REVIEWED = '/assets/equipment-rig-v1/catalog.json';
const DRAFT = '/assets/equipment-rig-v1/draft.json';

/** One frame of an outfit, and the key under which its picture is kept. */
interface Moment {
  /**
   * The frame as the catalogue describes it; its picture may not exist yet.
   */
  found: FoundFrame;
  key: string;
}

export class ModularAvatarPainter {
  readonly catalog: WearablesCatalog;
  /** The most recently requested pictures. */
  readonly images = new Map<string, Picture>();
  /**
   * By frame signature. Subclasses may replace a canvas under its key, so the entry here counts,
   * not the canvas first drawn.
   */
  readonly cache = new Map<string, HTMLCanvasElement>();
  readonly auditCache = new Map<string, LoadoutAudit>();
  readonly colors = new AppearanceColors();
  readonly legacyWornArt = new LegacyWornArt();
  readonly sakuraFit = new SakuraMaterialFit();
  readonly sakuraBattle = new SakuraBattleOutfit();
  private respiratorFit: RespiratorFaceAngles | undefined;
  private readonly pending = new Map<string, Promise<Picture>>();
  /**
   * Frames in the making, by request, so that paints in quick succession don't compose the same
   * frame twice.
   */
  private readonly composing = new Map<string, Promise<ComposedFrame | MissingFrame>>();
  private readonly moments = new Map<string, Moment>();
  /**
   * By outfit, action and direction: the frame of that movement that was made last. It holds the
   * canvas itself and so can still be shown after the cache has dropped it.
   */
  private readonly lastFrames = new Map<string, ComposedFrame>();
  /** Outfits with a picture that couldn't be loaded. */
  private readonly failures = new Failures();

  constructor(catalog: WearablesCatalog) {
    // Kept by reference, so clips that are added to the object later are found.
    this.catalog = catalog;
  }

  /** Loads the older catalogue or its draft, for pages on which art is reviewed. Undefined if it may not be shown. */
  static async load({ draft = false } = {}): Promise<ModularAvatarPainter | undefined> {
    const reply = await fetch(draft ? DRAFT : REVIEWED, { cache: 'no-store' });
    if (!reply.ok) return undefined;
    const catalog = (await reply.json()) as WearablesCatalog;
    return draft || catalog.productionApproved === true ? new ModularAvatarPainter(catalog) : undefined;
  }

  image(path: string): Promise<Picture> {
    const known = this.images.get(path);
    if (known) return Promise.resolve(known);
    return joinRunning(this.pending, path, async () => {
      const image = await this.fetchImage(path);
      // Stored only on success, so a picture that failed is requested again the next time.
      this.images.set(path, image);
      trimOldest(this.images, MOST_IMAGES);
      return image;
    });
  }

  protected async fetchImage(path: string): Promise<Picture> {
    const image = new Image();
    image.src = path;
    // Waits until the picture can be drawn, and rejects if it can't be loaded or decoded.
    await image.decode();
    return image;
  }

  audit(entity: Wearer): LoadoutAudit {
    const { worn } = outfitOf(entity);
    let audit = this.auditCache.get(worn);
    if (!audit) {
      // Clears everything instead of the oldest entry; an audit that is lost is simply made again.
      if (this.auditCache.size >= MOST_AUDITS) this.auditCache.clear();
      audit = auditLoadout(this.catalog, entity);
      this.auditCache.set(worn, audit);
    }
    return audit;
  }

  /** Composes somebody's standing frames; false if the look can't be shown. */
  async prepare(entity: Wearer): Promise<boolean> {
    return this.warmUp(entity);
  }

  protected async warmUp(entity: Wearer): Promise<boolean> {
    if (!this.audit(entity).ready) return false;
    const { skin, pose, parts, appearance } = outfitOf(entity);
    // Keys have the form pose/action/direction: "crowbar/idle/south" passes for the pose
    // "crowbar", and its third piece gives the direction.
    const standing = Object.keys(this.catalog.skins[skin]!.clips).filter((key) => key.startsWith(`${pose}/idle/`));
    const frames = await Promise.all(
      standing.map((key) => this.compose({ skin, pose, parts, appearance, direction: key.split('/')[2] })),
    );
    return frames.every(({ ready }) => ready);
  }

  compose(request: RigFrameRequest): Promise<ComposedFrame | MissingFrame> {
    // The text depends on the order of the fields. Equal requests with another order run
    // separately, but still end at the same frame signature.
    return joinRunning(this.composing, JSON.stringify(request), () => this.composeFrame(request));
  }

  protected async composeFrame(request: RigFrameRequest): Promise<ComposedFrame | MissingFrame> {
    const found = resolveRigFrame(this.catalog, request);
    if (!found.ready) return found;
    const { skin = '', pose = 'unarmed', direction = 'south', appearance = {} } = request;
    const { layers, source } = found;
    await this.prepareTailors(layers, skin, direction, !!appearance.samuraiBattle);
    // Made from the frame that was found and not from the request, so that different requests with
    // the same result share one canvas.
    const key = frameSignature(found, appearance);
    const known = this.cache.get(key);
    if (known) return { ...found, canvas: known };

    const worn = new Set(layers.map(({ partId }) => partId));
    // Either mask takes the cap drawn for this frame as its anchor. The cap needn't be worn, since
    // a frame lists every item that was drawn for it.
    const masked = worn.has(WELDING_MASK) || worn.has(RESPIRATOR);
    // The first standing frame is looked up for the cargo trousers in it, whatever the movement.
    // The result may be incomplete, which is why its layers are read with "?.".
    const standing = resolveRigFrame(this.catalog, { ...request, action: 'idle', frame: 0 });
    const subject: Subject = {
      found,
      skin,
      pose,
      direction,
      appearance,
      anchor: masked ? source.parts.cap?.layers[0]?.path : undefined,
      standing: standing.layers?.find(({ partId }) => partId === CARGO_PANTS)?.path,
    };
    const paths = picturesOf(subject);
    const [images] = await Promise.all([
      Promise.all(paths.map((path) => this.image(path))),
      subject.anchor && worn.has(RESPIRATOR) && (this.respiratorFit ??= new RespiratorFaceAngles()).prepare(),
    ]);
    // Promise.all keeps the order of the paths, so the index joins each path to its picture.
    const art = new Map(paths.map((path, i) => [path, images[i]!]));
    // Read after the wait above, because respiratorFit may only just have been created there.
    const { sakuraFit, sakuraBattle, legacyWornArt, respiratorFit: respirator } = this;
    await breathe();
    const skinned = this.colors.image(art.get(source.body)!, appearance);
    const canvas = drawFrame(subject, skinned, art, { sakuraFit, sakuraBattle, legacyWornArt, respirator });
    this.cache.set(key, canvas);
    trimOldest(this.cache, MOST_FRAMES);
    return { ...found, canvas };
  }

  private async prepareTailors(
    layers: readonly ResolvedLayer[],
    skin: string,
    direction: string,
    battle: boolean,
  ): Promise<void> {
    const plain = layers.filter(({ materialId }) => !materialId);
    // A variant adds a second name: the layers {partId: a, variant: b} and {partId: c} give a, b,
    // c.
    const legacy = plain.flatMap(({ partId, variant }) => [partId, variant ?? []].flat());
    await Promise.all([
      this.legacyWornArt.prepare(skin, direction, legacy),
      plain.length < layers.length && this.sakuraFit.prepare(skin, direction),
      battle && this.sakuraBattle.prepare(),
    ]);
  }

  /** Returns false if another painter has to draw the character. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): boolean {
    if (!this.audit(entity).ready) return false;
    const outfit = outfitOf(entity);
    // An action counts only until its end; one without an end counts as over. Those other than
    // attack and reload are shown as walking or standing.
    const doing = entity.action && (entity.action.until ?? 0) > now ? entity.action.type : undefined;
    const action = doing === 'attack' || doing === 'reload' ? doing : entity.walking ? 'walk' : 'idle';
    const clip = this.catalog.skins[outfit.skin]!.clips[`${outfit.pose}/${action}/${direction}`];
    const moment = clip && this.momentOf(outfit, action, direction, rigPlayback(entity, clip, time, now, direction));
    if (!moment) return false;
    const shown = this.shownFor(outfit, moment, action, direction);
    if (!shown) {
      if (!this.failures.has(outfit.signature)) this.warmUp(entity).catch(() => undefined);
      return false;
    }
    // A body 160 pixels tall that should appear 80 tall gives a scale of 0.5. The canvas may be
    // taller than the body, so its own height is of no use here.
    const scale = height / shown.rig.bodyHeight;
    const { pivot } = shown.source;
    const progress = attackProgress(entity, now);
    const smooth = ctx.imageSmoothingEnabled;
    // Keeps the pixels sharp when scaled. The setting belongs to the caller's context and is
    // restored afterwards.
    ctx.imageSmoothingEnabled = false;
    paintWeaponAttack(ctx, shown.canvas, { x, y, height, scale, pivot, direction, type: outfit.pose, progress });
    ctx.imageSmoothingEnabled = smooth;
    return true;
  }

  private momentOf(outfit: Outfit, action: string, direction: string, frame: number): Moment | undefined {
    const name = `${outfit.signature}|${action}/${direction}/${frame}`;
    let moment = this.moments.get(name);
    if (!moment) {
      const found = resolveRigFrame(this.catalog, { ...outfit, action, direction, frame });
      // Frames that aren't found are not remembered, so they appear as soon as the catalogue has
      // them.
      if (!found.ready) return undefined;
      moment = { found, key: frameSignature(found, outfit.appearance) };
      this.moments.set(name, moment);
      trimOldest(this.moments, MOST_MOMENTS);
    }
    return moment;
  }

  /** The wanted frame. Until it is made, the last one of the same movement or else a standing one. */
  private shownFor(outfit: Outfit, moment: Moment, action: string, direction: string): ComposedFrame | undefined {
    const canvas = this.cache.get(moment.key);
    if (canvas) return { ...moment.found, canvas };
    const movement = `${outfit.signature}|${action}/${direction}`;
    // Runs at each paint that lacks the wanted frame. The result isn't awaited; a later paint
    // finds it in the cache.
    this.failures.attempt(outfit.signature, () => this.make(outfit, moment, action, direction, movement));
    const last = this.lastFrames.get(movement);
    if (last) return last;
    const standing = this.momentOf(outfit, 'idle', direction, 0);
    // A standing frame is used only if it is already made; none is started here.
    const still = standing && this.cache.get(standing.key);
    return still && { ...standing.found, canvas: still };
  }

  private async make(
    { skin, pose, parts, appearance }: Outfit,
    { found }: Moment,
    action: string,
    direction: string,
    movement: string,
  ): Promise<void> {
    // The moment holds the frame itself, so its number is found again by identity in its clip.
    const frame = found.clip.frames.indexOf(found.source);
    // The fields are listed singly, which keeps the outfit's signature out of the request and its
    // key.
    const made = await this.compose({ skin, pose, parts, appearance, action, direction, frame });
    if (made.ready) {
      this.lastFrames.set(movement, made);
      trimOldest(this.lastFrames, MOST_FALLBACKS);
    }
  }
}
