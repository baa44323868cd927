/*
 * Chooses the frame rate from two sources: whether anything in view moves, and how long recent
 * frames took. `fps` asks `presentationActive` and falls to the idle rate after a quiet spell,
 * while `recordFrame` feeds an average that sets `limited`, which makes `fps` use 30 instead of
 * the selected rate. Snapshot data is timed by the server, but input, pickups and frames by the
 * page, so `serverNow` converts between them.
 */
import type { Actor, PlayerActor } from '../../../shared/types/actors.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point } from '../../../shared/types/world.ts';
import type { LocalMotion } from '../motion/local-motion.ts';
import type { RenderSettings } from '../render-settings.ts';

/** The data that determines the frame rate. */
export interface Liveliness {
  renderSettings: RenderSettings;
  combatPowerActive: boolean;
  mobilePresentation: boolean;
  sceneReady: boolean;
  state?: StateSnapshot;
  receivedAt: number;
  /** Until this time the last input counts as movement. */
  presentationInputUntil: number;
  localMotion: Pick<LocalMotion, 'display' | 'model'>;
  camera: Point;
  sceneObjects: readonly object[];
  pickupFeedback?: { queue: readonly { start: number }[] };
}

const CAMERA_REST = 0.01;
const SIT_DOWN_MS = 800;
const EVENT_MS = 1500;
const PICKUP_MS = 1000;

type Mover = Partial<Actor> &
  Pick<PlayerActor, 'resting' | 'training' | 'vehicle' | 'fishing' | 'restaurantMeal'> &
  Pick<SelfState, 'path'>;

/**
 * Adds the time since the snapshot arrived: a state time of 10000 received at 500 gives 10120 at
 * page time 620. The lower limit of 0 keeps the result from falling behind the snapshot.
 */
export const serverNow = ({ state, receivedAt }: Pick<Liveliness, 'state' | 'receivedAt'>, time: number): number =>
  (state?.time ?? 0) + Math.max(0, time - receivedAt);

/** Whether anything on screen moves. */
export function presentationActive(view: Liveliness, time: number): boolean {
  const { state, localMotion, camera } = view;
  const self = state?.self as SelfState | undefined;
  // Without a state, a player or a ready scene the answer is true, so the idle rate doesn't apply
  // yet.
  if (!state || !self || !view.sceneReady || time < view.presentationInputUntil) return true;
  if (state.autoAttack?.enabled || isSteered(localMotion, time)) return true;
  const shown = localMotion.display ?? self;
  // The camera may still be moving towards a player who has already stopped.
  if (Math.abs(camera.x - shown.x) > CAMERA_REST || Math.abs(camera.y - shown.y) > CAMERA_REST) return true;
  const now = serverNow(view, time);
  return (
    isLively(self, now) ||
    [state.players, state.enemies, state.citizens, state.pets, view.sceneObjects].some((list) =>
      (list as readonly Mover[] | undefined)?.some((actor) => isLively(actor, now)),
    ) ||
    Boolean(state.events?.some(({ at }) => now - at < EVENT_MS)) ||
    Boolean(view.pickupFeedback?.queue.some(({ start }) => time - start < PICKUP_MS))
  );
}

function isSteered({ display, model }: Liveliness['localMotion'], time: number): boolean {
  const { keys } = model ?? {};
  return Boolean(
    display?.walking || model?.walking || model?.path.length || (keys && (keys.x || keys.y) && keys.until > time),
  );
}

/**
 * Sleeping counts for as long as it lasts, sitting only at its start: a person who sits down at
 * 1000 no longer counts from 1800 on.
 */
function isLively(actor: Mover, now: number): boolean {
  const { resting } = actor;
  return Boolean(
    actor.walking ||
    actor.path?.length ||
    actor.motionPath?.length ||
    (actor.action?.until ?? 0) > now ||
    actor.training?.active ||
    actor.restaurantMeal ||
    actor.fishing?.auto ||
    actor.vehicle?.active ||
    actor.vehicle?.taxi ||
    resting?.phase === 'sleeping' ||
    (resting?.phase === 'sitting' && now - resting.startedAt < SIT_DOWN_MS),
  );
}

const MEASURED_FROM = 15;
const EXPENSIVE_MS = 8;
const CHEAP_MS = 4;
const PRESSURE_MS = 500;
const RECOVERY_MS = 5000;

/** Lowers the frame rate when nothing moves, or when frames take too long. */
export class QuietFrameBudget {
  readonly quietMs: number;
  readonly idleFps: number;
  quietAt: number | undefined;
  /** Running average of the time that a frame takes. */
  cost = 0;
  samples = 0;
  limited = false;
  pressureAt: number | undefined;
  recoveryAt: number | undefined;

  constructor({ quietMs = 2000, idleFps = 15 } = {}) {
    this.quietMs = quietMs;
    this.idleFps = idleFps;
  }

  fps(view: Liveliness, time: number): number {
    const { renderSettings, combatPowerActive, mobilePresentation } = view;
    const selected = combatPowerActive ? Math.min(30, renderSettings.fps) : renderSettings.fps;
    // In this case the idle rate isn't used at all; clearing `quietAt` keeps an old quiet spell
    // from counting later.
    if (selected === 30 && !mobilePresentation && !combatPowerActive) {
      this.quietAt = undefined;
      return 30;
    }
    const active = this.limited ? 30 : selected;
    if (presentationActive(view, time)) {
      this.quietAt = time;
      return active;
    }
    // The spell is counted from the last active frame: after movement at 1000, the default of 2000
    // ms brings the idle rate at 3000.
    this.quietAt ??= time;
    return time - this.quietAt >= this.quietMs ? this.idleFps : active;
  }

  recordFrame(milliseconds: number, time: number): void {
    // The negated comparison also rejects NaN, which would otherwise stay in the average for good.
    if (!(milliseconds >= 0) || milliseconds === Infinity) return;
    // The first sample sets the average and later ones weigh a tenth: 4 followed by a frame of 14
    // gives 5.
    this.cost = this.samples ? 0.9 * this.cost + 0.1 * milliseconds : milliseconds;
    if (++this.samples < MEASURED_FROM) return;
    if (this.cost > EXPENSIVE_MS) {
      this.recoveryAt = undefined;
      this.pressureAt ??= time;
      if (time - this.pressureAt >= PRESSURE_MS) this.limited = true;
    } else if (this.cost < CHEAP_MS) {
      this.pressureAt = undefined;
      this.recoveryAt ??= time;
      if (time - this.recoveryAt >= RECOVERY_MS) this.limited = false;
    } else {
      // Between the two limits both timers restart but `limited` stays as it is, so the rate
      // doesn't flip back and forth around a single threshold.
      this.pressureAt = this.recoveryAt = undefined;
    }
  }
}
