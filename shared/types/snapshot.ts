import type { CraneCampaignView } from '../districts/expansion-community.ts';
import type { WarehouseEntry, WarehouseTier } from '../economy/warehouse.ts';
import type { CitizenActor, Drop, EnemyActor, GuardRow, PetActor, PlayerActor } from './actors.ts';
import type { RoleDeviceView } from './careers.ts';
import type { WorldEvent } from './events.ts';
import type { ItemUnit } from './item.ts';
import type { MarketView } from './market.ts';
import type { RadioActivity } from './radio.ts';
import type { SelfState } from './self.ts';
import type { TradeRecord, TradeRules, TradeSession } from './trade.ts';
import type { ZoneId } from './world.ts';
import type { Grade } from './item.ts';

export interface ChatMessage {
  id: string;
  at: number;
  text: string;
  sender: { id: string; name: string };
  /** For whispers. */
  recipient?: { id: string; name: string };
  /** For advertisements; in a request the price is for one unit. */
  sale?: { price: number; currency: string; intent?: string; quantity?: number };
  channel?: string;
}

export interface WarehouseView {
  townId?: string;
  available?: boolean;
  merchantAvailable?: boolean;
  items: ItemUnit[];
  coins: number;
  diamonds?: number;
  capacity?: number;
  baseCapacity?: number;
  weight?: number;
  revision: number;
  next?: WarehouseTier | null;
  history?: readonly WarehouseEntry[];
}

export interface ChannelView {
  selected: number;
  shared?: boolean;
  channels: { id: number; count: number }[];
  cooldownUntil?: number;
}

export interface Notice {
  id?: string;
  text: string;
  expiresAt: number;
}

/** A kind of enemy that Auto can be told to fight here, and how many are alive. */
export interface AutoTarget {
  key: string;
  name: string;
  skinId?: string;
  boss?: boolean;
  minLevel: number;
  maxLevel: number;
  alive: number;
}

/** The match in the ring of warehouse 77, for everybody in the hall. */
export interface Fight77 {
  id: string;
  status: 'waiting' | 'countdown' | 'active' | 'finished';
  /** The red corner first. */
  fighters: Fighter[];
  fightAt?: number;
  winner?: string;
  reason?: string;
}

export interface Fighter {
  id: string;
  name: string;
  online: boolean;
  hp: number;
  maxHp: number;
}

/** The town-building event, for one player. */
export interface CityConstruction {
  /** Number of finished levels. */
  level: number;
  progress: number;
  revision: number;
  /** Missing until the first delivery, which starts the event's time. */
  remainingMinutes?: number;
  /** Whether deliveries have ended; rewards can still be claimed. */
  expired?: boolean;
  available?: boolean;
  /** Units of the wanted material in the player's bag. */
  carried: number;
  claimedLevels: number[];
  pendingLevels: number[];
}

/** The state that one player is sent, at one moment of server time. */
export interface StateSnapshot {
  time: number;
  /** Changes when the server's clock has been set: times of different eras can't be compared. */
  era?: string;
  self: SelfState;
  players: PlayerActor[];
  enemies: EnemyActor[];
  citizens: CitizenActor[];
  pets: PetActor[];
  drops: Drop[];
  guards?: GuardRow[];
  events?: WorldEvent[];
  chat?: Readonly<Record<string, readonly ChatMessage[]>>;
  map?: { zone: ZoneId; label: string };
  online?: number;
  mapOnline?: number;
  channel?: ChannelView;
  autoAttack?: { enabled: boolean; status?: string; availableTargets?: AutoTarget[] };
  bossTimers?: { id: string; name: string; alive: boolean; respawnAt?: number }[];
  warehouse?: WarehouseView;
  market?: MarketView;
  trade?: TradeSession | null;
  tradeRules?: TradeRules;
  tradeHistory?: readonly TradeRecord[];
  craftAnnouncements?: { id: string; rarity: Grade; playerName: string; itemName: string; at: number }[];
  broadcastNotice?: Notice | null;
  /** `postponed` while the city can't be saved. */
  restart?: { restartAt: number; reason?: string; postponed?: boolean } | null;
  /** The port's crane campaign; missing if each player opens the road alone. */
  expansionCommunity?: CraneCampaignView;
  cityConstruction?: CityConstruction;
  fight77?: Fight77;
  radioActivity?: RadioActivity;
  roleDecoys?: RoleDeviceView[];

  /** Set by the page: how the state arrived, and the round-trip time. */
  networkRtt?: number;
  networkTransport?: 'stream' | 'poll';
}
