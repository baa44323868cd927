import { attackDistance } from '../../../shared/combat/combat-reach.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { distance } from '../../../shared/kit/distance.ts';
import type { EnemyActor, VehicleState } from '../../../shared/types/actors.ts';
import type { Motion } from '../../../shared/types/commands.ts';
import type { MovementState, SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { along, KEY_LEASE_MS, untilWithin } from '../../../shared/world/walking.ts';
import { isOlder } from '../../kit/older.ts';
import { cancelsAuto, goalOf, isHeld, isKeys, sameDirection } from './inputs.ts';
import type { MotionInput } from './inputs.ts';
import { capLead, MOST_LEAD } from './lead.ts';
import { present } from './presentation.ts';
import type { Pose } from './presentation.ts';
import { advance, run } from './walk.ts';
import type { Ground, MotionModel } from './walk.ts';

export interface LocalMotionOptions {
  session: string;
  blocked(x: number, y: number, mapId: string): boolean;
  pathfind(from: Position, to: Position, options: { smooth: boolean }): Point[];
  nearestOpen?(position: Position): Position | undefined;
  moveWithCollision(
    body: Position,
    dx: number,
    dy: number,
    cannotEnter: (x: number, y: number) => boolean,
    recover: (body: Position) => Position | undefined,
  ): void;
  interactionTarget(id: string): Point | undefined;
  interactionRange?: number;
}

const STALE_MS = 1800;
const MAX_PENDING = 128;
const SAME_GOAL = 0.1;
const STEP_MS = 100;
/** Longer frames are split into steps, up to this length; beyond it movement isn't shown. */
const LONGEST_FRAME_MS = 1000;
/**
 * If the character is this many tiles away from its real position, it is moved there at once. On a route it may be
 * farther behind, by the way that the server goes between two states.
 */
const LOST = 2.5;

/** The state of the vehicle. A change, such as mounting, interrupts smoothing. */
export function vehicleMotionPhase({ vehicle }: { vehicle?: VehicleState }): string {
  const { active, activeId, mountEndsAt, dismountEndsAt, taxi } = vehicle ?? {};
  return [Boolean(active), activeId ?? '', mountEndsAt ?? 0, dismountEndsAt ?? 0, Boolean(taxi)].join('|');
}

/** Whether automatic combat has taken over or released the character without an input of the player. */
export function resetAutoPresentation(
  before: StateSnapshot | undefined,
  after: StateSnapshot,
  pendingCancel: unknown,
): boolean {
  const was = Boolean(before?.autoAttack?.enabled);
  const is = Boolean(after.autoAttack?.enabled);
  return was !== is && (is || !pendingCancel);
}

const halfWay = (rtt: number): number => Math.min(250, rtt / 2);
const copyPath = (path: readonly Point[] | undefined): Point[] => (path ?? []).map(({ x, y }) => ({ x, y }));

/**
 * Moves the player's character without waiting for the server, which decides its real position. The model is the
 * server's last position plus all inputs that it hasn't received. What is drawn follows the model smoothly.
 */
export class LocalMotion {
  readonly session: string;
  readonly interactionRange: number;
  readonly world: LocalMotionOptions;
  readonly ground: Ground;

  seq = 0;
  ack = 0;
  pending: MotionInput[] = [];
  intent: MotionInput | undefined;
  model: MotionModel | undefined;
  /** Local time up to which the model was computed. */
  at = 0;
  display: Pose | undefined;
  /** The difference between the drawn position and the model. */
  error: Point = { x: 0, y: 0 };

  /** The server's last position, its time, and when it arrived. */
  authoritative: Position | undefined;
  time = -Infinity;
  era: string | undefined;
  received = 0;
  confirmedKeys: MovementState['keys'] | undefined;
  /** Local time of the server's position, and until when the server walks on by itself. */
  confirmedAnchorAt = 0;
  confirmedLeaseUntil = 0;
  /** When the player left the direction in which the server still walks. */
  confirmedTurnAt: number | undefined;
  changedAt: number | undefined;

  /** Where the character stopped when a key was released. */
  stopPosition: Pose | undefined;
  /** The rest of a clicked route, which the drawn character follows itself. */
  clickPath: Point[] | undefined;
  suspendedClickPath: Point[] | undefined;
  /** Where the clicked route ends, which is beside the click if nobody can stand there. */
  clickEnd: Point | undefined;
  /** The drawn character has fallen behind on the server's route, and walks after it. */
  walksAfter = false;
  /** When the last state came, and the longest time without one while the character is behind. */
  private stateAt = 0;
  private silence = 0;

  autoEnabled = false;
  autoCancelSeq: number | undefined;
  combatTarget: EnemyActor | undefined;
  serverAttackApproach = false;
  attackRange: number = RULES.attackRange;

  warp = 0;
  dead = false;
  resting = false;
  locked = false;
  stationary = false;
  vehiclePhase = '';
  restPhase: string | undefined;
  trainingPhase: string | undefined;

  constructor(options: LocalMotionOptions) {
    this.session = options.session;
    this.interactionRange = options.interactionRange ?? 1.8;
    this.world = options;
    this.ground = {
      speed: 0,
      move: (body, dx, dy) =>
        options.moveWithCollision(
          body,
          dx,
          dy,
          (x, y) => options.blocked(x, y, body.mapId),
          options.nearestOpen ?? ((at) => at),
        ),
      approach: (body) => this.stepsToEnemy(body),
    };
  }

  get speed(): number {
    return this.ground.speed;
  }

  /** Applies an input at once, and returns what is sent with the command. */
  issue(type: string, data: MotionInput['data'], now: number): { inputSession: string; inputSeq: number } {
    this.suspendedClickPath = undefined;
    this.serverAttackApproach = false;
    const input: MotionInput = { type, data: { ...data }, at: now, seq: ++this.seq };
    if (cancelsAuto(input)) {
      this.autoEnabled = false;
      this.autoCancelSeq = input.seq;
    }
    if (type === 'interact' && data.target) input.approach = this.world.interactionTarget(data.target);
    if (this.model && !this.locked) this.start(input, now);
    return { inputSession: this.session, inputSeq: input.seq };
  }

  private start(input: MotionInput, now: number): void {
    const { type, data } = input;
    const drawn = this.sample(now)!;
    this.stopPosition =
      type === 'keys' && !isHeld(data) ? { x: drawn.x, y: drawn.y, facing: drawn.facing, walking: false } : undefined;
    if (type === 'keys' && this.confirmedKeys)
      this.confirmedTurnAt = sameDirection(data, this.confirmedKeys) ? undefined : (this.confirmedTurnAt ?? now);
    if (type !== 'keys' || !isKeys(this.intent) || !sameDirection(data, this.intent.data)) this.changedAt = now;
    this.intent = input;
    const model = this.model!;
    this.control(model, input);
    this.clickPath = type === 'move' || type === 'interact' ? copyPath(model.path) : undefined;
    this.clickEnd = this.clickPath?.at(-1);
    this.pending.push(input);
    if (this.pending.length > MAX_PENDING) this.pending.shift();
  }

  private control(model: MotionModel, { type, data, at, approach }: MotionInput): void {
    model.keys = type === 'keys' ? { x: data.x ?? 0, y: data.y ?? 0, until: at + KEY_LEASE_MS } : undefined;
    if (type === 'move') model.path = this.wayTo(model, { x: data.x ?? NaN, y: data.y ?? NaN });
    else if (type === 'interact') model.path = this.approachPath(model, approach);
    else model.path = [];
  }

  private wayTo(model: MotionModel, to: Point): Point[] {
    const { mapId, x, y } = model;
    return copyPath(this.world.pathfind({ mapId, x, y }, { mapId, x: to.x, y: to.y }, { smooth: true }));
  }

  private approachPath(model: MotionModel, target: Point | undefined): Point[] {
    return target ? untilWithin(model, this.wayTo(model, target), target, this.interactionRange) : [];
  }

  /** Uses a command's reply to update the limits of prediction. The character itself isn't moved. */
  confirmCommand(motion: Motion, now: number, rtt = 0): void {
    const { self, time, era } = motion;
    const { movement } = self;
    if (!this.model || this.locked || movement?.session !== this.session || !((movement.seq ?? 0) >= this.ack)) return;
    if (!Number.isFinite(time) || era !== this.era || time < this.time) return;
    if (self.id !== this.model.id || self.mapId !== this.model.mapId || (self.lastWarp ?? 0) !== this.warp) return;
    if (Boolean(self.dead) !== this.dead || Boolean(self.resting) !== this.resting) return;
    this.acknowledge(movement);
    this.takeWord(self, movement, time, now, rtt);
  }

  /** The command was refused. Older ones are ignored, as later inputs have replaced them. */
  reject(seq: number): void {
    if (seq !== this.seq || !this.model) return;
    this.pending = [];
    this.forgetIntent();
    this.autoCancelSeq = undefined;
    this.model.keys = undefined;
    this.model.path = [];
  }

  private forgetIntent(): void {
    this.intent = undefined;
    this.clickPath = undefined;
    this.suspendedClickPath = undefined;
  }

  private acknowledge(movement: MovementState | undefined): void {
    if (!movement || movement.session !== this.session || !((movement.seq ?? 0) >= this.ack)) return;
    this.ack = movement.seq ?? 0;
    this.pending = this.pending.filter(({ seq }) => seq > this.ack);
  }

  private takeWord(self: Position, movement: MovementState, time: number, now: number, rtt: number): void {
    this.authoritative = { mapId: self.mapId, x: self.x, y: self.y };
    this.time = time;
    this.received = now;
    this.confirmedKeys = movement.keys ?? undefined;
    this.confirmedTurnAt =
      isKeys(this.intent) && this.confirmedKeys && !sameDirection(this.intent.data, this.confirmedKeys)
        ? Math.min(now, this.changedAt ?? now)
        : undefined;
    this.confirmedAnchorAt = now - halfWay(rtt);
    this.confirmedLeaseUntil = this.confirmedAnchorAt + Math.max(0, (this.confirmedKeys?.until ?? time) - time);
  }

  /** Applies a snapshot; `rtt` is the connection's round-trip time. */
  push(state: StateSnapshot, now: number, rtt = 0): void {
    const { self, time } = state;
    const movement = self.movement as MovementState | undefined;
    if (!movement || isOlder(state, this)) return;
    const ours = movement.session === this.session;
    const reset = this.isReset(self) || state.era !== this.era;
    // A server that was started anew may know only older inputs.
    if (state.era !== this.era) this.ack = 0;
    this.era = state.era;
    if (!reset && ours && (movement.seq ?? 0) < this.ack) return;

    const drawn = reset ? undefined : this.sample(now);
    this.takeAuto(state, movement, reset);
    this.takeBody(self);
    if (reset) this.forgetMotion();
    this.takeWord(self, movement, time, now, rtt);
    this.ground.speed = Math.max(0, movement.speed ?? 0);
    const knownAck = this.ack;
    this.acknowledge(movement);
    if (ours) this.resumeRoute(movement.seq ?? 0, knownAck);
    this.yieldToServer(self, movement, state);

    const model = this.rebase(self, movement, now);
    if (this.clickPath && ours && !this.followsClick(self, movement)) this.clickPath = undefined;
    const lost = this.isLost(drawn ? distance(drawn, model) : 0, now);
    const old = lost ? undefined : drawn;
    if (!old) this.stopPosition = undefined;
    if (!old && this.clickPath) this.clickPath = copyPath(model.path);
    this.model = model;
    this.at = now;
    this.error = old ? { x: old.x - model.x, y: old.y - model.y } : { x: 0, y: 0 };
    this.display = old
      ? { x: old.x, y: old.y, walking: old.walking, facing: this.clickPath?.length ? old.facing : model.facing }
      : { x: model.x, y: model.y, walking: model.walking, facing: model.facing };
    if (this.resting) this.clickPath = this.stationary ? undefined : (this.clickPath ?? copyPath(model.path));
    else if (this.trainingPhase === 'moving') this.clickPath ??= copyPath(model.path);
  }

  private isLost(way: number, now: number): boolean {
    const silence = Math.min(STALE_MS, now - this.stateAt);
    this.stateAt = now;
    // What was held back comes at once, and leaves the character as far behind.
    this.silence = Math.max(silence, way > MOST_LEAD ? this.silence : this.silence - silence);
    return way > LOST + (isKeys(this.intent) ? 0 : (this.speed * this.silence) / 1000);
  }

  private isReset(self: SelfState): boolean {
    return (
      !this.model ||
      self.id !== this.model.id ||
      self.mapId !== this.model.mapId ||
      (self.lastWarp ?? 0) !== this.warp ||
      Boolean(self.dead) !== this.dead ||
      self.resting?.phase !== this.restPhase ||
      self.training?.phase !== this.trainingPhase ||
      vehicleMotionPhase(self) !== this.vehiclePhase
    );
  }

  private forgetMotion(): void {
    this.pending = [];
    this.forgetIntent();
    this.display = undefined;
    this.stopPosition = undefined;
  }

  private takeAuto(state: StateSnapshot, movement: MovementState, reset: boolean): void {
    const heard = movement.session === this.session && (movement.seq ?? 0) >= (this.autoCancelSeq ?? Infinity);
    if (reset || heard) this.autoCancelSeq = undefined;
    this.autoEnabled = Boolean(state.autoAttack?.enabled) && this.autoCancelSeq === undefined;
    this.combatTarget = this.autoEnabled ? livingEnemy(state, state.self.target) : undefined;
    this.attackRange = state.self.attackRange ?? RULES.attackRange;
  }

  private takeBody(self: SelfState): void {
    this.warp = self.lastWarp ?? 0;
    this.dead = Boolean(self.dead);
    this.resting = Boolean(self.resting);
    this.restPhase = self.resting?.phase;
    this.trainingPhase = self.training?.phase;
    this.vehiclePhase = vehicleMotionPhase(self);
    this.locked = this.dead || this.resting || Boolean(self.vehicle?.taxi);
    this.stationary =
      this.dead || (this.resting && this.restPhase !== 'walking') || this.trainingPhase === 'exercising';
    if (!self.vehicle?.taxi) return;
    this.pending = [];
    this.intent = undefined;
    this.clickPath = undefined;
    this.stopPosition = undefined;
  }

  /** Continues a route that was interrupted by missing snapshots, once the server confirms it. */
  private resumeRoute(seq: number, knownAck: number): void {
    if (!this.intent || seq < this.intent.seq) return;
    if (this.suspendedClickPath && seq === this.intent.seq && seq > knownAck) this.clickPath = this.suspendedClickPath;
    this.suspendedClickPath = undefined;
  }

  /** Follows the server while it moves the character itself: towards an enemy or to a parked vehicle. */
  private yieldToServer(self: SelfState, movement: MovementState, state: StateSnapshot): void {
    const released = isKeys(this.intent) && this.ack >= this.intent.seq && !isHeld(movement.keys);
    if (released && self.path?.length) {
      this.intent = undefined;
      this.stopPosition = undefined;
      this.clickPath = undefined;
    }
    this.serverAttackApproach = Boolean(movement.approachTarget) && !this.pending.length;
    if (this.serverAttackApproach) this.combatTarget = livingEnemy(state, movement.approachTarget);
    if (released && self.vehicle?.active && !isHeld(this.intent?.data)) this.stopPosition = undefined;
  }

  /** Recomputes the model from the server's position and all unconfirmed inputs. */
  private rebase(self: SelfState, movement: MovementState, now: number): MotionModel {
    const model: MotionModel = {
      id: self.id,
      mapId: self.mapId,
      x: self.x,
      y: self.y,
      path: copyPath(self.path),
      walking: Boolean(self.walking),
      facing: self.facing ?? 0,
    };
    if (movement.keys) model.keys = { x: movement.keys.x, y: movement.keys.y, until: this.confirmedLeaseUntil };
    let replayed = this.confirmedAnchorAt;
    for (const input of this.pending) {
      const at = Math.max(replayed, Math.min(input.at, now));
      if (!this.stationary) run(model, replayed, at, this.ground);
      this.control(model, input);
      replayed = at;
    }
    if (isKeys(this.intent) && now - this.intent.at < KEY_LEASE_MS) this.control(model, this.intent);
    if (this.locked) model.keys = undefined;
    if (this.stationary) model.path = [];
    else run(model, replayed, now, this.ground);
    return model;
  }

  /** Whether the server is still following the player's click. */
  private followsClick(self: SelfState, { seq = 0, keys }: MovementState): boolean {
    const { intent } = this;
    if (this.resting || this.trainingPhase === 'moving' || !intent || seq < intent.seq) return true;
    if (seq > intent.seq || keys) return false;
    const goal = goalOf(intent);
    if (!goal) return true;
    if (intent.type === 'interact' && distance(self, goal) <= this.interactionRange + SAME_GOAL) return true;
    const end = self.path?.at(-1) ?? self;
    return distance(end, goal) <= SAME_GOAL || distance(end, this.clickEnd ?? goal) <= SAME_GOAL;
  }

  /** The route to draw on the ground. */
  route(): readonly Point[] {
    return this.clickPath ?? this.model?.path ?? [];
  }

  /** The drawn position at a moment. Each call continues the prediction. */
  sample(now: number): (MotionModel & Pose) | undefined {
    const { model } = this;
    if (!model) return undefined;
    for (let at = Math.max(this.at, now - LONGEST_FRAME_MS) + STEP_MS; at < now; at += STEP_MS) this.step(model, at);
    return { ...model, ...this.step(model, now) };
  }

  private step(model: MotionModel, now: number): Pose {
    const dt = Math.max(0, Math.min(STEP_MS, now - this.at));
    this.dropStale(model, now);
    const { x, y } = model;
    advance(model, now - dt, now, this.ground);
    this.at = now;
    capLead(this, model, { x, y }, now);

    const pose = present(this, model, dt, now);
    this.display = pose;
    this.error = { x: pose.x - model.x, y: pose.y - model.y };
    return pose;
  }

  private dropStale(model: MotionModel, now: number): void {
    const stale = now - this.received > STALE_MS;
    if (!stale && !this.stationary) return;
    if (!this.stationary && this.clickPath?.length) this.suspendedClickPath = this.clickPath;
    model.keys = undefined;
    model.path = [];
    this.clickPath = undefined;
  }

  private stepsToEnemy(body: Position): number {
    const enemy = this.combatTarget;
    if (!enemy || !(this.autoEnabled || this.serverAttackApproach)) return Infinity;
    const points = Math.max(1, Math.ceil(distance(body, enemy) * 8));
    for (let i = 1; i <= points; i++) {
      const { x, y } = along(body, enemy, i / points);
      if (this.world.blocked(x, y, body.mapId)) return Infinity;
    }
    return Math.max(0, attackDistance(body, enemy) - this.attackRange);
  }
}

const livingEnemy = (state: StateSnapshot, id: string | null | undefined): EnemyActor | undefined =>
  id ? state.enemies?.find((enemy) => enemy.id === id && (enemy.hp ?? 0) > 0) : undefined;
