/*
 * Runs one pick of a ground point at a time for a skill. A request stores the aim both in a
 * private variable and in the renderer's slot, pointer moves change its point, and a choice either
 * resolves the request's promise or leaves the pick open with a reason. Regular updates end the
 * pick when the connection or the player's situation changes. The painter reads the same aim and
 * applies the same check as the choice, so the marker's colour agrees with what a click would do.
 */
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Point } from '../../../../shared/types/world.ts';
import { blocked, distance, isSafePosition } from '../../../../shared/world/world.ts';
import type { Game } from '../../../core/game.ts';
import type { Widgets } from '../../../core/widgets.ts';
import { drawGroundCircle } from '../../../renderer/combat/survivor-markers.ts';
import type { Painter } from '../../../renderer/painters.ts';
import type { ArtSlots, Stage } from '../../../renderer/surface.ts';

/** Lets the player pick a point on the ground for a skill. */

declare module '../../../renderer/surface.ts' {
  // Adds the slot to the renderer's own type, which lets the picker write the aim and the painter
  // read it without a cast.
  interface ArtSlots {
    survivorAim?: SurvivorAim;
  }
}

export interface SurvivorAim {
  skillId: string;
  /** Tiles. */
  range: number;
  /**
   * The map, channel and player are recorded at the start and compared on each update, because the
   * point has a meaning only there.
   */
  mapId: string;
  channel: number;
  playerId: string;
  /** Time of the player's last warp; a new one cancels the picking. */
  warp: number;
  /**
   * The point last shown or refused; it starts at the player's own position.
   */
  point: Point;
}

/**
 * In tiles, for skills that give no usable range.
 */
const USUAL_RANGE = 3;
/**
 * Keeps a tiny or negative range from making the circle vanish or turn inside out.
 */
const LEAST_RANGE = 0.1;
/** Tolerance for rounding between screen and map coordinates. */
const ROUNDING = 0.001;
/**
 * Radius of the marker circle, in the same unit as the range.
 */
const MARKER = 0.55;

/** The reason why a point can't be chosen, if there is one. */
export function groundTargetError(
  self: SelfState | undefined,
  point: Point | undefined,
  range: number,
): string | undefined {
  // Rejects missing and non-finite coordinates first, since a comparison with NaN would be false
  // and let the point pass the range test.
  if (!self || !point || !Number.isFinite(point.x) || !Number.isFinite(point.y)) return 'เลือกจุดบนพื้นก่อน';
  if (distance(self, point) > range + ROUNDING) return 'เลือกจุดในวงระยะสกิล';
  const { x, y } = point;
  // The player's record with the new coordinates is what gets tested, so the safe area is judged
  // at the point and not where the player stands.
  return blocked(x, y, self.mapId) || isSafePosition({ ...self, x, y }) ? 'จุดนี้วางเครื่องมือไม่ได้' : undefined;
}

const canAct = ({ hp, dead, deadUntil }: SelfState): boolean => hp > 0 && !dead && !deadUntil;

export interface GroundTargeting {
  readonly active: boolean;
  /** Resolves to the point, or to nothing when the picking ends without one. */
  request(skill: { skillId: string; range?: number }): Promise<Point | undefined>;
  preview(point: Point): void;
  /** Chooses the point if it is allowed; returns whether a skill was waiting for one. */
  choose(point: Point): boolean;
  update(state: StateSnapshot | undefined, connected?: boolean): void;
  cancel(): void;
}

interface Options {
  getState(): StateSnapshot | undefined;
  renderer: Pick<ArtSlots, 'survivorAim'>;
  onPrompt?(text: string): void;
  /** Called when the picking begins and ends. */
  onAim?(on: boolean): void;
}

export function createGroundTargeting({
  getState,
  renderer,
  onPrompt = () => {},
  onAim = () => {},
}: Options): GroundTargeting {
  // Undefined whenever no pick is open; the answer is the resolver of the promise that request
  // returned.
  let pending: { aim: SurvivorAim; answer: (point?: Point) => void } | undefined;

  function end(point?: Point): void {
    // Clears the shared state before calling out, so a callback that starts or ends a pick doesn't
    // meet the old one. Without a point the promise resolves to undefined; it isn't rejected.
    const ended = pending;
    pending = renderer.survivorAim = undefined;
    if (!ended) return;
    onAim(false);
    ended.answer(point);
  }

  const stillThere = ({ aim }: NonNullable<typeof pending>, self?: SelfState): boolean =>
    !!self &&
    canAct(self) &&
    self.id === aim.playerId &&
    self.mapId === aim.mapId &&
    (self.channel ?? 1) === aim.channel &&
    (self.lastWarp ?? 0) === aim.warp;

  return {
    get active() {
      return !!pending;
    },
    request({ skillId, range }) {
      // Closes an earlier pick first, so its caller gets an answer rather than waiting forever.
      end();
      const self = getState()?.self;
      if (!self || !canAct(self)) return Promise.resolve(undefined);
      const { id: playerId, mapId, channel = 1, lastWarp: warp = 0, x, y } = self;
      // A range of 0 or one that isn't a number becomes 3, while 0.05 and -2 both become 0.1.
      const reach = Math.max(LEAST_RANGE, Number(range) || USUAL_RANGE);
      const aim = { skillId, range: reach, mapId, channel, playerId, warp, point: { x, y } };
      renderer.survivorAim = aim;
      onAim(true);
      onPrompt('เลือกจุดในวงบนพื้น · Esc ยกเลิก');
      // The promise runs this function at once, so the pick is open by the time request returns.
      return new Promise((answer) => (pending = { aim, answer }));
    },
    preview(point) {
      if (pending) pending.aim.point = point;
    },
    choose(point) {
      if (!pending) return false;
      // Checked against the present player state, since the player may have moved since the
      // request.
      const error = groundTargetError(getState()?.self, point, pending.aim.range);
      if (error) {
        // A refused click keeps the pick open and moves the marker to the refused point.
        pending.aim.point = point;
        onPrompt(error);
      } else end({ x: point.x, y: point.y });
      // True for refused points too, so the caller can tell that the click belonged to the aiming.
      return true;
    },
    update(state, connected = true) {
      if (pending && !(connected && stillThere(pending, state?.self))) end();
    },
    cancel: () => end(),
  };
}

export function mountGroundTargeting(game: Game): Widgets['groundTargeting'] {
  const renderer: Stage = game.renderer;
  const targeting = createGroundTargeting({
    renderer,
    getState: () => game.state,
    onPrompt: (text) => game.toast(text, 'info'),
    onAim: (on) => document.querySelector('.game-shell')!.classList.toggle('aiming', on),
  });
  // Extends the object in place; spreading it into a new one would freeze active at its current
  // value.
  return Object.assign(targeting, { connection: (ok: boolean) => targeting.update(game.state, ok) });
}

const RANGE = { line: '#d6c790', ground: 'rgba(225,207,132,.05)' };
const REFUSED = { line: '#ec8367', ground: 'rgba(236,131,103,.15)' };
const GOOD = { line: '#86dec0', ground: 'rgba(134,222,192,.2)' };

type AimStage = Pick<Stage, 'ctx' | 'zoom' | 'project' | 'text' | 'placeLabels' | 'state' | 'survivorAim'>;

/** Draws the range, and a marker that shows whether the point under the pointer is allowed. */
export function drawSurvivorAim(stage: AimStage): void {
  const { survivorAim: aim, state, zoom } = stage;
  const self = state?.self;
  if (!aim || !self) return;
  drawGroundCircle(stage, self, aim.range, RANGE.line, RANGE.ground);
  const error = groundTargetError(self, aim.point, aim.range);
  const look = error ? REFUSED : GOOD;
  drawGroundCircle(stage, aim.point, MARKER, look.line, look.ground);
  const { x, y } = stage.project(aim.point.x, aim.point.y);
  // Drawn with the labels, so that figures don't hide it.
  stage.placeLabels.push(() => stage.text(error ?? 'คลิกวาง · Esc ยกเลิก', x, y - 24 * zoom, look.line, 12));
}

export const SURVIVOR_AIM: Painter = { ground: drawSurvivorAim };
