import type { Looks } from './appearance.ts';
import type { EnemyCombat } from './enemies.ts';
import type { ItemUnit } from './item.ts';
import type { Point } from './world.ts';

/** What an actor is doing, in server time. */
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
  /** The enemy that a guard strikes at. */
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
  /** Kind of enemy or NPC; players have none. */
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

/** What somebody does while they sit. */
export type Emote = 'devCoding';

export interface Resting {
  phase: string;
  startedAt: number;
  until?: number;
  bed?: { index?: number; cx?: number; cy?: number };
  emote?: Emote;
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
  /** Ids of the batteries in the scooter and the premium car; those on chargers are listed below. */
  batteryId?: string | null;
  premiumBatteryId?: string | null;
  charging?: BatteryCharge[];
  /** Batteries in the bag, installed ones included. */
  batteries?: ItemUnit[];
  /** Tiles left in the standing scooter, and when its charging ends. */
  miniRemaining?: number;
  miniChargeEndsAt?: number;
  /** Parts on the assembly table, and those that the player has. */
  assembly?: Record<string, number>;
  assemblyAvailable?: Record<string, number>;
  miniMaterialsAvailable?: Record<string, number>;
  chargeMaterialsAvailable?: Record<string, number>;
  /** Gold in the purse and the town's warehouse, for the garage's fees. */
  goldAvailable?: number;
  /** Batteries that the garage still sells to the player today. */
  shop?: { remaining?: Record<string, number> };
  /** Units under the scooter's seat. */
  cargo?: ItemUnit[][];
  /** Number of charging slots that the player has. */
  slots?: number;
}

/** A player's fishing, in server time. */
export interface FishingSession {
  /** Whether the next cast follows on its own. */
  auto?: boolean;
  /** "waiting" for a bite, "reeling" or "done". */
  phase?: string;
  countdownSeconds?: number;
  /** Progress of reeling in, up to 100. */
  progress?: number;
  speed?: number;
  lastPull?: number;
  updatedAt?: number;
  finishedAt?: number;
  /** Text about the last cast, and the caught fish if there is one. */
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

/** A player as others see them. */
export interface PlayerActor extends Actor, Looks {
  online?: boolean;
  /** When the player was last moved without walking. */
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

  /** Created by an administrator, with the administrator's id. */
  adminSpawn?: boolean;
  adminOwner?: string;
  /** The dungeon run, radio mission or crane campaign that the enemy belongs to. */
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

/** Changing fields of a guard; the fixed ones are in the world's tables. */
export interface GuardRow extends Partial<Actor> {
  id: string;
}

/** A pile on the ground. */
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
