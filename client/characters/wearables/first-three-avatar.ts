/*
 * Chooses a catalogue at start and then paints players from it, fetching the art of a look when it
 * is first needed. A look passes through firstThreeVisualEntity and outfitOf, whose signature keys
 * the running preparations and fetches. While the art of a new look is missing, paint starts
 * loading it and shows the character's previous clothes; otherwise the base class composes and
 * paints. Frames borrowed from another direction are flipped here, after the base class has
 * composed them.
 */
import { Failures } from '../../kit/loading/failures.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import { DIRECTIONS, type Direction, screenDirection } from '../../renderer/directions.ts';
import { fetchSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
import { type Cut, readCell, WORN_SCALE } from '../worn-cells.ts';
import { AvatarRuntime, type RuntimeManifest } from './avatar-runtime.ts';
import type { ComposedFrame, MissingFrame, RigFrameRequest, WearablesCatalog, Wearer } from './catalog.ts';
import { ModularAvatarPainter } from './first-three-core.ts';
import { KHOM, type KhomHoldCatalog, mergeKhomHold } from './khom-hold.ts';
import { outfitOf } from './outfit.ts';
import { sketch } from './pixels.ts';
import { firstThreeVisualEntity, type WearableVisual } from './visual-entity.ts';

export { RELEASED_SLOTS } from './released-slots.ts';
export { firstThreeVisualEntity, type WearableVisual };

const MANIFEST = '/assets/avatar-runtime-v1/catalog.json';
const WHOLE = '/assets/equipment-first-three-v1/catalog.json';
const KHOM_HOLD = '/assets/khom-faek-hold-v5/catalog.json';
const SCOPE = 'first-three-wearables';
const MOST_VISUALS = 64;

type Worn = Pick<WearableVisual, 'avatar' | 'appearance' | 'equipmentVisuals'>;

/**
 * Leaves out facing, action and walking, so that a remembered look can be laid over the current
 * state without freezing the movement.
 */
const wornBy = ({ avatar, appearance, equipmentVisuals }: WearableVisual): Worn => ({
  avatar,
  appearance,
  equipmentVisuals,
});

/**
 * Gives undefined for a refused request, but rejects if the network fails or the reply isn't JSON.
 */
async function readCatalog<Catalog>(path: string): Promise<Catalog | undefined> {
  const reply = await fetchSceneResource(path, { cache: 'no-cache' });
  return reply.ok ? ((await reply.json()) as Catalog) : undefined;
}

const SIDE = 192;

/**
 * The cut gives a rectangle in the sheet and the place of its top left corner in the frame. Place
 * and size are multiplied by WORN_SCALE, the source rectangle is not; the rest of the frame stays
 * transparent.
 */
function frameOf(sheet: Picture, [x, y, width, height, left, top]: Cut): HTMLCanvasElement {
  const { canvas, ctx } = sketch(SIDE, SIDE);
  const place = [left, top, width, height].map((pixels) => pixels * WORN_SCALE) as [number, number, number, number];
  ctx.drawImage(sheet, x, y, width, height, ...place);
  return canvas;
}

/** Draws players in their clothes, from art that was made for every frame. */
export class FirstThreePainter extends ModularAvatarPainter {
  /** Loads the art of a look on demand; undefined if the catalogue is already complete. */
  runtime: AvatarRuntime | undefined;
  /**
   * Canvases that are already flipped. Without it, a frame taken from the cache would be flipped
   * back. The weak set doesn't keep canvases alive after the caches have let go of them.
   */
  private readonly mirrored = new WeakSet<HTMLCanvasElement>();
  /**
   * By outfit signature. A finished task stays here, so that the movements aren't requested again
   * at every prepare.
   */
  private readonly warmUps = new Map<string, Promise<void>>();
  private readonly preparing = new Map<string, Promise<boolean>>();
  /** The look in which each character was last drawn. */
  private readonly lastVisuals = new Map<string, Worn>();
  private readonly fetches = new Failures();

  /** Undefined if the art hasn't been released. */
  static override async load(): Promise<FirstThreePainter | undefined> {
    const manifest = await readCatalog<RuntimeManifest>(MANIFEST);
    // The whole catalogue is read only if the manifest can't be had. A manifest that fails its
    // checks gives no painter at all.
    return manifest ? FirstThreePainter.overRuntime(manifest) : FirstThreePainter.overWholeCatalog();
  }

  private static overRuntime(manifest: RuntimeManifest): FirstThreePainter | undefined {
    const { productionApproved, scope, version, skins } = manifest;
    if (productionApproved !== true || scope !== 'first-three-runtime' || version !== 1) return undefined;
    // The poses are left out and the clips start empty, so at first this catalogue knows the skins
    // but none of their frames.
    const bare = Object.entries(skins).map(([id, { poses, ...skin }]) => [id, { ...skin, clips: {} }]);
    const painter = new FirstThreePainter({
      version: 1,
      productionApproved: true,
      scope: SCOPE,
      skins: Object.fromEntries(bare),
      fileHashes: {},
    });
    // The runtime gets the painter's own catalogue object, not a copy. Audits are kept by the
    // painter and would go on calling a look incomplete after its art was added, hence the
    // callback that clears them.
    painter.runtime = new AvatarRuntime(manifest, painter.catalog, () => painter.auditCache.clear());
    return painter;
  }

  private static async overWholeCatalog(): Promise<FirstThreePainter | undefined> {
    const catalog = await readCatalog<WearablesCatalog>(WHOLE);
    if (catalog?.productionApproved !== true || catalog.scope !== SCOPE) return undefined;
    const khom = await readCatalog<KhomHoldCatalog>(KHOM_HOLD);
    // The hold is optional, and is merged before the painter is built.
    if (khom?.reviewed === true) mergeKhomHold(catalog, khom);
    return new FirstThreePainter(catalog);
  }

  /** Addresses of items name a cell of a sheet, those of bodies a whole picture. */
  protected override async fetchImage(address: string): Promise<Picture> {
    const { path, cut } = readCell(address);
    const picture = await loadSprite({ path, sha256: this.catalog.fileHashes[path] });
    return cut ? frameOf(picture, cut) : picture;
  }

  protected override async composeFrame(request: RigFrameRequest): Promise<ComposedFrame | MissingFrame> {
    const made = await super.composeFrame(request);
    // On a repeated request the base class finds the flipped canvas in its cache, and it is
    // returned as it is.
    if (!made.ready || !made.source.mirrorX || this.mirrored.has(made.canvas)) return made;
    const { width, height } = made.canvas;
    const { canvas, ctx } = sketch(width, height);
    ctx.scale(-1, 1);
    // With the x axis reversed, a picture drawn from -width to 0 fills the canvas. For a width of
    // 192, the left edge at -192 lands at 192, on the right.
    ctx.drawImage(made.canvas, -width, 0);
    this.mirrored.add(canvas);
    // The base class has cached the picture unflipped, and paint reads the cache directly, so the
    // entry has to be replaced. Setting a key that exists is harmless during the loop.
    for (const [key, known] of this.cache) if (known === made.canvas) this.cache.set(key, canvas);
    return { ...made, canvas };
  }

  /** Loads and composes what is needed to show somebody; false if this painter can't dress them. */
  override async prepare(entity: Wearer): Promise<boolean> {
    const visual = firstThreeVisualEntity(entity);
    if (!visual) return false;
    return joinRunning(this.preparing, outfitOf(visual).signature, async () => {
      // The order matters: the audit in warmUp needs the clips that fetchArt brings.
      if (!(await this.fetchArt(visual)) || !(await this.warmUp(visual))) return false;
      await this.warmKhomMotion(visual);
      return true;
    });
  }

  /** Loads what a look needs; false if some of it has no art. */
  async fetchArt(visual: WearableVisual): Promise<boolean> {
    return !this.runtime || this.runtime.prepare(visual);
  }

  /**
   * Composes a single frame in the given direction, where prepare makes the standing frames of all
   * directions.
   */
  async preparePreview(entity: Wearer, direction: Direction): Promise<boolean> {
    const visual = firstThreeVisualEntity(entity);
    if (!visual || !(await this.fetchArt(visual))) return false;
    const { skin, pose, parts, appearance } = outfitOf(visual);
    return (await this.compose({ skin, pose, parts, appearance, direction })).ready;
  }

  /** Composes the Khom club's movements: the attack in the current direction first, the rest in the background. */
  async warmKhomMotion(visual: WearableVisual): Promise<void> {
    if (visual.equipmentVisuals.weapon?.type !== KHOM || !this.audit(visual).ready) return;
    const { signature } = outfitOf(visual);
    let task = this.warmUps.get(signature);
    if (!task) {
      // The task is kept before it ends, so that callers with the same outfit wait for the same
      // one.
      task = this.makeKhomMotion(visual, () => this.warmUps.delete(signature));
      this.warmUps.set(signature, task);
    }
    await task;
  }

  private async makeKhomMotion(visual: WearableVisual, onFailure: () => void): Promise<void> {
    const { skin, pose, parts, appearance } = outfitOf(visual);
    const { clips } = this.catalog.skins[skin]!;
    const make = (action: string, direction: Direction): Promise<unknown> =>
      Promise.all(
        clips[`${pose}/${action}/${direction}`]!.frames.map((_, frame) =>
          this.compose({ skin, pose, parts, appearance, action, direction, frame }),
        ),
      );
    const { facing } = visual;
    // The facing may already be the name of a direction; if not, screenDirection converts it.
    const ahead = DIRECTIONS.find((direction) => direction === (facing as unknown)) ?? screenDirection(facing);
    const theRest = async (): Promise<void> => {
      // Attacks come before walking, and one direction is finished before the next begins, so that
      // the background work never asks for more than one clip at a time. The attack straight ahead
      // is left out because it is already made.
      for (const action of ['attack', 'walk'])
        for (const direction of DIRECTIONS) if (action === 'walk' || direction !== ahead) await make(action, direction);
    };
    try {
      await make('attack', ahead);
    } catch (error) {
      onFailure();
      // Passed on to prepare, which then rejects. The forgotten task lets a later call start over.
      throw error;
    }
    // Not awaited, so prepare ends after the first attack. A failure here only makes the outfit
    // eligible for another try.
    theRest().catch(onFailure);
  }

  override paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): boolean {
    const visual = firstThreeVisualEntity(entity);
    if (!visual) return false;
    const { id } = entity;
    if (this.runtime && !this.runtime.ready(visual)) {
      this.fetches.attempt(outfitOf(visual).signature, () => this.prepare(entity));
      // Show the old clothes until the new ones have loaded.
      const last = this.lastVisuals.get(id);
      // Old clothes fit only the body they were drawn on. With another skin, or with no earlier
      // look, the character is left to another painter.
      if (last?.avatar.skin !== visual.avatar.skin) return false;
      // The old clothes overwrite the new ones, while facing and action remain current.
      return super.paint(ctx, { ...visual, ...last }, x, y, height, direction, time, now);
    }
    if (id) {
      this.lastVisuals.set(id, wornBy(visual));
      trimOldest(this.lastVisuals, MOST_VISUALS);
    }
    // Passes on the narrowed visual and not the entity, so that the outfit is the one that prepare
    // composed.
    return super.paint(ctx, visual, x, y, height, direction, time, now);
  }
}
