import type { CreatorView } from '../progress/content-creator.ts';
import type { PlayerActor } from './actors.ts';
import type { SurvivorProgressView, SurvivorRoleRecord, SurvivorRolesView } from './careers.ts';
import type { Figures } from './figures.ts';
import type { Equipment, ItemUnit } from './item.ts';
import type { QuestProgress } from './quests.ts';
import type { RadioRescueView } from './radio.ts';
import type { FriendRecord, GroupApplication, GroupRecord, Person, PrivateMessage } from './social.ts';
import type { Point, Position } from './world.ts';

/** The conversation or counter that the server holds open for the player; a new revision starts it anew. */
export interface Interaction {
  id: string;
  kind: string;
  revision: number;
  service?: string;
  page?: number;
  name?: string;
  role?: string;
  age?: number;
  text?: string;
  topic?: string;
  topics?: { id: string; label: string }[];
  [extra: string]: unknown;
}

/** How far the server has followed the player's inputs. */
export interface MovementState {
  session?: string | null;
  /** The highest input applied. */
  seq?: number;
  keys?: { x: number; y: number; until: number } | null;
  speed?: number;
  approachTarget?: string | null;
}

export interface PlayerMessage {
  id: string;
  at: number;
  text: string;
  kind?: string;
  /** What was picked up, a short text each. */
  pickups?: string[];
  recovery?: unknown;
  [extra: string]: unknown;
}

export interface Buff {
  id?: string;
  type?: string;
  name?: string;
  source?: string;
  stat?: string;
  amount?: number;
  duration?: number;
  until?: number;
  /** A wound takes health again and again. */
  interval?: number;
  [extra: string]: unknown;
}

/** Counters of one day in Bangkok; on any other day they read as nothing used. */
export interface DailyRecord {
  day?: number;
  [counter: string]: unknown;
}

export interface DeathRecord extends Position {
  transformed?: boolean;
  bagRetained?: boolean;
  lostCoins?: number;
  lostEquipment?: unknown[] | number;
}

/** What one pet picks up; gold is chosen apart from everything else. */
export interface PetFilterSettings {
  category?: string;
  /** The least grade. */
  grade?: string;
  collectGold?: boolean;
  /** A list that is kept while it isn't in use; it names what to take, or what to leave. */
  itemTypes?: string[] | null;
  itemFilterEnabled?: boolean;
  itemFilterMode?: string;
}

/** The player's own record. Whatever a panel needs besides is optional and described where it is shown. */
export interface SelfState extends PlayerActor, Partial<Figures> {
  name: string;
  mapId: string;
  channel: number;
  movement: MovementState;
  path?: Point[];
  lastWarp?: number;
  spawn?: Position;

  introPending?: boolean;
  /** The city waits for the player's page to show the place. */
  opening?: boolean;
  introEscort?: boolean;
  introQuestLock?: boolean;

  hp: number;
  maxHp: number;
  level: number;
  xp?: number;
  nextXp?: number;
  hunger?: number;
  fatigue?: number;
  infection?: number;

  inventory: ItemUnit[];
  equipment: Equipment;
  coins?: number;
  activityGold?: number;
  diamonds?: number;
  wardrobe?: unknown[];
  appearanceCredits?: number;
  paymentHold?: boolean;

  target?: string | null;
  attackReadyAt?: number;
  lastAttack?: number;
  lastAttackCooldown?: number;

  serverTime?: number;
  craftReadyAt?: number;
  mealReadyAt?: number;
  freeMealReadyAt?: number;
  deadUntil?: number;
  deathPosition?: DeathRecord | null;

  messages?: PlayerMessage[];
  interaction?: Interaction | null;
  quest?: QuestProgress;
  skills?: Record<string, number>;
  combatXpOffset?: number;
  buffs?: Buff[];
  premium?: boolean;
  premiumUntil?: number;
  supporter?: boolean;
  supporterUntil?: number;
  salesTaxRemainder?: number;

  energyDaily?: DailyRecord | null;
  pharmacyDaily?: DailyRecord | null;
  workshopSupplierDaily?: DailyRecord | null;
  garageBatteryDaily?: DailyRecord | null;
  cashShopDaily?: DailyRecord | null;
  sakuraExchangeDaily?: DailyRecord | null;
  groupAppearanceMonth?: string | null;
  nameChangeMonth?: string | null;
  barberFreeUsed?: boolean;

  /** Pets adopted, and the two that are called out. */
  pets?: string[];
  pet?: string | null;
  petSupport?: string | null;
  petRecords?: Record<string, { xp?: number }>;
  petTraces?: Record<string, number>;
  petBossKills?: Record<string, number>;
  petFilters?: Record<string, PetFilterSettings>;

  friendChatUnread?: number;
  /** Who asked, and who has been asked. */
  friendRequests?: readonly Person[];
  friendSent?: readonly Person[];
  friends?: readonly FriendRecord[];
  friendMessages?: readonly PrivateMessage[];
  group?: GroupRecord | null;
  /** Groups that ask the player in, and those that the player has applied to. */
  invites?: readonly Person[];
  groupDirectory?: readonly Person[];
  groupApplications?: readonly GroupApplication[];
  ownedAuras?: readonly string[];
  creator?: CreatorView;
  fortune?: Record<string, unknown>;
  canal77?: Record<string, unknown>;
  survivorRole?: SurvivorRoleRecord | null;
  survivorRoles?: SurvivorRolesView;
  survivorProgress?: SurvivorProgressView;
  radioRescue?: RadioRescueView;
  weaponSkills?: Record<string, unknown>;
  /** What the weapon in hand is good at, and the chance to strike back that a dodged blow has opened. */
  combatTactics?: { opening?: { until: number } | null; weapon?: { name: string; description: string } | null };
  lootWindow?: { id: string; label: string; items: ItemUnit[]; coins?: number } | null;
}
