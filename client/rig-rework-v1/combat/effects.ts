/*
 * Shows what players' attacks do to weapons, to the figures they strike and to the air between
 * them. `update` takes in a snapshot, queues its confirmed hits and hands them to the details of
 * the fight. The drawing methods then compare `now` with the moment at which each hit becomes
 * visible, and derive pushes, blinks and bursts from its age. Trails work differently: they grow
 * while weapons are drawn, one list of blade positions per player, and `update` only removes those
 * that have lost their player, map or clock.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { TargetHitIndex } from '../../renderer/combat/hit-caches.ts';
import type { Direction } from '../../renderer/directions.ts';
import { makeCanvas } from '../../renderer/images/canvas.ts';
import { resourceBudget } from '../../renderer/images/resource-budget.ts';
import type { CharacterView, Point, Stage } from '../../renderer/surface.ts';
import { effectVisible } from '../../renderer/combat/combat-render-work.ts';
import { attackAura } from './attack-aura.ts';
import { bladePoints, paintBladeAura, paintSlashRibbon, type TrailPoint } from './blade.ts';
import { CombatDetails } from './combat-details.ts';
import { paintCrowbarContourAura } from './contour-aura.ts';
import { FlashMasks } from './flash-masks.ts';
import { ImpactArt } from './impact-art.ts';
import { paintWeaponImpact } from './impact-shapes.ts';
import type { RigPaintMeta } from '../native/meta.ts';
import { type ConfirmedHit, ConfirmedHitQueue, playersOf, type RigPoseState } from '../policy.ts';

const KNOCK_MS = 160;
const BLINK_MS = 145;
const BURST_MS = 350;
const MOST_BURSTS = 12;
/** Swings leave a trail only between these milliseconds of an attack. */
const SWING = { from: 100, to: 520 };
/**
 * Points live for `ms`; a gap longer than `pause` starts a new trail.
 */
const TRAIL = { ms: 140, pause: 90, most: 12, actors: 64 };

/** The effects of players' attacks: confirmed hits, glowing weapons and their trails. */
export class RigEffects {
  readonly details = new CombatDetails();
  readonly hits = new ConfirmedHitQueue();
  private readonly hitIndex = new TargetHitIndex<ConfirmedHit>();
  private readonly trails = new Map<string, TrailPoint[]>();
  private readonly art = new ImpactArt();
  private readonly masks = new FlashMasks(resourceBudget());
  private mask: HTMLCanvasElement | undefined;

  update(snapshot: StateSnapshot, drawn?: number, shown?: Parameters<CombatDetails['update']>[3]): void {
    const { self, time, enemies, fight77 } = snapshot;
    // Old blade positions mean nothing on another map or after the clock has gone back. The queue
    // is compared before it takes in the new snapshot.
    if (this.hits.map !== self.mapId || time < this.hits.clock) this.trails.clear();
    const hits = this.hits.ingest(snapshot, drawn);
    // Asks for the pictures as soon as a fight is possible, so that the first blow needn't wait
    // for them.
    if (enemies?.length || fight77 || hits.length) this.art.expect();
    this.details.update(snapshot, hits, drawn, shown);
    // Only an explicit `false` counts as offline; a player without the field stays.
    const here = new Set(playersOf(snapshot).flatMap(({ id, dead, online }) => (dead || online === false ? [] : [id])));
    for (const id of this.trails.keys()) if (!here.has(id)) this.trails.delete(id);
  }

  latestHit(target: string, now: number, maxAge: number): ConfirmedHit | undefined {
    return this.hitIndex.latest(this.hits.active, target, now, maxAge);
  }

  offset({ id }: CharacterView, now: number, zoom: number, reduced: boolean): readonly [number, number] {
    const hit = reduced ? undefined : this.latestHit(id, now, KNOCK_MS);
    if (!hit) return [0, 0];
    const t = (now - hit.visualAt) / KNOCK_MS;
    const lift = Math.sin(Math.PI * t);
    // Push and lift are 0 at both ends, so the figure leaves and regains its place without a jump.
    // Halfway, at 80 ms and zoom 1, a blow to the right moves it by 4.5 pixels and lifts it by 2.
    const push = lift * (1 - t) * 9 * zoom;
    return [Math.cos(hit.impactDirection) * push, Math.sin(hit.impactDirection) * push - 2 * lift * zoom];
  }

  /** Makes an enemy blink red twice after a hit. */
  flash(
    ctx: CanvasRenderingContext2D,
    stage: Stage,
    enemy: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): void {
    const hit = stage.reduced ? undefined : this.latestHit(enemy.id, now, BLINK_MS);
    // Two full waves fit into 145 ms, and the red shows in their upper halves: from 0 to about 36
    // ms and from about 73 to 109 ms.
    if (!hit || Math.sin(((now - hit.visualAt) / BLINK_MS) * 4 * Math.PI) < 0) return;
    /** Moving enemies look different in every frame, so only silhouettes of standing ones are cached. */
    const still =
      !enemy.action && !enemy.walking ? stage.zombieAvatar?.frame?.(enemy, direction, false, time) : undefined;
    // Whatever shapes the silhouette must be in the key, or an enemy would blink in the outline of
    // another pose or size.
    const key = still && JSON.stringify([direction, height, still.frame.bounds, still.frame.pivot, still.skin.height]);
    const known = still?.image && this.masks.get(still.image, key!);
    if (known) {
      layTint(ctx, known, x, y, 0.35);
      return;
    }
    const side = maskSide(height * 1.8);
    // One canvas serves all silhouettes that aren't cached; `paintTinted` resizes and clears it.
    this.mask ??= makeCanvas(side, side);
    const drawn = paintTinted(ctx, this.mask, side, x, y, '#bb2924', 0.35, (mask, footX, footY) =>
      Boolean(stage.zombieAvatar?.paintReady(mask, enemy, footX, footY, height, direction, time, now)),
    );
    // Nothing is kept if the figure couldn't be painted, so a later frame tries again.
    if (drawn && still?.image) this.masks.keep(still.image, key!, this.mask);
  }

  /** Draws the glow of an enhanced weapon, and the trail of a swing. */
  trail(
    ctx: CanvasRenderingContext2D,
    id: string,
    meta: RigPaintMeta,
    feet: Point,
    height: number,
    state: RigPoseState,
    weapon: string | undefined,
    reduced: boolean,
    enhancement = 0,
  ): void {
    const blade = reduced || !weapon ? undefined : bladePoints(meta, feet, height);
    const { attackMs, motionMs, special, sit, clock = motionMs } = state;
    const aura = attackAura(enhancement);
    if (blade && !special && !sit && aura.level) {
      const { colour, level } = aura;
      // The glow follows the weapon's picture if there is one, else the line of its glowing part,
      // else the whole blade.
      if (!paintCrowbarContourAura(ctx, meta, feet, height, colour, level, clock, reduced))
        paintBladeAura(ctx, glowingPart(meta, feet, height) ?? blade, colour, level, height, clock, reduced);
    }
    // Forgets the trail, so that the next swing isn't joined to this one.
    if (!blade || attackMs === undefined || special || sit) {
      this.trails.delete(id);
      return;
    }
    if (meta.nativeWeaponRanged) return;
    const [inner, tip] = blade;
    let points = this.trails.get(id) ?? [];
    const last = points.at(-1);
    // Frames too far apart would draw a straight line across the swing. At a height of 200, a tip
    // that moves more than 90 pixels starts anew.
    const jumps =
      last &&
      (clock - last.at > TRAIL.pause || clock < last.at || Math.hypot(tip.x - last.x, tip.y - last.y) > 0.45 * height);
    if (attackMs < SWING.from || attackMs > SWING.to || jumps) points = [];
    const newest = points.at(-1);
    // A tip that hardly moves adds no point, while the older ones still expire below.
    if (!newest || Math.hypot(tip.x - newest.x, tip.y - newest.y) > 0.6)
      points = [...points, { ...tip, at: clock, inner }];
    points = points.filter(({ at }) => clock - at < TRAIL.ms).slice(-TRAIL.most);
    this.trails.set(id, points);
    trimOldest(this.trails, TRAIL.actors);
    paintStreak(ctx, points, weapon === 'sakuraKatana', aura, height);
  }

  paint(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void {
    if (!stage.reduced) this.details.casings(ctx, stage, now);
    let bursts = 0;
    for (const hit of this.hits.active) {
      const age = now - hit.visualAt;
      if (age < 0 || age > BURST_MS) continue;
      // Hits out of sight count as well, as this comes before the check of visibility.
      if (++bursts > MOST_BURSTS) return;
      const [x, y] = [hit.x ?? 0, hit.y ?? 0];
      if (!effectVisible(stage, x, y)) continue;
      const p = stage.project(x, y);
      const { zoom: z, reduced } = stage;
      if (!reduced) {
        // The picture starts a little before the struck point, on the side from which the blow
        // comes.
        const [back, up] = [Math.cos(hit.impactDirection) * 10 * z, Math.sin(hit.impactDirection) * 5 * z];
        // A painted picture replaces both the drawn shape and the blood.
        if (this.art.paint(ctx, hit, p.x - back, p.y - 50 * z - up, z, age)) continue;
        paintWeaponImpact(ctx, hit, p.x, p.y - 50 * z, z, age, attackAura(hit.enhancement));
      }
      paintBlood(ctx, hit, p, stage, age / BURST_MS);
    }
  }
}

/** The head of a weapon, if only that glows. */
const glowingPart = (meta: RigPaintMeta, feet: Point, height: number): ReturnType<typeof bladePoints> =>
  meta.weaponAuraSource &&
  bladePoints(
    { ...meta, weaponTipSource: meta.weaponAuraSource, weaponGrip: meta.weaponAuraGrip ?? meta.weaponGrip },
    feet,
    height,
  );

/**
 * A height of 180 gives 180, while 540 is held at 384.
 */
export const maskSide = (height: number): number => Math.min(384, Math.max(128, Math.ceil(height)));

/** Distance between the feet and the lower edge of a mask. */
const BELOW_FEET = 8;

/** Draws a figure's silhouette over it in one colour. Returns false if there was nothing to paint. */
export function paintTinted(
  ctx: CanvasRenderingContext2D,
  mask: HTMLCanvasElement,
  side: number,
  x: number,
  y: number,
  colour: string,
  alpha: number,
  paint: (ctx: CanvasRenderingContext2D, x: number, y: number) => boolean,
): boolean {
  if (mask.width !== side) mask.width = mask.height = side;
  const inner = mask.getContext('2d')!;
  inner.clearRect(0, 0, side, side);
  // The feet stand in the middle, 8 pixels above the lower edge. `layTint` takes off the same
  // distance: with a side of 180 they are at (90, 172), and for (300, 400) the mask is laid at
  // (210, 228).
  if (!paint(inner, side / 2, side - BELOW_FEET)) return false;
  inner.save();
  // Recolours only where the figure has pixels. Undone afterwards, as the next figure drawn with
  // this mode would stay invisible on the cleared mask.
  inner.globalCompositeOperation = 'source-in';
  inner.fillStyle = colour;
  inner.fillRect(0, 0, side, side);
  inner.restore();
  layTint(ctx, mask, x, y, alpha);
  return true;
}

function layTint(ctx: CanvasRenderingContext2D, mask: HTMLCanvasElement, x: number, y: number, alpha: number): void {
  ctx.save();
  // Multiplied, so that a figure which is already fading keeps its fade.
  ctx.globalAlpha *= alpha;
  ctx.drawImage(mask, x - mask.width / 2, y - mask.height + BELOW_FEET);
  ctx.restore();
}

function paintStreak(
  ctx: CanvasRenderingContext2D,
  points: readonly TrailPoint[],
  katana: boolean,
  aura: ReturnType<typeof attackAura>,
  height: number,
): void {
  if (katana) paintSlashRibbon(ctx, points, aura.level ? aura.colour : '#b6e9f4', height);
  if (points.length < 2) return;
  ctx.save();
  ctx.lineJoin = ctx.lineCap = 'round';
  if (aura.level) {
    ctx.strokeStyle = aura.colour;
    ctx.beginPath();
    // On an empty path the first `lineTo` only sets the starting point.
    for (const { x, y } of points) ctx.lineTo(x, y);
    // Strokes the same path twice, wide and faint below narrow and strong: at level 10, 11 pixels
    // at 0.235 and then 5.5 at 0.47.
    for (const [width, alpha] of [
      [aura.width * 2, aura.alpha / 2],
      [aura.width, aura.alpha],
    ] as const) {
      ctx.lineWidth = width;
      ctx.globalAlpha = alpha;
      ctx.stroke();
    }
  }
  ctx.strokeStyle = katana ? '#c7efff' : '#e9d6b0';
  ctx.lineWidth = katana ? 2.5 : 1.5;
  for (let i = 1; i < points.length; i++) {
    // Each piece needs its own stroke, as alpha holds for a whole stroke; the newest piece is the
    // strongest.
    ctx.globalAlpha = (0.5 * i) / points.length;
    ctx.beginPath();
    ctx.moveTo(points[i - 1]!.x, points[i - 1]!.y);
    ctx.lineTo(points[i]!.x, points[i]!.y);
    ctx.stroke();
  }
  ctx.restore();
}

/**
 * The same id gives the same number in every frame, so the drops fly on instead of jumping about.
 * The shift keeps it from being negative, on which the remainders in `paintBlood` rely.
 */
const seedOf = (id: string): number =>
  Array.from(id).reduce((seed, letter) => (seed * 31 + letter.charCodeAt(0)) >>> 0, 0);

/** Drops of blood that fly away from the hit and sink. */
function paintBlood(
  ctx: CanvasRenderingContext2D,
  { id, weaponType, impactDirection }: ConfirmedHit,
  { x, y }: Point,
  { zoom: z, reduced }: Stage,
  t: number,
): void {
  const seed = seedOf(id);
  const drops = reduced ? 2 : weaponType === 'sakuraKatana' ? 14 : 10;
  ctx.save();
  ctx.globalAlpha = (1 - t) * 0.8;
  for (let i = 0; i < drops; i++) {
    // Spreads the drops from 90 degrees on one side of the blow to 89 on the other. With seed 0,
    // drop 1 is at 47 degrees and drop 2 at 4.
    const angle = impactDirection + ((((seed + 137 * i) % 180) - 90) * Math.PI) / 180;
    // At the end of the burst, drops are 18 to 45 pixels away at zoom 1, before sinking.
    const far = (18 + ((seed + 19 * i) % 28)) * t;
    ctx.fillStyle = i % 3 ? '#952f2b' : '#c35642';
    ctx.fillRect(
      Math.round(x + Math.cos(angle) * far * z),
      Math.round(y - 50 * z + (Math.sin(angle) * far + 18 * t * t) * z),
      (i % 3 ? 2 : 3) * z,
      2 * z,
    );
  }
  ctx.restore();
}
