/*
 * Collects weapon technique hits from the state snapshots and draws a half-second mark where they
 * landed. Snapshots go through update, which checks their events, drops repeats by attack id and
 * keeps a short queue; drawWeaponTechniqueEffects then reads the marks still running from that
 * queue for each frame. The collector lives on the stage and is created by the first follow. A
 * mark is painted as a sprite clip if the stage has skill art, otherwise as strokes whose shape
 * depends on the profile and is laid out along the attack's direction.
 */
import { WEAPON_SKILLS, type WeaponSkill } from '../../../shared/combat/weapon-skills.ts';
import { own } from '../../../shared/kit/own.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { instanceKey } from '../../../shared/world/channels.ts';
import { sameMap } from '../../../shared/world/world.ts';
import { CHARACTER_HEIGHT, characterHeight } from '../../renderer/character-size.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { CharacterView, Point, Stage } from '../../renderer/surface.ts';

/** The short effect of a weapon's technique where it hits. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    weaponTechniqueEffects?: WeaponTechniqueEffects;
  }
}

export const WEAPON_TECHNIQUE_EFFECT_LIMIT = 16;
export const WEAPON_TECHNIQUE_EFFECT_LIFETIME = 500;
/**
 * Counted from the end of the list, so in a longer list the older events are passed over.
 */
const EXAMINED = 128;
const REMEMBERED = 128;
/**
 * Ten times the lifetime of an effect. An event is accepted only while younger than 500 ms, so
 * forgetting its id this late doesn't bring it back.
 */
const REMEMBERED_MS = 5000;
const FARTHEST = 100_000;
/** Height of the effect above the ground. */
const RAISED = 14;

type Profile = WeaponSkill['profile'];

const SHOOTING = new Set<Profile>(['pistol', 'rifle', 'crossbow']);
/**
 * Chooses the clip family only. The stroke shapes don't follow this set: reach is in it, yet its
 * trace is a thrust.
 */
const BLADES = new Set<Profile>(['blade', 'sword', 'hook', 'reach']);

/**
 * Both points are map coordinates and are projected anew for each frame, so a mark keeps its place
 * when the view moves. The time is the event's own, on the clock of the snapshots.
 */
interface Mark {
  profile: Profile;
  at: number;
  actor: string;
  target: string;
  position: Point;
  from: Point;
}

const isIdentity = (id: unknown): id is string => typeof id === 'string' && id.length >= 1 && id.length <= 180;
const isPoint = (x: unknown, y: unknown): boolean =>
  [x, y].every((value) => Number.isFinite(value) && Math.abs(value as number) <= FARTHEST);

export class WeaponTechniqueEffects {
  private queue: Mark[] = [];
  /**
   * Accepted attack ids with their event times. Insertion order matters, since update cuts surplus
   * ids from the front.
   */
  private seen = new Map<string, number>();
  private context = '';

  update({ self, time, events }: StateSnapshot): void {
    const known = isIdentity(self?.id) && isIdentity(self.mapId);
    const context = known ? `${self.id}:${instanceKey(self)}` : '';
    if (context !== this.context) {
      this.context = context;
      this.queue = [];
      this.seen.clear();
    }
    // An unusable time removes the marks but keeps the remembered ids, so the same events aren't
    // shown twice once the time is valid again.
    if (!known || !Number.isFinite(time) || time < 0) {
      this.queue = [];
      return;
    }
    this.queue = this.active(time);
    for (const [id, at] of this.seen) if (at <= time && time - at >= REMEMBERED_MS) this.seen.delete(id);
    for (const event of Array.isArray(events) ? events.slice(-EXAMINED) : [])
      if (event && sameMap(self, event)) this.add(event, time);
    this.queue = this.queue.slice(-WEAPON_TECHNIQUE_EFFECT_LIMIT);
    // The slice is empty for up to 128 ids; with 130 it holds the two oldest, which are forgotten.
    for (const id of [...this.seen.keys()].slice(0, -REMEMBERED)) this.seen.delete(id);
  }

  private add(
    { type, skillId, attackId, actor, target, channel, at, x, y, fromX, fromY }: WorldEvent,
    now: number,
  ): void {
    const skill = own(WEAPON_SKILLS, skillId);
    if (type !== 'weaponTechnique' || !skill || (channel !== 1 && channel !== 2)) return;
    if (!isIdentity(attackId) || !isIdentity(actor) || !isIdentity(target) || this.seen.has(attackId)) return;
    const fresh = Number.isFinite(at) && at >= 0 && at <= now && now - at < WEAPON_TECHNIQUE_EFFECT_LIFETIME;
    if (!fresh || !isPoint(x, y) || !isPoint(fromX, fromY)) return;
    // Remembered only after the checks have passed. An event from 1000 is refused while now is
    // 990, but an update at 1010 can still accept it.
    this.seen.set(attackId, at);
    const { profile } = skill;
    this.queue.push({ profile, at, actor, target, position: { x: x!, y: y! }, from: { x: fromX!, y: fromY! } });
  }

  /**
   * A mark from 1000 is active from 1000 up to, but not including, 1500. The queue stays
   * untouched, because drawing calls this with its own time between updates.
   */
  active(now: number): Mark[] {
    return this.queue.filter(({ at }) => at <= now && now < at + WEAPON_TECHNIQUE_EFFECT_LIFETIME);
  }
}

const clamp = (value: number, low: number, high: number): number => Math.min(high, Math.max(low, value));

/** Visibility of an effect: that of its less visible end. */
function alphaOf({ state, directionalVisibility }: Stage, { target, actor, position, from }: Mark): number {
  const me = state!.self.id;
  const seen = (id: string, at: Point): number => {
    // The player's own character counts as fully visible, as does anyone for whom there is no
    // visibility value. A value that isn't finite hides the mark.
    const alpha = id === me ? 1 : (directionalVisibility?.alpha(`entity:${id}`, at) ?? 1);
    return Number.isFinite(alpha) ? clamp(alpha, 0, 1) : 0;
  };
  return Math.min(seen(target, position), seen(actor, from));
}

/** Draws the effects and returns their number. */
export function drawWeaponTechniqueEffects(stage: Stage, now: number): number {
  const { weaponTechniqueEffects, state, width, height } = stage;
  if (!weaponTechniqueEffects || !state?.self) return 0;
  const zoom = Number.isFinite(stage.zoom) ? clamp(stage.zoom, 0.25, 4) : 1;
  const margin = 48 * zoom;
  let drawn = 0;
  for (const mark of weaponTechniqueEffects.active(now)) {
    const to = stage.project(mark.position.x, mark.position.y);
    const from = stage.project(mark.from.x, mark.from.y);
    // Only the hit has to be near the screen, the attacker may be far outside. NaN fails these
    // comparisons, so such a hit is skipped too.
    const inView = to.x >= -margin && to.y >= -margin && to.x <= width + margin && to.y <= height + margin;
    if (!isPoint(from.x, from.y) || !inView) continue;
    const alpha = alphaOf(stage, mark);
    if (alpha < 0.05) continue;
    const progress = clamp((now - mark.at) / WEAPON_TECHNIQUE_EFFECT_LIFETIME, 0, 1);
    if (stage.skillSpriteArt) paintClip(stage, mark, { from, to, zoom, alpha, progress });
    else strokeMark(stage, mark, { from, to, zoom, alpha, progress });
    drawn++;
  }
  return drawn;
}

interface Shown {
  from: Point;
  to: Point;
  zoom: number;
  alpha: number;
  progress: number;
}

function paintClip(stage: Stage, { profile, target }: Mark, { from, to, zoom, alpha, progress }: Shown): void {
  const { self, players = [], enemies = [] } = stage.state!;
  // The target may have left the snapshot while its mark still runs; then the standard height
  // places the clip.
  const person = ([self, ...players, ...enemies] as CharacterView[]).find(({ id }) => id === target);
  stage.skillSpriteArt!.paint(stage.ctx, {
    family: BLADES.has(profile) ? 'hunter' : 'impact',
    x: to.x,
    y: to.y - ((person ? characterHeight(person) : CHARACTER_HEIGHT) / 2) * zoom,
    zoom,
    progress,
    reduced: stage.reduced,
    alpha,
    angle: Math.atan2(to.y - from.y, to.x - from.x),
    size: SHOOTING.has(profile) ? 52 : 74,
  });
}

function strokeMark(stage: Stage, { profile }: Mark, { from, to, zoom, alpha, progress }: Shown): void {
  const { ctx, reduced, prefersReducedMotion } = stage;
  ctx.save();
  try {
    // Multiplied, so that an opacity already set on the context still counts. At full visibility
    // the mark fades from 0.72 through 0.36 at half time to 0; with reduced motion it stays at
    // 0.55 until it ends.
    ctx.globalAlpha *= alpha * (prefersReducedMotion ? 0.55 : 0.72 * (1 - progress));
    ctx.globalCompositeOperation = 'source-over';
    ctx.shadowBlur = 0;
    ctx.lineCap = ctx.lineJoin = 'round';
    ctx.lineWidth = clamp(1.15 * zoom, 0.8, 1.8);
    ctx.strokeStyle = SHOOTING.has(profile) ? '#bcb7a8' : '#c7c9c6';
    ctx.beginPath();
    const pen = penOf(ctx, from, to, zoom);
    if (reduced) traceSimply(profile, pen);
    else TRACES[profile](pen, progress);
    ctx.stroke();
  } finally {
    ctx.restore();
  }
}

type Spot = readonly [along: number, across: number];

/** Draws relative to the attack's direction: along and across it, in world pixels from the hit. */
interface Pen {
  line(first: Spot, ...more: Spot[]): void;
  /** A short line across the attack's direction. */
  tick(along: number, across: number, half: number): void;
  /** An arc around the hit, with angles relative to the attack's direction; `joined` continues the previous line. */
  arc(radius: number, start: number, end: number, joined?: boolean): void;
  /** Length of the attack's path. */
  length: number;
}

function penOf(ctx: CanvasRenderingContext2D, from: Point, to: Point, z: number): Pen {
  const away = Math.hypot(to.x - from.x, to.y - from.y);
  // If attacker and hit share a point there is no direction, and dividing by zero would give NaN;
  // the mark then points right.
  const [u, v] = away > 0 && Number.isFinite(away) ? [(to.x - from.x) / away, (to.y - from.y) / away] : [1, 0];
  const heading = Math.atan2(v, u);
  const at = ([along, across]: Spot): [number, number] => [
    to.x + (u * along - v * across) * z,
    to.y + (v * along + u * across - RAISED) * z,
  ];
  return {
    length: away / z,
    line(first, ...more) {
      ctx.moveTo(...at(first));
      for (const spot of more) ctx.lineTo(...at(spot));
    },
    tick(along, across, half) {
      // Needs the pen as its receiver, so call it as pen.tick and don't take it out of the object.
      this.line([along, across - half], [along, across + half]);
    },
    arc(radius, start, end, joined = false) {
      const [x, y] = at([0, 0]);
      const [first, last] = [heading + start, heading + end];
      // Without this move the canvas would connect the previous line to the start of the arc,
      // which is just what a joined arc wants.
      if (!joined) ctx.moveTo(x + radius * z * Math.cos(first), y + radius * z * Math.sin(first));
      ctx.arc(x, y, radius * z, first, last);
    },
  };
}

type Trace = (pen: Pen, progress: number) => void;

const cut =
  (radius: number): Trace =>
  (pen, progress) => {
    // The arc keeps its 1.4 radians and only turns: halfway it runs from -0.74 to 0.66.
    const turned = 0.22 * progress;
    pen.arc(radius, turned - 0.85, turned + 0.55);
    pen.tick(0, 0, 2);
  };

const thrust =
  (span: number): Trace =>
  (pen) => {
    pen.line([-span, 0], [3, 0]);
    pen.line([-1, -3], [3, 0], [-1, 3]);
  };

const crush: Trace = (pen) => {
  pen.line([-9, 2], [2, 0]);
  pen.tick(2, -4, 2);
  pen.tick(2, 4, 2);
};

const shot =
  (longest: number): Trace =>
  (pen) => {
    // The tail follows the real distance within limits. For a pistol, a path of 20 starts at -20,
    // one of 100 at -30 and one of 4 at -9. It ends 3 before the hit, clear of the tick.
    pen.line([-Math.max(9, Math.min(pen.length, longest)), 0], [-3, 0]);
    pen.tick(0, 0, 2);
  };

const TRACES: Readonly<Record<Profile, Trace>> = {
  fists: thrust(9),
  reach: thrust(13),
  blade: cut(9),
  sword: cut(13),
  hook(pen) {
    pen.line([-8, 0], [0, 0]);
    pen.arc(5, -0.15, 1.25, true);
    pen.tick(2, 4, 2);
  },
  blunt: crush,
  breach(pen, progress) {
    crush(pen, progress);
    pen.tick(4, 0, 3);
  },
  pistol: shot(30),
  rifle: shot(42),
  crossbow(pen, progress) {
    shot(26)(pen, progress);
    pen.line([-5, -2], [0, 0], [-5, 2]);
  },
};

function traceSimply(profile: Profile, pen: Pen): void {
  pen.tick(0, 0, 3);
  if (SHOOTING.has(profile)) pen.line([-12, 0], [-3, 0]);
}

export const WEAPON_TECHNIQUE_EFFECTS: Painter = {
  follow(stage, state) {
    (stage.weaponTechniqueEffects ??= new WeaponTechniqueEffects()).update(state);
  },
  effects(stage, _now, live) {
    drawWeaponTechniqueEffects(stage, live);
  },
};
