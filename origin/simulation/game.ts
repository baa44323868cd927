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

/** A player's own record with everything in it that the rules reckon with. */
export type Self = SelfState & Required<Pick<SelfState, Reckoned>>;

/** What the player lets the server do while Auto fights for them. */
export interface AutoSettings {
  medicine: boolean;
  hp: number;
  serum: boolean;
  infection: number;
  energy: boolean;
  fatigue: number;
  /** Map → the kinds to fight there; all of them where nothing was chosen. */
  targets: Record<string, readonly string[] | null>;
}

/** What somebody walks up to, and does on arrival. */
export type Errand =
  { to: 'use'; target: string } | { to: 'loot'; target: string; all: boolean } | { to: 'rest' | 'eat' | 'train' };

/** One character, as the server keeps it. */
export interface Player {
  id: string;
  accountId: string;
  /** All that its own page is told; others see part of it. */
  self: Self;
  /** One warehouse a storage town: the home town's, and the others by their town. */
  warehouse: WarehouseRecord;
  cityWarehouses: Record<string, WarehouseRecord>;
  /** Until when this player's steps have been taken. */
  walkedAt: number;
  /** What the player is on the way to. */
  errand?: Errand | null;
  /** Counts conversations and counters, so that a page tells a new one from the last. */
  interactions: number;
  channelChangedAt: number;
  /** Health that hunger, fatigue or taken-off gear hold down; it comes back with the room for it. */
  heldHealth: number;
  /** How long the city waits at most for their page to show the place. */
  protectedUntil: number;
  /** Since when no page has shown them the place: their time stands still from there on. */
  awaySince?: number;
  /** The last effort: fatigue recovers a while after it. */
  exertedAt: number;
  /** The last command of their page. */
  actedAt?: number;
  /** When a page of theirs last gave a sign of life: what was said later, nobody has read. */
  heardAt?: number;
  /** When they last fell. */
  fellAt?: number;
  /** Shots since the gun was loaded. */
  shots: number;
  /** The motion that fills the magazine again, once the last shot's is over. */
  reload?: ActorAction;
  /** Blows in a row on one enemy, and until when a light weapon's last one makes its wielder quicker. */
  bout?: { target: string; blows: number; lightUntil: number };
  auto: AutoSettings & { enabled: boolean; status: string };
  /** Kills that earned a drop without the item that a boss is sure to leave in the end. */
  patience: Record<string, number>;
  /** The last card that was read to them. */
  fortune?: FortuneReading | null;
  /** An administrator who can't be hurt. */
  immortal?: boolean;
  career?: Career;
  garage?: Garage;
  taxi?: TaxiRide;
  /** The pets that are out, the first slot's first. */
  companions?: Companion[];
  /** Their line in the water. */
  line?: Line;
  /** What was won under the school of swords and not yet put into the bag. */
  spoils?: ItemUnit[];
  onlineTime?: OnlineTime;
  /** What was counted before the city's time last jumped to another day. */
  kept?: readonly KeptCounters[];
  /** Boards on which nobody reads their name. */
  hiddenBoards?: readonly string[];
  /** Titles and auras that are theirs, and which of them they show. */
  titles?: Titles;
  /** When they last said something in any chat, and last asked somebody to trade. */
  spokeAt?: number;
  invitedAt?: number;
  /** What their group's passives give them. */
  groupBonuses?: Record<PassiveId, number>;
  /** Answers to commands that must not act twice, by their id, newest last. */
  answers: [id: string, result: CommandResult][];
}

/** What pages see of an enemy, with all that the rules of fighting read. */
export type Foe = EnemyActor &
  Required<Pick<EnemyActor, 'mapId' | 'name' | 'level' | 'hp' | 'maxHp' | 'facing'>> & {
    /** Whom or what it hunts, and where it last saw them. Pages are not told. */
    zombieMemory?: ZombieMemory | null;
  };

export interface Enemy {
  body: Foe;
  /** Its kind's numbers at its level; `speed` is its stroll. */
  kind: Pick<EnemyKind, 'damage' | 'speed' | 'chance' | 'infection'>;
  special?: BossSpecial;
  home: Point;
  respawnMs: number;
  /** When it comes back; 0 while it lives, and never for those who came but once. */
  returnsAt: number;
  looksAt: number;
  distraction?: Distraction;
  route: Point[];
  routedAt: number;
  strikesAt: number;
  specialAt: number;
  /** Health taken by each player, in the order in which they began. */
  wounds: Map<string, number>;
  /** Set on what was a player once. */
  turned?: Turned;
  /** When those go who were never at home here. */
  leavesAt?: number;
  /** Leaves nothing behind when it falls. */
  barren?: boolean;
}

/** A monster that was a player, with what it took from them. */
export interface Turned extends Position {
  id: string;
  /** Who it was, as long as the saved record tells. */
  victim?: string;
  name: string;
  level: number;
  items: ItemUnit[];
  coins: number;
  until: number;
}

/** Somebody who walks about the town on their own. */
export interface Stroller<Body extends PlayerActor | CitizenActor = PlayerActor | CitizenActor> {
  body: Body & Position;
  speed: number;
  /** Where they go in turn. */
  stops: readonly Point[];
  next: number;
  route: Point[];
  pauseUntil: number;
}

/** One copy of a map with all that lives there. */
export interface Place {
  key: string;
  mapId: string;
  channel: number;
  /** Who is there now; nothing moves where nobody is. */
  players: Player[];
  enemies: Enemy[];
  citizens: Stroller<CitizenActor>[];
  survivors: Stroller<PlayerActor>[];
  guards: (GuardRow & Position)[];
  /** What skills have put on the ground. */
  devices?: RoleDevice[];
  /** The radio rescue that goes on there. */
  radio?: Round;
  /** Until when its enemies have lived. */
  livedAt?: number;
}

/** A pile on the ground: what an enemy left, what somebody threw away, or a dead player's things. */
export interface Pile extends Position {
  id: string;
  kind: 'loot' | 'corpse' | 'discard';
  label: string;
  items: ItemUnit[];
  coins: number;
  /** Until `lockedUntil` it is this player's alone. */
  owner: string | null;
  lockedUntil: number;
  until: number;
  /** Milliseconds that it has waited for its owner to come back. */
  waited?: number;
}

/** The city at one moment: plain records, changed by ticks and commands alone. */
export interface Game {
  /** Server time of the last tick, in milliseconds. */
  time: number;
  /** The time right now, which between two ticks is a little later. */
  clock: () => number;
  /** Since when the clock has gone without a jump. */
  steadySince: number;
  /** Another one after each jump: times of two eras don't compare. */
  era: string;
  random: () => number;
  /** Those who are in the city now, by id. */
  players: Map<string, Player>;
  /** All characters, also those who are away. */
  everybody: Readonly<Record<string, Player>>;
  places: Map<string, Place>;
  /** What happened lately, for pages to show. */
  events: WorldEvent[];
  /** Great works of the crafters, for everybody to hear of. */
  crafts: NonNullable<StateSnapshot['craftAnnouncements']>;
  /** Whether the whole city opens the road out of the port together; otherwise everybody does it for themselves. */
  sharedRoad?: boolean;
  /** Who goes under the school of swords together. */
  parties?: Party[];
  /** The match in the ring of warehouse 77. */
  match?: Match;
  /** When the server closes to open anew; everybody is told. */
  restart?: StateSnapshot['restart'];
  /** Lasting records of the whole city, by the domain that keeps them. */
  city: CityRecords;
  /** Names made in this run begin with it, so that they are unlike those of earlier ones. */
  run: string;
  count: number;
}

/** What outlives the server, as far as the city itself keeps it, and the city's time when it was last kept. */
export type Lasting = Pick<Game, 'city'> & { players: Game['everybody']; time?: number };

export function createGame(
  { city, players: everybody }: Lasting,
  clock: () => number = Date.now,
  random: () => number = Math.random,
): Game {
  const time = clock();
  // A machine may live through the same hour twice.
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

/** Whether somebody's page shows them the city. For everybody else time stands still. */
export const isAwake = ({ self }: Player): boolean => !self.opening;

export const awake = ({ players }: Game): Player[] => [...players.values()].filter(isAwake);

/** The places where somebody is who sees it: all others stand still. */
export const livelyPlaces = ({ places }: Game): Place[] =>
  [...places.values()].filter(({ players }) => players.some(isAwake));

/** How long nobody has seen a place, until its enemies have had their turn again. */
export const stoodStill = ({ time }: Game, { livedAt = Infinity }: Place, ms: number): number =>
  Math.max(0, time - ms - livedAt);

/** What is over is shown so at once, and cleared away only after an hour in which the clock has proved right. */
const PROVED_MS = 3_600_000;
export const clockIsProved = ({ time, steadySince }: Game): boolean => time - steadySince >= PROVED_MS;

/** A name that nothing else has, for units, piles, events and messages. */
export const newId = (game: Game): string => game.run + (game.count += 1).toString(36);

/** Carries out one command. What it returns is added to a success; a refusal has `ok: false` and a Thai `error`. */
export type Handler<Type extends CommandType = CommandType> = (
  game: Game,
  player: Player,
  command: Command<Type>,
) => Partial<CommandResult> | void;

/** The handlers of all commands; a domain has some of them. */
export type Handlers = { readonly [Type in CommandType]: Handler<Type> };

export const refuse = (error: string, more: Partial<CommandResult> = {}): CommandResult => ({
  ok: false,
  error,
  ...more,
});

/** For whoever's payments are being looked at: they neither buy nor spend meanwhile. */
export const HELD = 'บัญชีนี้อยู่ระหว่างตรวจสอบการชำระเงิน';
