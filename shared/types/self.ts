import type { pharmacyAllowance } from '../body/pharmacy.ts';
import type { StoneCounter, WorkshopSupplierAllowance } from '../crafting/workshop-supplier.ts';
import type { CanalQuestRow } from '../districts/canal77-people.ts';
import type { DungeonView } from '../dungeon/dungeon-view.ts';
import type { CashShopAllowance } from '../economy/cash-shop.ts';
import type { groupAppearanceAllowance } from '../people/group-appearance.ts';
import type { NameChangeAllowance } from '../people/name-change.ts';
import type { CreatorView } from '../progress/content-creator.ts';
import type { DailyLoginView } from '../progress/daily-login.ts';
import type { LoginRewardView } from '../progress/login-rewards.ts';
import type { FortuneView } from '../town/fortune.ts';
import type { PlayerActor } from './actors.ts';
import type {
  RoleBuildView,
  SurvivorProgressView,
  SurvivorRoleRecord,
  SurvivorRolesView,
  TechniqueView,
} from './careers.ts';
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
  /** What sort of wound or weakness it is. */
  kind?: string;
  /** A wound takes so much health at each interval, and so many times more. */
  damage?: number;
  interval?: number;
  remaining?: number;
}

/** Mastery, in XP. */
export type SkillName =
  'combat' | 'medical' | 'fitness' | 'crafting' | 'scavenging' | 'fishing' | 'dodge' | 'toughness';
export type Skills = Partial<Record<SkillName, number>>;

/** Counters of one day in Bangkok; on any other day they read as nothing used. */
export type DailyRecord<Counter extends string = 'used'> = { day?: number } & Partial<Record<Counter, number>>;

export interface EnergyDaily {
  day?: number;
  used?: Record<string, number>;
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

/** What is left of today's or this month's rations. The server may count them itself. */
export interface Rations {
  pharmacyAllowance: ReturnType<typeof pharmacyAllowance>;
  workshopSupplierAllowance: WorkshopSupplierAllowance;
  cashShopAllowance: CashShopAllowance;
  nameChangeAllowance: NameChangeAllowance;
  groupAppearanceAllowance: ReturnType<typeof groupAppearanceAllowance>;
}

/** The player's own record. Whatever a panel needs besides is optional and described where it is shown. */
export interface SelfState extends PlayerActor, Partial<Figures>, Partial<Rations> {
  name: string;
  mapId: string;
  channel: number;
  movement: MovementState;
  path?: Point[];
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
  /** Whether the last piece was enhanced. */
  lastEnhancement?: { at: number; success: boolean };
  /** What is being eaten, drunk or put on. */
  pendingConsumable?: { itemId: string; until: number } | null;
  /** The medicine chosen for each quick slot. */
  quickMedicineTypes?: Record<string, string>;
  /** On the way between two floors. */
  liftTravel?: { from: string; to: string; until: number };
  mealReadyAt?: number;
  freeMealReadyAt?: number;
  deadUntil?: number;
  deathPosition?: DeathRecord | null;

  messages?: PlayerMessage[];
  interaction?: Interaction | null;
  quest?: QuestProgress;
  skills?: Skills;
  combatXpOffset?: number;
  /** Which rules of progress the record has been brought to. */
  progressionVersion?: number;
  buffs?: Buff[];
  premium?: boolean;
  premiumUntil?: number;
  supporter?: boolean;
  supporterUntil?: number;
  salesTaxRemainder?: number;

  /** Bottles by drink. */
  energyDaily?: EnergyDaily | null;
  pharmacyDaily?: DailyRecord | null;
  workshopSupplierDaily?: DailyRecord<'used' | StoneCounter> | null;
  garageBatteryDaily?: DailyRecord<string> | null;
  cashShopDaily?: DailyRecord<'used' | 'wardUsed'> | null;
  sakuraExchangeDaily?: DailyRecord | null;
  dailyLoginRewards?: DailyLoginView;
  loginRewards?: LoginRewardView;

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
  fortune?: FortuneView;
  /** Told in the quarter by the canal alone: its people's quests, and whether the player has a place in the ring. */
  canal77?: { quests: CanalQuestRow[]; participant: boolean };
  dungeon?: DungeonView;
  survivorRole?: SurvivorRoleRecord | null;
  survivorRoles?: SurvivorRolesView;
  survivorBuild?: RoleBuildView;
  survivorProgress?: SurvivorProgressView;
  radioRescue?: RadioRescueView;
  weaponSkills?: TechniqueView;
  /** What the weapon in hand is good at, and the chance to strike back that a dodged blow has opened. */
  combatTactics?: { opening?: { until: number } | null; weapon?: { name: string; description: string } | null };
  lootWindow?: { id: string; label: string; items: ItemUnit[]; coins?: number } | null;
}
