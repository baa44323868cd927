import type { SelfState } from '../../shared/types/self.ts';
import type { ActorAction, CitizenActor, EnemyActor, GuardRow, PlayerActor } from '../../shared/types/actors.ts';
import type { Command, CommandResult, CommandType } from '../../shared/types/commands.ts';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { ZombieMemory } from '../../shared/enemies/zombie-behavior.ts';
import type { BossSpecial, EnemyKind } from '../../shared/types/enemies.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point, Position } from '../../shared/types/world.ts';
import type { PassiveId } from '../../shared/people/group-progression.ts';
import type { FortuneReading } from '../../shared/town/fortune.ts';
import type { WarehouseRecord } from '../../shared/economy/warehouse.ts';
import type { Round } from './careers/radio/record.ts';
import type { Career, RoleDevice } from './careers/record.ts';
import type { Party } from './dungeon/party.ts';
import type { Line } from './town/fishing.ts';
import type { KeptCounters } from './counters.ts';
import type { CityRecords } from '../records.ts';
import type { Garage } from './garage/record.ts';
import type { Companion } from './pets/companion.ts';
import type { Distraction } from './fighting/prey.ts';
import type { Match } from './fighting/ring.ts';
import type { OnlineTime } from './social/rankings.ts';
import type { Titles } from './social/titles.ts';
import type { TaxiRide } from './moving/taxi.ts';

type Reckoned =
  | 'hunger'
  | 'fatigue'
  | 'infection'
  | 'coins'
  | 'diamonds'
  | 'capacity'
  | 'maxWeight'
  | 'damage'
  | 'defense'
  | 'attackCooldown'
  | 'attackRange'
  | 'speedMultiplier'
  | 'path'
  | 'skills'
  | 'facing'
  | 'buffs'
  | 'messages';

/** The player's own record, with all fields present that the rules read. */
export type Self = SelfState & Required<Pick<SelfState, Reckoned>>;

/** What the player lets the server do while Auto fights for them. */
export interface AutoSettings {
  medicine: boolean;
  hp: number;
  serum: boolean;
  infection: number;
  energy: boolean;
  fatigue: number;
  /** By map, the kinds of enemies to fight there; all kinds if null or missing. */
  targets: Record<string, readonly string[] | null>;
}

/** What a player does on arrival where they are walking to. */
export type Errand =
  { to: 'use'; target: string } | { to: 'loot'; target: string; all: boolean } | { to: 'rest' | 'eat' | 'train' };

/** One character, as the server keeps it. */
export interface Player {
  id: string;
  accountId: string;
  /** What the player's own page is told; other pages get part of it. */
  self: Self;
  /** The home town's warehouse; those of other towns follow by town. */
  warehouse: WarehouseRecord;
  cityWarehouses: Record<string, WarehouseRecord>;
  /** The moment up to which the player's steps have been computed. */
  walkedAt: number;
  /** What the player is walking to. */
  errand?: Errand | null;
  /** When the player steered into the light of a gate, unless they came or were led there, or have tried the gate. */
  inLightSince?: 'came' | 'led' | 'tried' | number;
  /** Since when they have steered for the wall behind that light, and when they last did. */
  leavesAt?: number;
  headedAt?: number;
  /** When they last held a direction. */
  steeredAt?: number;
  /** Where they took that direction, after standing or not, and the other one before it; it is over once they stand. */
  run?: Point & { way: Point; stood: boolean; before?: Point; isOver?: boolean };
  /** Where the player came into the map while steering, the direction that they held, and until when they may go on. */
  came?: Point & { way: Point; until?: number };
  /** Number of conversations and counters so far, so that a page can tell a new one from the last. */
  interactions: number;
  channelChangedAt: number;
  /** Health kept aside while hunger, fatigue or missing gear lower the maximum; it returns when the maximum rises. */
  heldHealth: number;
  /** How long the player is protected at most while their page opens. */
  protectedUntil: number;
  /** Since when no page has shown the player the place; their time stands still meanwhile. */
  awaySince?: number;
  /** What the player takes as soon as they have taken what they are taking. */
  consumesNext?: string;
  /** When a blow falls that was asked for a little early. */
  strikesAt?: number;
  /** The target if the player chose it themselves. */
  chosen?: string | null;
  /** When the player last pressed to attack, if the target was out of reach. */
  pickedAt?: number;
  /** When the player last struck, or tried to. */
  foughtAt?: number;
  /** When the player last exerted themselves: fatigue recovers only a while later. */
  exertedAt: number;
  /** When the player last did something: their page sent a command, and not by itself. */
  actedAt?: number;
  /** When a page last gave a sign of life: messages after that haven't been read. */
  heardAt?: number;
  /** When a page that is being opened last asked who plays. */
  expectedAt?: number;
  /** When the player last died. */
  fellAt?: number;
  /** Shots since the gun was loaded. */
  shots: number;
  /** The reload that follows the last shot's motion. */
  reload?: ActorAction;
  /** Successive blows at one enemy, and until when a light weapon's last blow speeds the player up. */
  bout?: { target: string; blows: number; lightUntil: number };
  auto: AutoSettings & { enabled: boolean; status: string };
  /** Kills of each boss without the item that it is sure to drop in the end. */
  patience: Record<string, number>;
  /** The last fortune card that was read to the player. */
  fortune?: FortuneReading | null;
  /** An administrator who can't be hurt. */
  immortal?: boolean;
  career?: Career;
  garage?: Garage;
  taxi?: TaxiRide;
  /** Called pets, the first slot first. */
  companions?: Companion[];
  /** The fishing line in the water. */
  line?: Line;
  /** Rewards of the dungeon that are not in the bag yet. */
  spoils?: ItemUnit[];
  /** The key with which the player began the running dungeon run: it comes back if the server closes before the end. */
  usedKey?: ItemUnit;
  onlineTime?: OnlineTime;
  /** Counters from before the city's time jumped to another day, in case it jumps back. */
  kept?: readonly KeptCounters[];
  /** Rankings that don't show the player's name. */
  hiddenBoards?: readonly string[];
  /** Titles and auras that the player owns, and the ones they show. */
  titles?: Titles;
  /** When the player last chatted, and last invited somebody to trade. */
  spokeAt?: number;
  invitedAt?: number;
  /** Bonuses from the passives of the player's group. */
  groupBonuses?: Record<PassiveId, number>;
  /** Recent answers by command id, newest last: a command that is sent again gets its answer and doesn't act twice. */
  answers: [id: string, result: CommandResult][];
}

/** An enemy as pages see it, with all fields present that the rules of fighting read. */
export type Foe = EnemyActor &
  Required<Pick<EnemyActor, 'mapId' | 'name' | 'level' | 'hp' | 'maxHp' | 'facing'>> & {
    /** Whom or what it hunts, and where it last saw them. Pages are not told. */
    zombieMemory?: ZombieMemory | null;
  };

export interface Enemy {
  body: Foe;
  /** Figures of its kind at its level; `speed` is for wandering, not for hunting. */
  kind: Pick<EnemyKind, 'damage' | 'speed' | 'chance' | 'infection'>;
  special?: BossSpecial;
  home: Point;
  respawnMs: number;
  /** When it respawns; 0 while it lives, Infinity if it doesn't. */
  returnsAt: number;
  looksAt: number;
  distraction?: Distraction;
  /** The blow at a player whose page is gone, and when the enemy may strike next; both wait until they are back. */
  held?: { id: string; heldSince: number; strikesAt: number; action?: ActorAction };
  route: Point[];
  routedAt: number;
  strikesAt: number;
  specialAt: number;
  /** Players who stood where its skill will fall as it began: whoever has stepped out by then has dodged it. */
  threatened?: Set<string>;
  /** Health taken by each player, in the order of their first blows. */
  wounds: Map<string, number>;
  /** Only for a monster that was a player. */
  turned?: Turned;
  /** When an enemy that was only sent for an event disappears. */
  leavesAt?: number;
  /** Whether it drops nothing. */
  barren?: boolean;
}

/** A monster that a player has become, with what it took from them. */
export interface Turned extends Position {
  id: string;
  /** Id of that player; missing in older saves. */
  victim?: string;
  name: string;
  level: number;
  items: ItemUnit[];
  coins: number;
  until: number;
}

/** Somebody of the town who walks about on their own. */
export interface Stroller<Body extends PlayerActor | CitizenActor = PlayerActor | CitizenActor> {
  body: Body & Position;
  speed: number;
  /** Places that they visit in turn. */
  stops: readonly Point[];
  next: number;
  route: Point[];
  pauseUntil: number;
}

/** One copy (channel) of a map with everybody in it. */
export interface Place {
  key: string;
  mapId: string;
  channel: number;
  /** Players who are there now; without any, nothing moves. */
  players: Player[];
  enemies: Enemy[];
  citizens: Stroller<CitizenActor>[];
  survivors: Stroller<PlayerActor>[];
  guards: (GuardRow & Position)[];
  /** Devices that skills have placed. */
  devices?: RoleDevice[];
  /** The running radio rescue. */
  radio?: Round;
  /** The last moment at which its enemies moved. */
  livedAt?: number;
}

/** Things on the ground: loot, something dropped, or a dead player's belongings. */
export interface Pile extends Position {
  id: string;
  kind: 'loot' | 'corpse' | 'discard';
  label: string;
  items: ItemUnit[];
  coins: number;
  /** The only player who may take it until `lockedUntil`. */
  owner: string | null;
  lockedUntil: number;
  until: number;
  /** Milliseconds for which it has waited while its owner was away. */
  waited?: number;
}

/** The whole running city: plain records that only ticks and commands change. */
export interface Game {
  /** Server time of the last tick, in milliseconds. */
  time: number;
  /** The current time, which between two ticks is a little later than `time`. */
  clock: () => number;
  /** When the clock last jumped. */
  steadySince: number;
  /** Changes with every jump of the clock, since times from before and after can't be compared. */
  era: string;
  random: () => number;
  /** Players who are in the city now, by id. */
  players: Map<string, Player>;
  /** All characters, including those who are away. */
  everybody: Readonly<Record<string, Player>>;
  places: Map<string, Place>;
  /** Recent events for pages to show. */
  events: WorldEvent[];
  /** Excellent crafts that are announced to everybody. */
  crafts: NonNullable<StateSnapshot['craftAnnouncements']>;
  /** Whether all players open the road out of the port together; otherwise each does it alone. */
  sharedRoad?: boolean;
  /** Parties for the dungeon under the school. */
  parties?: Party[];
  /** The match in the ring of warehouse 77. */
  match?: Match;
  /** A scheduled restart, which everybody is told of. */
  restart?: StateSnapshot['restart'];
  /** Saved records of the whole city, by name. */
  city: CityRecords;
  /** Prefix of all ids made in this run, so that none repeats an earlier one. */
  run: string;
  count: number;
}

/** What is saved of the game, with the city's time at that moment. */
export type Lasting = Pick<Game, 'city'> & { players: Game['everybody']; time?: number };

export function createGame(
  { city, players: everybody }: Lasting,
  clock: () => number = Date.now,
  random: () => number = Math.random,
): Game {
  const time = clock();
  // The random part keeps ids apart even if the clock was set back.
  const run = `${time.toString(36)}${Math.random().toString(36).slice(2, 6)}-`;
  return {
    time,
    clock,
    steadySince: -Infinity,
    era: run,
    random,
    players: new Map(),
    everybody,
    places: new Map(),
    events: [],
    crafts: [],
    city,
    run,
    count: 0,
  };
}

/** Whether a page shows the player the city. Time stands still for all others. */
export const isAwake = ({ self }: Player): boolean => !self.opening;

export const awake = ({ players }: Game): Player[] => [...players.values()].filter(isAwake);

/** Places with a player who sees them: all others stand still. */
export const livelyPlaces = ({ places }: Game): Place[] =>
  [...places.values()].filter(({ players }) => players.some(isAwake));

/** Milliseconds for which nobody watched a place; 0 again once its enemies have moved. */
export const stoodStill = ({ time }: Game, { livedAt = Infinity }: Place, ms: number): number =>
  Math.max(0, time - ms - livedAt);

/** Expired things are hidden at once, but deleted only after an hour without a jump: the clock may have been wrong. */
const PROVED_MS = 3_600_000;
export const clockIsProved = ({ time, steadySince }: Game): boolean => time - steadySince >= PROVED_MS;

/** A unique id for units, piles, events and messages. */
export const newId = (game: Game): string => game.run + (game.count += 1).toString(36);

/** Carries out one command. The returned fields are added to the answer; a refusal has `ok: false` and a Thai text. */
export type Handler<Type extends CommandType = CommandType> = (
  game: Game,
  player: Player,
  command: Command<Type>,
) => Partial<CommandResult> | void;

/** Handlers of all commands. Each domain provides some of them. */
export type Handlers = { readonly [Type in CommandType]: Handler<Type> };

export const refuse = (error: string, more: Partial<CommandResult> = {}): CommandResult => ({
  ok: false,
  error,
  ...more,
});

/** The answer to players whose payments are being checked: they may neither buy nor spend. */
export const HELD = 'บัญชีนี้อยู่ระหว่างตรวจสอบการชำระเงิน';

export const NO_GOLD = 'ทองไม่พอ';
export const NO_DIAMONDS = 'เพชรไม่พอ';
export const BAG_FULL = 'สัมภาระเต็มหรือหนักเกินไป';
