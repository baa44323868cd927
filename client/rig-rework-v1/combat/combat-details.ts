import type { EnemyActor } from '../../../shared/types/actors.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { StainGeometryCache } from '../../renderer/combat/hit-caches.ts';
import type { CharacterView, Point, Stage } from '../../renderer/surface.ts';
import { characterHeight } from '../../renderer/character-size.ts';
import { effectVisible } from '../../renderer/combat/combat-render-work.ts';
import { rowsOf } from '../../renderer/painters.ts';
import { bladePoints } from './blade.ts';
import type { Side } from '../../renderer/facing.ts';
import { GRID } from '../native/easel.ts';
import type { RigPaintMeta } from '../native/meta.ts';
import { type ConfirmedHit, directionForFacing, MOST_IDS, playersOf, type RigPoseState } from '../policy.ts';

interface Mark extends Point {
  at: number;
}

/** An enemy that is dead on the server. It keeps standing as last seen until `at`, when the killing blow lands. */
export interface FallingBody {
  entity: CharacterView;
  at: number;
  /** The side of the picture to which it falls, away from the blow; 1 is right. */
  side: 1 | -1;
  /** The ids of the items that it drops, which are hidden until it falls. */
  drops: ReadonlySet<string>;
}

const STAIN = { ms: 8000, fade: 2000, delay: 180, most: 48 };
const DUST = { ms: 280, most: 64 };
const SHELL = { ms: 900, most: 32 };
const FALL = { ms: 900, most: 12 };
const FRESH_MS = 450;
/** Tiles that a walking player moves between two updates; more is a teleport. */
const STEP = { least: 0.004, most: 1.8 };
/** New drops within this many tiles of an enemy's last position are counted as its own. */
const BESIDE = 1;
/** Figures stand this many pixels below their projected position. */
const FOOT = 2;
/** The muzzle flash as rectangles (colour, width, height) in drawn pixels, and its distance from the muzzle. */
const FLASH = [
  ['#f08a35', 9, 1],
  ['#f08a35', 1, 7],
  ['#ffd36b', 5, 3],
  ['#ffd36b', 3, 5],
  ['#fffbe6', 3, 3],
] as const;
const AHEAD = 2;

const kept = <T extends { at: number }>(
  marks: readonly T[],
  time: number,
  { ms, most }: { ms: number; most: number },
): T[] => marks.filter(({ at }) => time - at < ms).slice(-most);

/** Short-lived details of a fight: blood, dust, shells and falling bodies. */
export class CombatDetails {
  stains: (Mark & { seed: number })[] = [];
  dust: (Mark & { side: Side })[] = [];
  shells: Mark[] = [];
  falls: FallingBody[] = [];
  private readonly stainGeometry = new StainGeometryCache();
  private previous = new Map<string, EnemyActor>();
  private players = new Map<string, Point>();
  private drops = new Set<string>();
  private target: unknown;
  private readonly moving = new Set<string>();
  /** Ids of death events that have been handled. Ids of enemies wouldn't do, as they respawn with the same one. */
  private readonly deaths = new Set<string>();
  private readonly hitIds = new Set<string>();
  private readonly shots = new Map<string, number>();
  private map: string | undefined;
  private clock = 0;

  /** `drawn` is the time that the picture shows, `shown` contains the positions at which everybody is drawn. */
  update(
    snapshot: StateSnapshot,
    hits: readonly ConfirmedHit[],
    drawn = snapshot.time,
    shown?: ReadonlyMap<string, Point & { facing: number }>,
  ): void {
    const { time, self } = snapshot;
    if (self.mapId !== this.map || time < this.clock) this.reset();
    this.map = self.mapId;
    this.clock = time;
    for (const { id, x = 0, y = 0, visualAt } of hits) {
      if (this.hitIds.has(id)) continue;
      this.hitIds.add(id);
      this.stains.push({ x, y, at: visualAt + STAIN.delay, seed: this.hitIds.size });
    }
    this.followPlayers(playersOf(snapshot));
    this.followEnemies(snapshot, hits, shown);
    this.stains = kept(this.stains, time, STAIN);
    this.dust = kept(this.dust, time, DUST);
    this.shells = kept(this.shells, time, SHELL);
    this.falls = kept(this.falls, drawn, FALL);
    trimOldest(this.hitIds, MOST_IDS);
    trimOldest(this.deaths, MOST_IDS);
    trimOldest(this.shots, 64);
  }

  private reset(): void {
    this.stains = [];
    this.dust = [];
    this.shells = [];
    this.falls = [];
    for (const memory of [this.previous, this.players, this.moving, this.deaths, this.hitIds, this.shots])
      memory.clear();
  }

  private followPlayers(players: readonly CharacterView[]): void {
    this.moving.clear();
    const places = new Map<string, Point>();
    for (const { id, x, y, walking } of players) {
      const before = this.players.get(id);
      const far = before ? Math.hypot(x - before.x, y - before.y) : 0;
      if (walking && far > STEP.least && far < STEP.most) this.moving.add(id);
      places.set(id, { x, y });
    }
    this.players = places;
  }

  /** A body falls once, when the killing blow visibly lands, and from where it was last drawn. */
  private followEnemies(
    { time, self, enemies = [], events = [], drops = [] }: StateSnapshot,
    hits: readonly ConfirmedHit[],
    shown?: ReadonlyMap<string, Point & { facing: number }>,
  ): void {
    const fall = (id: string, at: number): void => {
      const last = this.previous.get(id);
      if (!last || this.falls.some((body) => body.entity.id === id)) return;
      const { x, y, facing } = shown?.get(id) ?? last;
      const blow = hits.findLast(({ target }) => target === id);
      const left = drops.filter(
        (drop) => !this.drops.has(drop.id) && Math.hypot(drop.x - last.x, drop.y - last.y) < BESIDE,
      );
      this.falls.push({
        entity: {
          ...last,
          x,
          y,
          facing,
          walking: false,
          struckDown: { targeted: id === this.target },
        } as CharacterView,
        at: Math.max(at, blow?.visualAt ?? at),
        side: blow && Math.cos(blow.impactDirection) < 0 ? -1 : 1,
        drops: new Set(left.map((drop) => drop.id)),
      });
    };
    for (const { id, type, targetKind, mapId, at, target } of events) {
      if (type !== 'death' || targetKind !== 'enemy' || mapId !== this.map || !target || this.deaths.has(id)) continue;
      if (time < at || time - at > FRESH_MS) continue;
      this.deaths.add(id);
      fall(target, at);
    }
    const isDead = ({ dead, hp = 1 }: EnemyActor): boolean => Boolean(dead) || hp <= 0;
    for (const enemy of enemies) {
      const before = this.previous.get(enemy.id);
      if (isDead(enemy) && before && !isDead(before)) fall(enemy.id, time);
    }
    this.previous = new Map(enemies.map((enemy) => [enemy.id, { ...enemy }]));
    this.drops = new Set(drops.map(({ id }) => id));
    this.target = self.target;
  }

  /** Dead enemies that still stand, as the killing blow hasn't visibly landed. */
  doomed(now: number): readonly FallingBody[] {
    return this.falls.filter(({ at }) => now < at);
  }

  step({ id, x, y, vehicle }: CharacterView, side: Side, now: number): void {
    if (this.moving.has(id) && !vehicle?.active) this.dust = [...this.dust, { x, y, side, at: now }].slice(-DUST.most);
  }

  /** Draws the muzzle flash while the gun fires, in at least one frame, and adds one shell per shot. */
  shot(
    meta: RigPaintMeta,
    feet: Point,
    height: number,
    state: RigPoseState,
    ctx: CanvasRenderingContext2D,
    reduced: boolean,
    entity: CharacterView,
  ): void {
    const shot = entity.action?.at ?? state.motionMs - (state.attackMs ?? 0);
    const seen = Math.abs((this.shots.get(entity.id) ?? -Infinity) - shot) <= 100;
    // Poses are drawn in steps, and frames may be far apart, so that such a short flash could be skipped.
    const late = !reduced && !seen && (state.attackMs ?? 0) >= (meta.shotMs ?? Infinity);
    const barrel = (meta.pistolShot || late) && bladePoints(meta, feet, height);
    if (!barrel) return;
    const [base, muzzle] = barrel;
    const pixel = (GRID * height) / meta.sourceHeight;
    const ahead = (AHEAD * pixel) / (Math.hypot(muzzle.x - base.x, muzzle.y - base.y) || 1);
    const onGrid = (at: number, corner: number): number => corner + Math.floor((at - corner) / pixel) * pixel;
    const x = onGrid(muzzle.x + (muzzle.x - base.x) * ahead, feet.x);
    const y = onGrid(muzzle.y + (muzzle.y - base.y) * ahead, feet.y);
    ctx.save();
    ctx.globalAlpha = reduced ? 0.45 : 1;
    for (const [colour, width, high] of FLASH) {
      ctx.fillStyle = colour;
      ctx.fillRect(x - ((width - 1) / 2) * pixel, y - ((high - 1) / 2) * pixel, width * pixel, high * pixel);
    }
    ctx.restore();
    if (reduced || seen) return;
    this.shots.set(entity.id, shot);
    this.shells = [...this.shells, { x: entity.x, y: entity.y, at: this.clock }].slice(-SHELL.most);
  }

  ground(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void {
    const { zoom, reduced } = stage;
    ctx.save();
    ctx.fillStyle = '#621e20';
    for (const stain of this.stains) {
      const age = now - stain.at;
      if (age < 0 || !effectVisible(stage, stain.x, stain.y)) continue;
      ctx.globalAlpha = 0.48 * Math.max(0, Math.min(1, (STAIN.ms - age) / STAIN.fade));
      const { x, y } = stage.project(stain.x, stain.y);
      ctx.beginPath();
      for (const drop of this.stainGeometry.get(stain, zoom)) {
        ctx.moveTo(x + drop.x + drop.rx, y + drop.y);
        ctx.ellipse(x + drop.x, y + drop.y, drop.rx, drop.ry, 0, 0, Math.PI * 2);
      }
      ctx.fill();
    }
    if (!reduced) this.paintDust(ctx, stage, now);
    ctx.restore();
  }

  private paintDust(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void {
    const { zoom: z, world } = stage;
    for (const { x, y, side, at } of this.dust) {
      const t = (now - at) / DUST.ms;
      if (t < 0 || t > 1 || !effectVisible(stage, x, y)) continue;
      const onRoad = world.roads?.some(
        (road) => x >= road.x && x <= road.x + road.w && y >= road.y && y <= road.y + road.h,
      );
      ctx.globalAlpha = (1 - t) * 0.22;
      ctx.fillStyle = world.indoor || onRoad ? '#aaa18d' : '#7d8061';
      const p = stage.project(x, y);
      const foot = (side === 'l' ? -3 : 3) * z;
      for (const i of [-1, 0, 1])
        ctx.fillRect(p.x + i * (2 + 5 * t) * z + foot, p.y - 3 * t * z, (2 + 2 * t) * z, 2 * z);
    }
  }

  falling(ctx: CanvasRenderingContext2D, stage: Stage, now: number, { entity, at, side }: FallingBody): void {
    const t = (now - at) / FALL.ms;
    const height = characterHeight(entity, stage.world);
    if (t < 0 || t > 1 || !effectVisible(stage, entity.x, entity.y, height * 3 + 64)) return;
    const { x, y } = stage.project(entity.x, entity.y);
    ctx.save();
    ctx.translate(x, y + FOOT);
    ctx.rotate(side * Math.min(1, t / 0.45) * 1.35);
    ctx.scale(1, 1 - 0.2 * t);
    ctx.globalAlpha *= 1 - Math.max(0, (t - 0.65) / 0.35);
    const alive = { ...entity, dead: false, hp: 1 };
    const direction = directionForFacing(entity.facing);
    const size = height * stage.zoom;
    const figure = {
      entity: { ...alive, action: undefined },
      point: { x: 0, y: -FOOT },
      foot: 0,
      height: size,
      worldHeight: height,
      direction,
      time: 0,
      now,
      strikeNow: now,
      self: false,
      selected: false,
      npc: false,
      enemy: true,
    };
    if (!rowsOf('body').some((paint) => paint(stage, figure)))
      stage.zombieAvatar?.paintReady(ctx, alive, 0, 0, size, direction, 0, now);
    ctx.restore();
  }

  casings(ctx: CanvasRenderingContext2D, stage: Stage, now: number): void {
    const { zoom: z } = stage;
    for (const shell of this.shells) {
      const t = (now - shell.at) / SHELL.ms;
      if (t < 0 || t > 1 || !effectVisible(stage, shell.x, shell.y)) continue;
      const { x, y } = stage.project(shell.x, shell.y);
      ctx.save();
      ctx.globalAlpha = 1 - t;
      ctx.translate(x + 22 * t * z, y - 50 * z - 20 * Math.sin(Math.PI * t) * z + 30 * t * t * z);
      ctx.rotate(12 * t);
      ctx.fillStyle = '#bc9151';
      ctx.fillRect(-2, -1, 4, 2);
      ctx.restore();
    }
  }
}
