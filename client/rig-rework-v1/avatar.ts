/*
 * Decides for each character and frame whether to draw a finished kit, a similar one or the base
 * sprite, and keeps the builds going that are needed for this. The key of a plan, made from look
 * and direction, connects everything: requests, finished kits, failures and the ranking of the
 * scene. Each snapshot goes through `update`, which ranks the scene, drops outdated requests and
 * feeds the combat effects. `paint` then reads these, requests what it lacks without waiting, and
 * leaves its state for the effects that are drawn later.
 */
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { beginPreview, type PlayerBasePainter } from '../characters/player-base-avatar.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import type { Direction } from '../renderer/directions.ts';
import { makeCanvas } from '../renderer/images/canvas.ts';
import { lanes } from '../renderer/images/lanes.ts';
import { inHurry } from '../renderer/pacing/slices.ts';
import type { FootContact, PlayerPainter } from '../renderer/painters.ts';
import { sceneWorkGate } from '../renderer/pacing/scene-work-gate.ts';
import type { CharacterView, DrawRecord, Stage } from '../renderer/surface.ts';
import { startPageWorker } from '../start/page-worker.ts';
import { RigAssets } from './assets.ts';
import { rigAttackLunge } from './attack-lunge.ts';
import { maskSide, paintTinted, RigEffects } from './combat/effects.ts';
import type { ActiveEquipment, RigItem } from './equipment-art.ts';
import { FootContacts } from './footsteps.ts';
import { sidesFrom } from '../renderer/facing.ts';
import { rememberFigure } from './last-figure.ts';
import { Locomotion } from './locomotion.ts';
import { KitCache, type MakeKit, orderOf } from './kit-cache.ts';
import { TURNED, UNSEEN } from './kit-queue.ts';
import type { RigPaintMeta } from './native/meta.ts';
import { RigPlanCache } from './plan-cache.ts';
import {
  directionForFacing,
  isAfoot,
  isInCostume,
  playersOf,
  RIG_DIRECTIONS,
  rigCompatibilityMode,
  type RigPlan,
  type RigPoseState,
  rigState,
  weaponEnhancement,
} from './policy.ts';
import { ReceivedHitReaction } from './combat/received-hit.ts';
import { RigFrames } from './rig-frames.ts';
import type { RigKit } from './rig-kit.ts';
import { StandingIn } from './standing-in.ts';
import { openWorkshop } from './workshop.ts';
import { assign } from '../../shared/kit/assign.ts';

const BATCH = 12;
const MOST_ACTORS = 64;
const MOST_FRAMES = 4096;

/** Before a map is shown, the kits of people within `NEAR` tiles are awaited for at most `NEIGHBOURS_MS`. */
const NEAR = 6;
const NEIGHBOURS_MS = 150;

/** Whether a character is drawn as a still portrait in a panel, without effects and sounds. */
const isPortrait = ({ rigPortrait, rigPreviewMotion }: CharacterView): boolean =>
  Boolean(rigPortrait && !rigPreviewMotion);

/** Prepares all characters in parallel. A failure is logged and doesn't stop the others. */
async function eachAlone(
  characters: readonly CharacterView[],
  prepare: (character: CharacterView) => Promise<unknown>,
): Promise<void> {
  // allSettled waits for all of them, so errors are logged after the last character is done.
  for (const result of await Promise.allSettled(characters.map(prepare)))
    if (result.status === 'rejected') console.error(result.reason);
}

interface Painted {
  state: RigPoseState;
  meta: RigPaintMeta;
}

/**
 * Draws players with everything they wear, in any pose. The kit of a look is built once per direction, outside the
 * frame loop. Until it is ready, and for looks that the rig doesn't support, base sprites are drawn.
 */
export class RigAvatarPainter implements PlayerPainter {
  readonly legacy: PlayerBasePainter;
  readonly assets: RigAssets;
  readonly registry: ReadonlyMap<string, RigItem>;
  /**
   * What was last drawn of each live character. Portraits are left out, so a panel can't overwrite
   * the pose of the same player on the map.
   */
  readonly byActor = new Map<string, Painted>();
  readonly hideGunRange = true;
  /**
   * Stops movements of the body, such as lunges and recoil, and all that `decorationsReduced`
   * stops.
   */
  reduced = false;
  /**
   * Stops only additions such as footprints, weapon trails and the red flash. Bodies still lunge.
   */
  decorationsReduced = false;
  onFootContact: FootContact | undefined;

  private readonly plans = new RigPlanCache();
  private readonly cache: KitCache;
  private readonly standingIn = new StandingIn();
  private readonly effects = new RigEffects();
  private readonly receivedHits = new ReceivedHitReaction();
  private readonly contacts = new FootContacts();
  private readonly locomotion = new Locomotion();
  private mask: HTMLCanvasElement | undefined;
  /** The id of this page's own player, whose new poses are always drawn at once. */
  private own: string | undefined;

  constructor(legacy: PlayerBasePainter, assets: RigAssets, { items }: ActiveEquipment, make: MakeKit) {
    this.legacy = legacy;
    this.assets = assets;
    this.registry = new Map(items.map((item) => [item.id, item]));
    // Frames are limited by number and by bytes, as their size depends on how large figures are
    // drawn.
    const frames = new RigFrames({ maxEntries: MOST_FRAMES, maxBytes: assets.memoryBudget.buildBytes });
    this.cache = new KitCache(make, frames, assets.memoryBudget);
  }

  static async load(legacy: PlayerBasePainter | Promise<PlayerBasePainter>): Promise<RigAvatarPainter> {
    const assets = new RigAssets();
    const two = lanes(2);
    // Builds on this page, given to the workshop in addition to the worker. The builder is
    // imported when the first such build runs, so it doesn't delay loading. Kits that somebody is
    // already looking at are built in a hurry.
    const makeHere: MakeKit = (request, isSeen) =>
      two(async () => {
        const { makeKit } = await import('./kit/make-kit.ts');
        return isSeen ? inHurry(() => makeKit(request, assets)) : makeKit(request, assets);
      });
    const make = openWorkshop(() => startPageWorker('/figure-worker.js'), makeHere);
    // The base painter and the list of items load in parallel. If either fails, there is no
    // painter at all.
    const [base, registry] = await Promise.all([legacy, assets.registry()]);
    return new RigAvatarPainter(base, assets, registry, make);
  }

  get kits(): ReadonlyMap<string, RigKit> {
    return this.cache.kits;
  }

  get catalog(): PlayerBasePainter['catalog'] {
    return this.legacy.catalog;
  }

  ensureFishing(): Promise<unknown> {
    return this.legacy.ensureFishing();
  }

  ensureSakuraWeapon(): ReturnType<PlayerBasePainter['ensureSakuraWeapon']> {
    return this.legacy.ensureSakuraWeapon();
  }

  frame(...request: Parameters<PlayerBasePainter['frame']>): ReturnType<PlayerBasePainter['frame']> {
    return this.legacy.frame(...request);
  }

  /**
   * The type promises a key, but a look that the rig doesn't support may have none, so
   * `pinEntities` and `preview` check for that.
   */
  key(character: CharacterView, direction: Direction): RigPlan & { key: string } {
    return this.plans.key(character, direction, this.registry) as RigPlan & { key: string };
  }

  keys(character: CharacterView): RigPlan[] {
    return this.plans.keys(character, RIG_DIRECTIONS, this.registry);
  }

  /** Keeps the kits of everybody in the scene, ranked by distance to the first character, the page's own player. */
  pinEntities(characters: readonly CharacterView[]): void {
    const scene = new Map<string, number>();
    for (const character of characters) {
      if (isInCostume(character)) continue;
      // Without valid coordinates the distance is NaN, which becomes 0, so such a character ranks
      // with the player.
      const away = Math.hypot(character.x - characters[0]!.x, character.y - characters[0]!.y) || 0;
      const shown = directionForFacing(character.facing);
      // Somebody who already has a kit can be shown from another side for a while, so their
      // visible side may wait. For the player `away` is 0, which makes this 0 too: their visible
      // side stays first.
      const turned = away && this.isDressed(character) ? TURNED : 0;
      this.keys(character).forEach(({ key }, i) => {
        // At 5 tiles, the visible side ranks 5 for somebody without a kit and 5 + TURNED for
        // somebody with one. Sides that nobody sees rank 5 + UNSEEN. The index works because
        // `keys` follows the order of RIG_DIRECTIONS.
        const place = away + (RIG_DIRECTIONS[i] === shown ? turned : UNSEEN);
        // People who look the same share a key, and the nearest counts: at 3 and 9 tiles the kit
        // ranks 3.
        if (key) scene.set(key, Math.min(place, scene.get(key) ?? Infinity));
      });
    }
    // Replaces the previous ranking as a whole. An empty list releases all kits to the normal
    // limit.
    this.cache.pin(scene);
  }

  /** Whether a kit is ready for any direction. It is shown from that side until the others are built. */
  private isDressed(character: CharacterView): boolean {
    return this.keys(character).some(({ key }) => key && this.kits.has(key));
  }

  /**
   * True for an empty scene. Failed sides count as settled, so a look that can't be built doesn't
   * hold up the map. `isSettled` is passed on as a bare function and therefore has to work without
   * its object.
   */
  sceneReadyFor(characters: readonly CharacterView[]): boolean {
    return characters.every(
      (character) => rigCompatibilityMode(character) || this.keys(character).every(this.cache.isSettled),
    );
  }

  async prepareEntities(characters: readonly CharacterView[]): Promise<void> {
    // The ranking comes first, as requests for the scene are judged by it.
    this.pinEntities(characters);
    // 30 people are prepared as 12, 12 and 6. A batch begins when everybody in the one before is
    // done or has failed.
    for (let i = 0; i < characters.length; i += BATCH)
      await eachAlone(characters.slice(i, i + BATCH), (character) => this.prepare(character, false));
  }

  /**
   * Resolves when the player's visible side is built, and those of people nearby if they take little time. Everybody
   * else follows while the map is shown. The player's other sides come first, as the player is the first to turn.
   */
  async prepareAsSeen(characters: readonly CharacterView[]): Promise<void> {
    this.pinEntities(characters);
    // The list must not be empty, and the player must come first, as distances are measured from
    // them.
    const [player, ...others] = characters;
    const asSeen = (character: CharacterView): Promise<boolean> =>
      this.preparePortrait(character, directionForFacing(character.facing), false);
    // Started here but awaited after the neighbours, so the two waits overlap. If the player takes
    // 400 ms, the total is 400 and not 550.
    const own = eachAlone([player!], asSeen);
    // While the page starts, the workers are busy with the player's own kit.
    const begun = this.kits.size > 0;
    const near = others.filter(({ x, y }) => begun && Math.hypot(x - player!.x, y - player!.y) <= NEAR);
    const soon = new Promise((resolve) => setTimeout(resolve, NEIGHBOURS_MS));
    // Neighbours who lose this race are still built, they are just no longer waited for. With
    // nobody near, it ends at once.
    await Promise.race([eachAlone(near, asSeen), soon]);
    await own;
    // Not awaited, so the map can be shown before the other sides are built.
    void sceneWorkGate.whenIdle().then(() => eachAlone([player!], (character) => this.prepare(character, false)));
  }

  async prepare(character: CharacterView, awaited = true): Promise<boolean> {
    if (!this.poses(character)) return this.legacy.prepare(character);
    // One side after another, starting with the visible one, so a look that fails doesn't occupy
    // the queue with all its directions.
    for (const direction of sidesFrom(directionForFacing(character.facing))) {
      if (await this.prepareDirection(character, direction, awaited)) continue;
      // False can also mean that the scene no longer needs the side. The base sprite is then not
      // loaded, unless somebody awaits the result or the build really failed.
      if (awaited || this.cache.failures.has(this.key(character, direction).key)) await this.legacy.prepare(character);
      return false;
    }
    return true;
  }

  async preparePortrait(character: CharacterView, direction: Direction = 'south', awaited = true): Promise<boolean> {
    if (this.poses(character)) return this.prepareDirection(character, direction, awaited);
    return this.legacy.prepare(character);
  }

  /**
   * One direction is enough to ask, as support is taken to be the same for all of them.
   */
  poses(character: CharacterView): boolean {
    return this.key(character, 'south').supported && !rigCompatibilityMode(character);
  }

  /**
   * True while there is nothing of the look to show yet. One finished side ends it, and so does a
   * failure of the visible side, as waiting would then lead nowhere.
   */
  isDressing(character: CharacterView): boolean {
    const { key } = this.key(character, directionForFacing(character.facing));
    return this.poses(character) && !this.cache.failures.has(key) && !this.isDressed(character);
  }

  /** Unless `awaited`, the request is only for the scene, and dropped when the scene no longer needs it. */
  prepareDirection(character: CharacterView, direction: Direction, awaited = true): Promise<boolean> {
    return this.cache.ask(this.key(character, direction), direction, character.appearance, awaited);
  }

  update(snapshot: StateSnapshot, drawn?: number, places?: Parameters<RigEffects['update']>[2]): void {
    this.effects.update(snapshot, drawn, places);
    this.receivedHits.update(snapshot, drawn);
    const { self } = snapshot;
    this.own = self.id;
    const direction = directionForFacing(self.facing);
    const plan = this.key(self, direction);
    // Passed as a function, so the order is put together only if it is needed.
    if (plan.supported) rememberFigure(() => orderOf(plan, direction, self.appearance));
    const players = playersOf(snapshot);
    this.pinEntities(players);
    // Must follow the new ranking, otherwise requests would be judged by who was there in the last
    // snapshot.
    this.cache.queue.dropWhatLeft();
    /** The queue is limited, so people without any kit are requested before those who only need another side. */
    const shown = players.filter((player) => !player.dead && !isInCostume(player));
    // Filtering keeps the order of the players within both groups.
    const [dressed, bare] = [true, false].map((is) => shown.filter((player) => this.isDressed(player) === is));
    for (const player of [...bare!, ...dressed!])
      void this.prepareDirection(player, directionForFacing(player.facing), false);
  }

  /**
   * Returns true if a kit was drawn, even one from another side or of an earlier look. Otherwise
   * the character is hidden or a base sprite was drawn.
   */
  paint(
    ctx: CanvasRenderingContext2D,
    character: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction = 'south',
    time = 0,
    now = Date.now(),
  ): boolean | void {
    const state = rigState(character, now, time, this.reduced);
    if (state.hidden) return;
    const portrait = isPortrait(character);
    // Stills must not touch what is remembered for each id, such as gait, footsteps and the last
    // look, because the same player may be walking on the map at that moment.
    const live = now > 0 && !portrait;
    state.clock = time;
    if (live && isAfoot(state)) {
      const { id, walking, sprinting } = character;
      // The gait replaces the values in the state before the kit and the footsteps read them, so
      // feet and sounds stay in step.
      assign(state, this.locomotion.sample(id, Boolean(walking), now, sprinting, Boolean(state.special)));
    }
    const plan = this.key(character, direction);
    if (!plan.supported || rigCompatibilityMode(character))
      return this.paintLegacy(ctx, character, x, y, height, direction, time, now);
    let kit = this.kits.get(plan.key);
    // Remembered only when the exact look and side were found. A look that is merely standing in
    // must not count as worn.
    if (kit && live) this.standingIn.remember(character);
    if (!kit) {
      // Repeated in each frame until the kit is there. That is cheap, as a request that is already
      // waiting returns the same promise.
      void this.prepareDirection(character, direction, false);
      const failed = this.cache.failures.has(plan.key);
      // After a failure the old look is given up, or the character would go on wearing what they
      // took off.
      const before = failed ? undefined : this.standingIn.before(character);
      // If there is an old look, it comes first, so that changing clothes doesn't turn the
      // character round.
      kit = this.nearestSide(direction, before ? [before, character] : [character]);
      const shown = failed ? character : this.standingIn.undressed(character);
      if (!kit) return this.paintLegacy(ctx, shown, x, y, height, direction, time, now);
    }

    const lunge = rigAttackLunge(character, direction, now, height, this.reduced);
    const thrown = lunge.x || lunge.y || lunge.lean;
    if (thrown) {
      ctx.save();
      // The shear is shifted by `lean * y`, which cancels it at the feet. With a lean of 0.1 and
      // feet at y = 200, a point at 110 moves by -11 + 20 = 9 pixels, and one at 200 by 0, plus
      // the offset of the lunge.
      ctx.transform(1, 0, -lunge.lean, 1, lunge.x + lunge.lean * y, lunge.y);
    }
    // Zero means that the pose can't wait. It applies to the player and to stills, while others
    // pass the time and may get their new pose later.
    const patient = live && character.id !== this.own ? now : 0;
    const who = live ? character.id : '';
    const meta = kit.paint(ctx, x, y, height, state, patient, who);
    if (live) {
      // Flash and trails are drawn before the restore, so that they follow the lunge. The flash
      // repeats the same kit and state, otherwise its outline wouldn't match the figure.
      this.paintFlash(ctx, character, x, y, height, now, (mask, footX, footY) =>
        kit.paint(mask, footX, footY, height, state, patient, who),
      );
      this.follow(ctx, character, plan.choices.weapon, x, y, height, state, meta, now);
    }
    if (thrown) ctx.restore();
    return true;
  }

  /**
   * The kit of the nearest side that is ready, for people who turn before their new side is built. A previous look from
   * the right side is preferred to the new look from another one.
   */
  private nearestSide(direction: Direction, looks: readonly CharacterView[]): RigKit | undefined {
    // Sides are the outer loop, so every look is tried from one side before the next side is
    // considered.
    for (const side of sidesFrom(direction))
      for (const look of looks) {
        const kit = this.kits.get(this.key(look, side).key);
        if (kit) return kit;
      }
    return undefined;
  }

  /** Footsteps, shots and weapon trails of a character that was just drawn. */
  private follow(
    ctx: CanvasRenderingContext2D,
    character: CharacterView,
    weapon: string | undefined,
    x: number,
    y: number,
    height: number,
    state: RigPoseState,
    meta: RigPaintMeta,
    now: number,
  ): void {
    const { id, walking } = character;
    const { details } = this.effects;
    const reduced = this.reduced || this.decorationsReduced;
    // Somebody who sits has no steps, even if the pose still says walk or run.
    const steps = !state.sit && (state.pose === 'walk' || state.pose === 'run');
    for (const side of this.contacts.sample(id, meta.groundContacts, state.motionMs, steps)) {
      // Called even with reduced effects, which leave out just the footprint.
      this.onFootContact?.(character, side);
      if (!reduced && walking) details.step(character, side, now);
    }
    details.shot(meta, { x, y }, height, state, ctx, reduced, character);
    this.effects.trail(ctx, id, meta, { x, y }, height, state, weapon, reduced, weaponEnhancement(character));
    // Kept for 64 characters at most, so that a long game with many players doesn't fill the map.
    this.byActor.set(id, { state, meta });
    trimOldest(this.byActor, MOST_ACTORS);
  }

  private paintLegacy(
    ctx: CanvasRenderingContext2D,
    character: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): void {
    this.legacy.paint(ctx, character, x, y, height, direction, time, now);
    // The same condition as for live characters in `paint`, so panels don't flash red when the
    // player is hit.
    if (now > 0 && !isPortrait(character))
      this.paintFlash(ctx, character, x, y, height, now, (mask, footX, footY) =>
        this.legacy.paint(mask, character, footX, footY, height, direction, time, now),
      );
  }

  private paintFlash(
    ctx: CanvasRenderingContext2D,
    { id }: CharacterView,
    x: number,
    y: number,
    height: number,
    now: number,
    repaint: (mask: CanvasRenderingContext2D, x: number, y: number) => unknown,
  ): void {
    const alpha = this.receivedHits.flashAlpha(id, now, this.reduced || this.decorationsReduced);
    if (!alpha) return;
    const side = maskSide(2 * height);
    // Created at the first flash and used for all characters in turn. The side is passed along
    // separately, as the canvas may have been made for another height.
    this.mask ??= makeCanvas(side, side);
    paintTinted(ctx, this.mask, side, x, y, '#ef313b', alpha, (mask, footX, footY) => {
      repaint(mask, footX, footY);
      // The base painter returns nothing, so its result can't tell that the mask was drawn.
      return true;
    });
  }

  async preview(
    canvas: HTMLCanvasElement,
    character: CharacterView,
    direction: Direction = 'south',
    time = 0,
  ): Promise<void> {
    // A later preview on the same canvas makes this one obsolete. That is checked after the wait,
    // when the order of completion may differ from the order of the calls.
    const isNewest = beginPreview(canvas);
    const portrait: CharacterView = { ...character, walking: false, action: null, rigPortrait: true };
    const key = this.key(portrait, direction).key ?? '';
    const { queue } = this.cache;
    // Has to be read before the request below, which may itself put the key into the queue.
    const isShared = queue.has(key);
    queue.reserve(key, canvas);
    const preparing = this.preparePortrait(portrait, direction);
    // If the look was queued before, somebody else may be waiting for it. It isn't tied to this
    // canvas then, so that the next colour doesn't take it away from them.
    if (!isShared) queue.claim(key, canvas);
    const ready = await preparing;
    // Checked before the error, so that a look which was skipped while somebody tries colours
    // isn't reported as failed.
    if (!isNewest()) return;
    if (!ready) throw new Error('โหลดภาพตัวละครไม่สำเร็จ กรุณาลองเลือกอีกครั้ง');
    const { width, height } = canvas;
    const ctx = canvas.getContext('2d')!;
    // Cleared only now, so the previous picture stays visible while the new one is built.
    ctx.clearRect(0, 0, width, height);
    // On a canvas of 90 by 90 the feet are at (45, 81) and the figure is 70.2 high, which leaves
    // about 11 pixels above it.
    this.paint(ctx, portrait, width / 2, 0.9 * height, 0.78 * height, direction, time);
  }

  receivedPose({ id }: CharacterView, now: number, zoom: number): { x: number; y: number; angle: number } {
    return this.receivedHits.pose(id, now, zoom, this.reduced);
  }

  hurtAngle({ id }: CharacterView, now: number): number {
    const hit = this.reduced ? undefined : this.effects.latestHit(id, now, 300);
    if (!hit) return 0;
    // Half a sine wave: 0 at the hit, 0.13 radians after 150 ms, and 0 again after 300 ms, so the
    // body returns without a jump.
    const angle = Math.sin(((now - hit.visualAt) / 300) * Math.PI) * 0.13;
    // The sign follows the horizontal part of the impact, so hits towards the left tilt the other
    // way.
    return Math.cos(hit.impactDirection) < 0 ? -angle : angle;
  }

  hitOffset(enemy: CharacterView, now: number, zoom: number): readonly [number, number] {
    return this.effects.offset(enemy, now, zoom, this.reduced);
  }

  paintHitFlash(...flash: Parameters<RigEffects['flash']>): void {
    this.effects.flash(...flash);
  }

  paintGroundEffects(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void {
    if (!stage.reduced) this.effects.details.ground(ctx, stage, now);
  }

  /**
   * An arrow function in a field, so it keeps its painter even when passed on as a bare function.
   */
  readonly landsAt: NonNullable<PlayerPainter['landsAt']> = (blow) => this.effects.hits.landsAt(blow);

  readonly doomed: NonNullable<PlayerPainter['doomed']> = (now) => this.effects.details.doomed(now);

  fallenDraws(ctx: CanvasRenderingContext2D, stage: Stage, now: number): DrawRecord[] {
    if (stage.reduced) return [];
    const { details } = this.effects;
    // Each fall becomes a record of its own, so that it can be sorted by depth among the other
    // things on the map. Drawing is put off until its turn comes.
    return details.falls.map((fall) => ({
      depth: fall.entity.x + fall.entity.y,
      draw: () => details.falling(ctx, stage, now, fall),
    }));
  }

  paintEffects(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void {
    this.effects.paint(ctx, stage, now);
  }
}
