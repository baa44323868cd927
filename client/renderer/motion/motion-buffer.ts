/*
 * Keeps a short history of snapshots for each actor and works out where to draw it at a server
 * time slightly in the past. Each accepted snapshot updates the estimates of clock offset, gaps
 * and jitter, which set the delay, and then extends the tracks. Drawing moves one shared cursor
 * along server time and interpolates between the samples around it, or extrapolates when they run
 * out. The smoothed and the confirmed position both start from that result and remember what was
 * shown. All of them write into one reused pose, so a result is valid only until the next call.
 */
import { distance, stepLength } from '../../../shared/kit/distance.ts';
import type { Actor, PlayerActor } from '../../../shared/types/actors.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point } from '../../../shared/types/world.ts';
import { vehicleMotionPhase } from './local-motion.ts';

type Body = Actor & Pick<PlayerActor, 'resting' | 'vehicle' | 'lastWarp'>;
type Blocked = (x: number, y: number) => boolean;

/** A character's state in one snapshot. */
interface Sample {
  /**
   * Server time in milliseconds; within a track it strictly rises.
   */
  t: number;
  actor: Body;
}

/** A drawn position. The record is reused, so callers must copy what they keep. */
export interface ShownPose extends Point {
  walking: boolean;
  facing: number;
  /** The snapshot's record at that moment, and its server time. */
  actor: Body;
  /**
   * Undefined if the actor has no track.
   */
  t: number | undefined;
  /**
   * Set for confirmed positions only; other samples reset it.
   */
  presentationTime: number | undefined;
}

/**
 * What was last drawn for an actor, copied out of the shared pose.
 */
interface Shown extends Point {
  /**
   * Local time of that drawing.
   */
  at: number;
  dead?: boolean;
  resting?: boolean;
  walking?: boolean;
}

const SAMPLES = 20;
const HISTORY = 16;
const LEAST_DELAY = 150;
const MOST_DELAY = 850;
/**
 * In tiles. Longer distances are jumped, not walked.
 */
const JUMP = 4;
const PAUSE_MS = 500;
const ROUTE_MS = 800;
const COAST_MS = 250;
/**
 * Time constant: after 65 ms about 63% of a deviation is gone.
 */
const SMOOTH_MS = 65;
/** The fastest delivery is forgotten after one to two minutes, as the clocks drift. */
const FASTEST_MS = 60_000;
/** If the shown time is further behind than this, it is reset instead of catching up. */
const LOST_MS = 2000;

const OPEN: Blocked = () => false;

/** Draws all other characters slightly in the past, between two snapshots. */
export class MotionBuffer {
  /**
   * Samples by actor id, oldest first. After a push the newest sample of each track has the time
   * `lastTime`.
   */
  readonly tracks = new Map<string, Sample[]>();
  readonly presentation = new Map<string, Shown>();
  /**
   * Local time minus server time for the fastest recent delivery.
   */
  offset: number | undefined;
  lastTime: number | undefined;
  /** The server time that is shown. */
  cursor: number | undefined;
  /**
   * Local time at which the cursor was last moved.
   */
  cursorAt: number | undefined;
  gaps: number[] = [];
  jitter: number[] = [];
  /** Delay behind the fastest delivery. */
  delay = LEAST_DELAY;
  map: string | undefined;
  player: string | undefined;
  private era: string | undefined;

  /**
   * Smallest offsets of the current and the previous period. Using both keeps an estimate at hand
   * when a new period begins.
   */
  private fastest = { now: Infinity, before: Infinity, since: 0 };
  private readonly pose = {} as ShownPose;

  /**
   * Leaves map, player and era alone; a push sets them right after clearing.
   */
  clear(): void {
    this.tracks.clear();
    this.presentation.clear();
    this.offset = this.lastTime = this.cursor = this.cursorAt = undefined;
    this.gaps = [];
    this.jitter = [];
    this.delay = LEAST_DELAY;
    this.fastest = { now: Infinity, before: Infinity, since: 0 };
  }

  push(state: StateSnapshot, now: number): void {
    const { self, time, era } = state;
    const map = `${self.mapId}|${self.channel ?? 1}`;
    if (map !== this.map || self.id !== this.player || era !== this.era) {
      this.clear();
      this.era = era;
      this.map = map;
      this.player = self.id;
    }
    // Duplicates and late snapshots are dropped. This keeps the times in a track rising, so
    // interpolation never divides by zero.
    if (this.lastTime !== undefined && !(time > this.lastTime)) return;
    // Must come before `lastTime` is replaced, as it needs the gap between the two.
    this.measure(time, now);
    this.lastTime = time;
    this.follow(state);
  }

  private measure(time: number, now: number): void {
    const offset = now - time;
    const { fastest } = this;
    if (now - fastest.since > FASTEST_MS) {
      fastest.before = fastest.now;
      fastest.now = Infinity;
      fastest.since = now;
    }
    fastest.now = Math.min(fastest.now, offset);
    this.offset = Math.min(fastest.now, fastest.before);
    // The first snapshot gives an offset but no gap yet.
    if (this.lastTime === undefined) return;
    remember(this.gaps, time - this.lastTime);
    remember(this.jitter, Math.max(0, offset - this.offset));
    const transport = mostly(this.jitter);
    // Gaps of 100 ms with 120 ms of jitter give 260. Jitter of 80 ms or less is left to the margin
    // of 40 and the least delay.
    const desired = clamp(mostly(this.gaps) + 40 + (transport > 80 ? transport : 0), LEAST_DELAY, MOST_DELAY);
    // Runs once per snapshot. Towards 850, a delay of 150 grows to 500 at once; back towards 150,
    // 850 only falls to 836.
    this.delay += (desired - this.delay) * (desired > this.delay ? 0.5 : 0.02);
  }

  private follow(state: StateSnapshot): void {
    const seen = new Map<string, Body>();
    for (const list of [state.players, state.enemies, state.citizens, state.pets])
      for (const actor of list ?? []) seen.set(actor.id, actor);
    // Comes last, so this record wins over one with the same id in the lists.
    seen.set(state.self.id, state.self);
    // Deleting the current key while iterating a Map doesn't skip other entries.
    for (const id of this.tracks.keys())
      if (!seen.has(id)) {
        this.tracks.delete(id);
        this.presentation.delete(id);
      }
    for (const [id, actor] of seen) this.extend(id, actor, state.time);
  }

  private extend(id: string, actor: Body, t: number): void {
    let track = this.tracks.get(id);
    if (!track) this.tracks.set(id, (track = []));
    const last = track.at(-1);
    // Without the old samples nothing is drawn between the two places, and a length of 1 tells the
    // smoothing to snap.
    if (last && breaks(last.actor, actor)) track.length = 0;
    // A full track reuses its oldest record, so it stays at 20 samples.
    const sample = (track.length >= SAMPLES && track.shift()) || ({} as Sample);
    sample.t = t;
    sample.actor = actor;
    track.push(sample);
  }

  /**
   * Moves the shown server time on. A second call with the same `now` leaves it alone, so all
   * actors of a frame are drawn at one moment. Needs an offset, which exists once a track does.
   */
  private advanceClock(now: number): void {
    const target = now - this.offset! - this.delay;
    const idle = this.cursorAt === undefined ? Infinity : now - this.cursorAt;
    if (this.cursor === undefined || idle > PAUSE_MS || target - this.cursor > LOST_MS)
      this.cursor = Math.max(this.cursor ?? -Infinity, target);
    else if (idle > 0) {
      const elapsed = Math.min(250, idle);
      // Runs slightly faster or slower rather than jumping. If the target is 50 ms behind the
      // expected time, 16 ms count as 15.2; if it is 100 ms ahead, the limit of 1.08 makes them
      // 17.28.
      this.cursor += elapsed * clamp(1 + (target - this.cursor - elapsed) / 1000, 0.85, 1.08);
    }
    this.cursorAt = now;
  }

  /** The interpolated position without smoothing; with `confirmed` it never goes beyond the newest snapshot. */
  sample(entity: Body, now: number, blocked: Blocked = OPEN, confirmed = false): ShownPose {
    const { pose } = this;
    pose.presentationTime = undefined;
    const track = this.tracks.get(entity.id);
    if (!track?.length) return hold(pose, entity, undefined);
    this.advanceClock(now);
    const oldest = track[0]!;
    const newest = track.at(-1)!;
    const time = confirmed ? Math.min(this.cursor!, this.lastTime!) : this.cursor!;
    // With `confirmed`, time stops at the newest snapshot, where the actor counts as standing.
    if (confirmed && time >= newest.t) return hold(pose, newest.actor, newest.t, false);
    // The undefined lets `hold` fall back to the actor's own walking flag.
    if (time <= oldest.t) return hold(pose, oldest.actor, oldest.t, confirmed ? false : undefined);
    if (time > newest.t) return this.beyond(track, time, blocked);

    let next = 1;
    // Ends within the track, since time is at most that of the newest sample here. Time 150
    // between samples at 100 and 200 gives a share of 0.5.
    while (track[next]!.t < time) next++;
    const [a, b] = [track[next - 1]!, track[next]!];
    between(pose, a, b, (time - a.t) / (b.t - a.t));
    pose.t = time;
    // A straight line may cut a corner, so a blocked point falls back to the earlier sample.
    return confirmed && blocked(pose.x, pose.y) ? hold(pose, a.actor, a.t, false) : pose;
  }

  /** Estimates the position while snapshots are missing: along the server's route, or a little way straight on. */
  private beyond(track: Sample[], time: number, blocked: Blocked): ShownPose {
    const { pose } = this;
    const b = track.at(-1)!;
    const a = track.at(-2);
    const { actor } = b;
    if (actor.walking && actor.motionPath?.length && (actor.speed ?? 0) > 0) return walkOn(pose, b, time, blocked);
    // Samples more than 1500 ms apart say too little about the current direction.
    if (!a || !actor.walking || b.t - a.t > 1500) return hold(pose, actor, b.t);
    // With samples 200 ms apart and 90 ms missing, the share is 0.45, so the line is extended to
    // 1.45.
    const share = Math.min(COAST_MS, time - b.t) / (b.t - a.t);
    between(pose, a, b, 1 + share);
    // `between` has set the older record; flags must come from the newest.
    pose.actor = actor;
    pose.t = time;
    return blocked(pose.x, pose.y) ? hold(pose, actor, b.t) : pose;
  }

  /** The usual drawn position, with gradual corrections. */
  smooth(entity: Body, now: number, blocked: Blocked = OPEN): ShownPose {
    const pose = this.sample(entity, now, blocked);
    const { dead, resting } = flags(pose.actor);
    let shown = this.presentation.get(entity.id);
    // Cases in which easing from the last drawn place would show a false walk: first sight, a
    // fresh track, a pause, a long way, or a change of dead or resting.
    const snaps =
      !shown ||
      this.tracks.get(entity.id)?.length === 1 ||
      now - shown.at > PAUSE_MS ||
      distance(pose, shown) > JUMP ||
      shown.dead !== dead ||
      shown.resting !== resting;
    if (!snaps) {
      // Depends on elapsed time, not on the frame rate: 16 ms correct about 22%.
      const share = 1 - Math.exp(-Math.max(0, now - shown!.at) / SMOOTH_MS);
      const x = shown!.x + (pose.x - shown!.x) * share;
      const y = shown!.y + (pose.y - shown!.y) * share;
      // Takes the exact position once the rest is negligible, or if the eased point lies in a
      // wall.
      if (stepLength(pose.x - x, pose.y - y) > 0.002 && !blocked(x, y)) {
        pose.x = x;
        pose.y = y;
      }
    }
    if (!shown) this.presentation.set(entity.id, (shown = { x: 0, y: 0, at: 0 }));
    keep(shown, pose, now);
    shown.dead = dead;
    shown.resting = resting;
    // Marks that this drawing didn't come from `confirmed`.
    shown.walking = undefined;
    return pose;
  }

  /** For automatic combat: exactly the confirmed position, with its time. */
  confirmed(entity: Body, now: number, blocked: Blocked = OPEN): ShownPose {
    const pose = this.sample(entity, now, blocked, true);
    let shown = this.presentation.get(entity.id);
    // On a second call in the same frame the distance would be 0, so the first answer is kept.
    if (shown?.at === now && shown.walking !== undefined) pose.walking = shown.walking;
    else pose.walking = Boolean(shown && distance(pose, shown) > 0.00001);
    if (!shown) this.presentation.set(entity.id, (shown = { x: 0, y: 0, at: 0 }));
    keep(shown, pose, now);
    // Undefined differs from both true and false, so a later smoothed drawing snaps.
    shown.dead = shown.resting = undefined;
    shown.walking = pose.walking;
    pose.presentationTime = Math.min(this.cursor ?? Infinity, pose.t ?? this.lastTime ?? Infinity);
    return pose;
  }
}

const clamp = (value: number, least: number, most: number): number => Math.min(most, Math.max(least, value));

const flags = (actor: Body): { dead: boolean; resting: boolean } => ({
  dead: Boolean(actor.dead),
  resting: Boolean(actor.resting),
});

function remember(history: number[], value: number): void {
  history.push(value);
  if (history.length > HISTORY) history.shift();
}

/** The 90th percentile. */
function mostly(history: readonly number[]): number {
  const sorted = [...history].sort((a, b) => a - b);
  // Of 16 values this takes the 14th, so two outliers have no effect. An empty history gives 0.
  return sorted[Math.floor((sorted.length - 1) * 0.9)] ?? 0;
}

/** Whether two states aren't connected by walking, as after a warp, death or mounting. */
function breaks(before: Body, after: Body): boolean {
  if (before === after) return false;
  return (
    distance(before, after) > JUMP ||
    (before.lastWarp ?? 0) !== (after.lastWarp ?? 0) ||
    Boolean(before.dead) !== Boolean(after.dead) ||
    Boolean(before.resting) !== Boolean(after.resting) ||
    (before.vehicle !== after.vehicle && vehicleMotionPhase(before) !== vehicleMotionPhase(after))
  );
}

function hold(pose: ShownPose, actor: Body, t: number | undefined, walking = actor.walking): ShownPose {
  pose.x = actor.x;
  pose.y = actor.y;
  pose.walking = Boolean(walking);
  pose.facing = actor.facing ?? 0;
  pose.actor = actor;
  pose.t = t;
  return pose;
}

/**
 * A share above 1 extends the line past `b`. The caller sets `t`, and the times must differ.
 */
function between(pose: ShownPose, a: Sample, b: Sample, share: number): void {
  const dx = b.actor.x - a.actor.x;
  const dy = b.actor.y - a.actor.y;
  pose.x = a.actor.x + dx * share;
  pose.y = a.actor.y + dy * share;
  pose.walking = stepLength(dx, dy) > 0.001;
  // Without movement there is no direction, so the old one stays.
  pose.facing = pose.walking ? Math.atan2(dy, dx) : (a.actor.facing ?? 0);
  pose.actor = a.actor;
}

function keep(shown: Shown, pose: ShownPose, now: number): void {
  shown.x = pose.x;
  shown.y = pose.y;
  shown.at = now;
}

/** Continues the server's route from the last state, until it ends or meets a wall. */
function walkOn(pose: ShownPose, { t, actor }: Sample, time: number, blocked: Blocked): ShownPose {
  hold(pose, actor, time);
  const late = time - t;
  // Way left to walk, in tiles: speed 2.5 and 400 ms late give 1; after 800 ms it stays at 2.
  let left = (actor.speed! * Math.min(ROUTE_MS, late)) / 1000;
  const route = actor.motionPath!;
  for (const to of route) {
    const way = distance(pose, to);
    // Skips points already reached, which also avoids dividing by a tiny length.
    if (way < 0.05) continue;
    const ux = (to.x - pose.x) / way;
    const uy = (to.y - pose.y) / way;
    pose.facing = Math.atan2(uy, ux);
    // Short steps of at most 0.1 tiles, so that a wall on the way is noticed and not only one at
    // the end. The small limit absorbs rounding errors.
    for (let leg = Math.min(left, way); leg > 1e-9;) {
      const step = Math.min(0.1, leg);
      if (blocked(pose.x + ux * step, pose.y + uy * step)) {
        pose.walking = false;
        return pose;
      }
      pose.x += ux * step;
      pose.y += uy * step;
      leg -= step;
      left -= step;
    }
    if (left <= 1e-9) break;
  }
  const end = route.at(-1)!;
  pose.walking = late < ROUTE_MS && distance(pose, end) > 0.001;
  return pose;
}
