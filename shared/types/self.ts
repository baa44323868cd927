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

/** The conversation or counter that is open for the player; a new `revision` means a new one. */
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

/** The player's inputs that the server has applied. */
export interface MovementState {
  session?: string | null;
  /** Number of the last applied input. */
  seq?: number;
  keys?: { x: number; y: number; until: number } | null;
  speed?: number;
  approachTarget?: string | null;
}

/** How a short message looks: `bad` and `danger` stand out, `quest` is news of the journey through the districts. */
export type MessageKind = 'info' | 'good' | 'quest' | 'bad' | 'danger';

export interface PlayerMessage {
  id: string;
  at: number;
  text: string;
  kind?: MessageKind;
  /** Texts for picked-up items, one each. */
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
  /** Set on what stands still while the player is away: how long it lasts in the city. */
  onlineRemainingMs?: number;
  /** Kind of wound or weakness. */
  kind?: string;
  /** Health lost at each interval, and how many intervals are left. */
  damage?: number;
  interval?: number;
  remaining?: number;
}

/** Masteries; their values are XP. */
export type SkillName =
  'combat' | 'medical' | 'fitness' | 'crafting' | 'scavenging' | 'fishing' | 'dodge' | 'toughness';
export type Skills = Partial<Record<SkillName, number>>;

/** Counters for one day in Bangkok; on any other day they count as 0. */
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

/** What a pet picks up; gold has its own setting. */
export interface PetFilterSettings {
  category?: string;
  /** Lowest rarity that is picked up. */
  grade?: string;
  collectGold?: boolean;
  /** Item types to pick up or to leave, kept even while the list is switched off. */
  itemTypes?: string[] | null;
  itemFilterEnabled?: boolean;
  itemFilterMode?: string;
}

/** Remaining daily and monthly allowances. The server may also compute them itself. */
export interface Rations {
  pharmacyAllowance: ReturnType<typeof pharmacyAllowance>;
  workshopSupplierAllowance: WorkshopSupplierAllowance;
  cashShopAllowance: CashShopAllowance;
  nameChangeAllowance: NameChangeAllowance;
  groupAppearanceAllowance: ReturnType<typeof groupAppearanceAllowance>;
}

/** The player's own record. Fields that only single panels need are optional. */
export interface SelfState extends PlayerActor, Partial<Figures>, Partial<Rations> {
  name: string;
  mapId: string;
  channel: number;
  movement: MovementState;
  path?: Point[];
  spawn?: Position;

  introPending?: boolean;
  /** Whether the player's page is still opening the place. */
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
  /** Result of the last enhancement. */
  lastEnhancement?: { at: number; success: boolean };
  /** The item being eaten, drunk or applied. */
  pendingConsumable?: { itemId: string; until: number } | null;
  /** The chosen medicine for each quick-use button. */
  quickMedicineTypes?: Record<string, string>;
  /** Set while the player rides a lift. */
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
  /** Version of the progress rules that the record has been converted to. */
  progressionVersion?: number;
  buffs?: Buff[];
  premium?: boolean;
  premiumUntil?: number;
  supporter?: boolean;
  supporterUntil?: number;
  salesTaxRemainder?: number;

  /** Bottles drunk today, by drink. */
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

  /** Adopted pets, and the two that are called. */
  pets?: string[];
  pet?: string | null;
  petSupport?: string | null;
  petRecords?: Record<string, { xp?: number }>;
  petTraces?: Record<string, number>;
  petBossKills?: Record<string, number>;
  petFilters?: Record<string, PetFilterSettings>;

  friendChatUnread?: number;
  /** Received friend requests, and sent ones. */
  friendRequests?: readonly Person[];
  friendSent?: readonly Person[];
  friends?: readonly FriendRecord[];
  friendMessages?: readonly PrivateMessage[];
  group?: GroupRecord | null;
  /** Invitations to groups, and groups that the player has applied to. */
  invites?: readonly Person[];
  groupDirectory?: readonly Person[];
  groupApplications?: readonly GroupApplication[];
  ownedAuras?: readonly string[];
  creator?: CreatorView;
  fortune?: FortuneView;
  /** Sent only in the canal district: quests there, and whether the player has a place in the ring. */
  canal77?: { quests: CanalQuestRow[]; participant: boolean };
  dungeon?: DungeonView;
  survivorRole?: SurvivorRoleRecord | null;
  survivorRoles?: SurvivorRolesView;
  survivorBuild?: RoleBuildView;
  survivorProgress?: SurvivorProgressView;
  radioRescue?: RadioRescueView;
  weaponSkills?: TechniqueView;
  /** The effect of the weapon in hand, and the time for a counterblow after avoiding a blow. */
  combatTactics?: { opening?: { until: number } | null; weapon?: { name: string; description: string } | null };
  lootWindow?: { id: string; label: string; items: ItemUnit[]; coins?: number } | null;
}
