import type { Looks } from './appearance.ts';
import type { EnemyCombat } from './enemies.ts';
import type { ItemUnit } from './item.ts';
import type { Point } from './world.ts';

/** What somebody is doing, in server time. */
export interface ActorAction {
  type: string;
  at: number;
  until?: number;
  strikeAt?: number;
  impactAt?: number;
  resolved?: boolean;
  range?: number;
  facing?: number;
  missed?: boolean;
  label?: string;
  name?: string;
  /** Whom a guard strikes at. */
  target?: string;
  sound?: string;
  special?: unknown;
  skill?: string;
  charge?: { from?: Point; to?: Point; startsAt?: number };
  kind?: string;
  x?: number;
  y?: number;
  length?: number;
  width?: number;
  sitStartedAt?: number;
  mealAtTable?: boolean;
}

export interface Actor extends Point {
  id: string;
  /** What sort of enemy or townsman it is; players have none. */
  kind?: string;
  mapId?: string;
  channel?: number;
  name?: string;
  level?: number;
  hp?: number;
  maxHp?: number;
  dead?: boolean;
  facing?: number;
  walking?: boolean;
  speed?: number;
  motionPath?: Point[];
  action?: ActorAction | null;
  skinId?: string;
  renderScale?: number;
  roleEffects?: RoleEffect[];
}

export interface RoleEffect {
  id?: string;
  type?: string;
  skillId?: string;
  name?: string;
  until: number;
  charges?: number;
  remaining?: number;
  amount?: number;
}

export interface Resting {
  phase: string;
  startedAt: number;
  until?: number;
  bed?: { index?: number; cx?: number; cy?: number };
  emote?: string;
}

export interface Training {
  phase: string;
  active?: boolean;
  exercise?: string;
  slot?: number;
  reservedAt?: number;
  startedAt?: number;
  arrivedAt?: number;
  until?: number;
  continuous?: boolean;
  cycles?: number;
}

export interface VehicleState {
  owned?: boolean;
  miniOwned?: boolean;
  premiumAvailable?: boolean;
  preferredId?: string;
  active?: boolean;
  activeId?: string | null;
  mountEndsAt?: number;
  dismountStartedAt?: number;
  dismountEndsAt?: number;
  dismountFromId?: string;
  taxi?: boolean;
  phase?: string;
  driverId?: string;
  phaseStartedAt?: number;
  phaseEndsAt?: number;
  /** Batteries in the scooter and in the premium car, and on the garage's chargers. */
  batteryId?: string | null;
  premiumBatteryId?: string | null;
  charging?: BatteryCharge[];
  /** Batteries in the bag; the installed ones stay there. */
  batteries?: ItemUnit[];
  /** Tiles left in the standing scooter, and when its charge at the garage ends. */
  miniRemaining?: number;
  miniChargeEndsAt?: number;
  /** Parts on the assembly table, and what the player still has of the parts that the garage asks for. */
  assembly?: Record<string, number>;
  assemblyAvailable?: Record<string, number>;
  miniMaterialsAvailable?: Record<string, number>;
  chargeMaterialsAvailable?: Record<string, number>;
  /** What the garage still sells today, by battery. */
  shop?: { remaining?: Record<string, number> };
  /** Under the scooter's seat. */
  cargo?: ItemUnit[][];
  /** Open charging slots. */
  slots?: number;
}

/** Somebody at the pond, in server time. */
export interface FishingSession {
  /** The next cast follows by itself. */
  auto?: boolean;
  /** "waiting" for a bite, "reeling" it in, or "done". */
  phase?: string;
  countdownSeconds?: number;
  /** How far the fish has been reeled in, of 100. */
  progress?: number;
  speed?: number;
  lastPull?: number;
  updatedAt?: number;
  finishedAt?: number;
  /** What came of the last cast, in words, and the fish if there was one. */
  result?: string;
  catchType?: string;
}

export interface BatteryCharge {
  slot?: number;
  item?: ItemUnit;
  itemId?: string;
  batteryId?: string;
  startAt?: number;
  endAt?: number;
}

/** Another player, or oneself as others see one. */
export interface PlayerActor extends Actor, Looks {
  online?: boolean;
  /** When they last came to a place at once, without a way there. */
  lastWarp?: number;
  sprinting?: boolean;
  afk?: boolean;
  resting?: Resting | null;
  training?: Training | null;
  vehicle?: VehicleState;
  fishing?: FishingSession | null;
  restaurantMeal?: { phase: string; until?: number; menu?: string } | null;
  groupName?: string;
  warpProtected?: boolean;
}

export interface EnemyActor extends Actor {
  kind: string;
  bossId?: string;
  miniBoss?: boolean;
  dungeonBoss?: boolean;
  combat?: EnemyCombat;
  attackRange?: number;
  tacticalStaggerUntil?: number;

  /** Made by an administrator, who is named, to try something. */
  adminSpawn?: boolean;
  adminOwner?: string;
  /** The run, the rescue or the work at the crane that it came for. */
  dungeonRun?: string;
  radioRescueRun?: string;
  expansionCommunityWave?: boolean;
}

export interface CitizenActor extends Actor {
  role?: string;
  age?: number;
  label?: string;
  roaming?: boolean;
}

export interface PetActor extends Actor {
  owner: string;
  type: string;
}

/** Live state of a guard or defender, laid over its authored record. */
export interface GuardRow extends Partial<Actor> {
  id: string;
}

/** A pile that lies on the ground. */
export interface Drop extends Point {
  id: string;
  mapId?: string;
  label?: string;
  kind?: string;
  visual?: string;
  items?: unknown[];
  canLoot?: boolean;
  yours?: boolean;
}
