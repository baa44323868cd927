import type { Point } from '../../shared/types/world.ts';

/** A smooth transition from 0 to 1. */
export function smoothstep(value: number): number {
  const t = Math.min(1, Math.max(0, value));
  return t * t * (3 - 2 * t);
}

export interface Focus extends Point {
  facing?: number;
}

/** Tiles that are visible in all directions, and the distance over which visibility fades. */
const NEAR = 3;
const NEAR_FADE = 2;
const RIM = 2;
/** Angle to each side of the player's direction in which distant things are visible. */
const CLEAR_ANGLE = 100;
const ANGLE_FADE = 35;

const RISE_MS = 180;
const FALL_MS = 650;
const FORGET_MS = 2000;

/** The visibility of a point: everything near, and farther away what is in front of the player. */
export function directionalTarget(focus: Focus, point: Point, radius = Infinity): number {
  const dx = point.x - focus.x;
  const dy = point.y - focus.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance >= radius) return 0;
  const radial = radius === Infinity ? 1 : 1 - smoothstep((distance - (radius - RIM)) / RIM);
  if (distance <= NEAR) return radial;
  const facing = Number.isFinite(focus.facing) ? focus.facing! : 0;
  const turn = Math.abs(wrapAngle(Math.atan2(dy, dx) - facing)) * (180 / Math.PI);
  const ahead = 1 - smoothstep((turn - CLEAR_ANGLE) / ANGLE_FADE);
  const near = 1 - smoothstep((distance - NEAR) / NEAR_FADE);
  return radial * Math.max(ahead, near);
}

export const wrapAngle = (angle: number): number => angle - 2 * Math.PI * Math.round(angle / (2 * Math.PI));

/** Eases changes of visibility: quickly when something appears, slowly when it disappears. */
export class DirectionalVisibility {
  readonly entries = new Map<string, { alpha: number; seen: number }>();
  private focus: Focus | undefined;
  private mapId: string | undefined;
  private time = 0;
  private radius = Infinity;
  private sweptAt = 0;

  begin(focus: Focus | undefined, mapId: string, time: number, radius = Infinity): void {
    if (mapId !== this.mapId) this.entries.clear();
    this.focus = focus;
    this.mapId = mapId;
    this.time = time;
    this.radius = radius;
    if (Math.abs(time - this.sweptAt) < FORGET_MS / 2) return;
    this.sweptAt = time;
    for (const [key, { seen }] of this.entries) if (time - seen > FORGET_MS) this.entries.delete(key);
  }

  alpha(key: string, point: Point | undefined): number {
    if (!this.focus || !point) return 1;
    const entry = this.entries.get(key);
    if (entry?.seen === this.time) return entry.alpha;
    const target = directionalTarget(this.focus, point, this.radius);
    if (!entry) {
      this.entries.set(key, { alpha: target, seen: this.time });
      return target;
    }
    const elapsed = Math.min(100, Math.max(0, this.time - entry.seen));
    entry.alpha =
      target > entry.alpha
        ? Math.min(target, entry.alpha + elapsed / RISE_MS)
        : Math.max(target, entry.alpha - elapsed / FALL_MS);
    entry.seen = this.time;
    return entry.alpha;
  }
}
