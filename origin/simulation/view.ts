import type { Actor, CitizenActor, Drop, EnemyActor, PetActor, PlayerActor } from '../../shared/types/actors.ts';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { PackedList, WireState } from '../../shared/types/packets.ts';
import type { SelfState } from '../../shared/types/self.ts';
import type { AutoTarget, ChannelView, StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import { TRADE_RULES } from '../../shared/economy/trade.ts';
import { unpackList, withLists } from '../../shared/kit/packed-lists.ts';
import { CHANNEL_COOLDOWN_MS, hasOutdoorChannels, instanceKey } from '../../shared/world/channels.ts';
import { DUNGEON_RUN } from '../../shared/world/tables.ts';
import { areaAt } from '../../shared/world/world.ts';
import { targetKey } from './fighting/auto.ts';
import { campaignView } from './town/campaign.ts';
import { shownDevices } from './careers/devices.ts';
import { activityOf } from './careers/radio/view.ts';
import { careerViews } from './careers/views.ts';
import { RUN_TARGETS } from './dungeon/run.ts';
import { isAlive } from './fighting/fight.ts';
import type { Enemy, Game, Pile, Place, Player } from './game.ts';
import { seenVehicle } from './garage/garage.ts';
import { marketView } from './goods/market.ts';
import { mayTake, pilesOf } from './goods/piles.ts';
import { gather, placeOf } from './places.ts';
import { matchView } from './fighting/ring.ts';
import { share, shareParts } from './share.ts';
import { societyOf } from './social/live.ts';
import { chatView } from './social/talk.ts';
import { warehouseView } from './goods/storage.ts';
import { tradeViews } from './goods/trades.ts';

/** Fields of a player that everybody sees. All others are only for the player's own page. */
const PUBLIC = [
  'id',
  'name',
  'mapId',
  'channel',
  'x',
  'y',
  'facing',
  'walking',
  'level',
  'hp',
  'maxHp',
  'dead',
  'action',
  'lastWarp',
  'resting',
  'training',
  'restaurantMeal',
  'vehicle',
  'fishing',
  'sprinting',
  'afk',
  'appearance',
  'look',
  'equipmentVisuals',
  'avatar',
  'wornEquipment',
  'banner',
  'aura',
  'creatorAura',
  'supporterAura',
  'creatorTitle',
  'premiumName',
  'supporterName',
  'survivorTitle',
  'groupName',
  'clientPlatform',
  'developer',
  'roleEffects',
  'warpProtected',
  'horsePillEffect',
] as const satisfies readonly (keyof SelfState)[];

const CAREER_MS = 500;
type CareerViews = ReturnType<typeof careerViews>;

type Rows<T> = Record<string, T>;

/** What all players in a place see alike. */
interface Scene {
  players: Rows<PlayerActor>;
  enemies: PackedList<EnemyActor>;
  citizens: PackedList<CitizenActor>;
  pets: PackedList<PetActor>;
  guards: WireState['guards'];
  piles: Pile[];
  targets: AutoTarget[];
  bossTimers: WireState['bossTimers'];
}

/**
 * The state as pages see it. A view is made when it is first asked for after a change, and unchanged parts stay the
 * same objects.
 */
export class Views {
  private readonly game: Game;
  private readonly scenes = new Map<string, Scene>();
  private readonly states = new Map<string, WireState>();
  private readonly careers = new WeakMap<Player, { at: number; answers: Player['answers']; views: CareerViews }>();
  private readonly fresh = new Set<string>();

  constructor(game: Game) {
    this.game = game;
  }

  /** Marks the views as outdated. */
  refresh(): void {
    this.fresh.clear();
    gather(this.game);
    for (const id of this.states.keys()) if (!this.game.players.has(id)) this.states.delete(id);
  }

  /** The full state for one player's page. */
  of(player: Player): WireState {
    const { game } = this;
    const { id, self, auto } = player;
    const before = this.states.get(id);
    if (before && this.fresh.has(id)) return before;
    const place = placeOf(game, self);
    const scene = this.sceneOf(place);
    const { [id]: _, ...players } = scene.players;
    const { zone, label } = areaAt(self.mapId);
    const { trade, tradeHistory } = tradeViews(game, player);
    const state: WireState = {
      // An event of a command may be later than the tick: the state must not be older than its events.
      time: Math.max(game.time, game.events.at(-1)?.at ?? 0),
      era: game.era,
      self: shareParts<SelfState>(before?.self, self, this.careerOf(player), societyOf(game, player), {
        serverTime: game.time,
      }),
      players: pack(players),
      enemies: scene.enemies,
      citizens: scene.citizens,
      pets: scene.pets,
      drops: packed(
        before?.drops as PackedList<Drop> | undefined,
        scene.piles.map((pile) => lying(pile, player, game.time)),
      ),
      guards: scene.guards,
      roleDecoys: share(before?.roleDecoys, shownDevices(place)),
      radioActivity: share(before?.radioActivity, activityOf(place)),
      events: share(
        before?.events,
        game.events.filter((event) => concerns(event, place)),
      ),
      map: { zone, label },
      online: game.players.size,
      mapOnline: place.players.length,
      channel: this.channelOf(player),
      autoAttack: share(before?.autoAttack, {
        enabled: auto.enabled,
        status: auto.enabled ? auto.status : 'off',
        availableTargets: scene.targets,
      }),
      bossTimers: scene.bossTimers,
      craftAnnouncements: share(before?.craftAnnouncements, game.crafts),
      broadcastNotice: share(before?.broadcastNotice, game.city.broadcast),
      restart: share(before?.restart, game.restart),
      chat: share(before?.chat, chatView(game, player)),
      warehouse: share(before?.warehouse, warehouseView(player, game.time)),
      fight77: share(before?.fight77, matchView(game, self.mapId)),
      expansionCommunity: share(before?.expansionCommunity, campaignView(game, player)),
      market: share(before?.market, marketView(game, player)),
      trade: share(before?.trade, trade),
      tradeHistory,
      tradeRules: TRADE_RULES,
    };
    this.states.set(id, state);
    this.fresh.add(id);
    return state;
  }

  /** The player's career views: as they are long, they are cached for a moment, or until the next command. */
  private careerOf(player: Player): CareerViews {
    const { time } = this.game;
    const known = this.careers.get(player);
    if (known && known.answers === player.answers && time - known.at < CAREER_MS) return known.views;
    const views = share(known?.views, careerViews(this.game, player));
    this.careers.set(player, { at: time, answers: player.answers, views });
    return views;
  }

  private sceneOf(place: Place): Scene {
    const before = this.scenes.get(place.key);
    if (before && this.fresh.has(place.key)) return before;
    const alive = place.enemies.filter(isAlive);
    const people = [
      ...place.players.map(({ self }) => onTheWay(seen(self), self.path, self.movement.speed)),
      ...place.survivors.map(({ body, route, speed }) => onTheWay(body, route, speed)),
    ];
    const scene: Scene = {
      players: share(before?.players, byId(people)),
      enemies: packed(before?.enemies, alive.map(hunter)),
      citizens: packed(
        before?.citizens,
        place.citizens.map(({ body, route }) => onTheWay(body, route)),
      ),
      pets: packed(
        before?.pets,
        place.players.flatMap(({ companions = [] }) => companions.map(({ body }) => rounded(body))),
      ),
      guards: share(before?.guards, place.guards),
      piles: pilesOf(this.game).filter((pile) => instanceKey(pile) === place.key),
      targets: share(before?.targets, targetsOf(place)),
      bossTimers: share(before?.bossTimers, bossTimers(place.enemies)),
    };
    this.scenes.set(place.key, scene);
    this.fresh.add(place.key);
    return scene;
  }

  private channelOf({ self: { mapId, channel }, channelChangedAt }: Player): ChannelView {
    const count = (id: number): number =>
      this.game.places.get(instanceKey({ mapId, channel: id }))?.players.length ?? 0;
    return {
      selected: channel,
      shared: !hasOutdoorChannels(mapId),
      channels: [1, 2].map((id) => ({ id, count: count(id) })),
      cooldownUntil: channelChangedAt + CHANNEL_COOLDOWN_MS,
    };
  }
}

function seen(self: SelfState): PlayerActor {
  const told: Partial<Record<(typeof PUBLIC)[number], unknown>> = {};
  for (const key of PUBLIC) if (self[key] !== undefined) told[key] = self[key];
  const row = told as PlayerActor;
  row.vehicle &&= seenVehicle(row.vehicle);
  return row;
}

const lying = (pile: Pile, player: Player, now: number): Drop => ({
  id: pile.id,
  mapId: pile.mapId,
  x: pile.x,
  y: pile.y,
  label: pile.label,
  kind: pile.kind,
  visual: pile.kind === 'loot' ? 'zombie' : pile.kind,
  yours: pile.owner === player.id,
  canLoot: mayTake(pile, player, now),
});

/** Rounds others' positions to a thousandth of a tile, which is exact enough to draw. */
const rounded = <T extends { x: number; y: number; facing?: number }>(body: T): T => {
  const row = { ...body, x: thousandth(body.x), y: thousandth(body.y) };
  if (body.facing !== undefined) row.facing = thousandth(body.facing);
  return row;
};

/** Route corners that are sent: more than anybody passes in a second. */
const CORNERS = 3;

/** Adds the next part of the route, so that a page can continue the movement if updates are late. */
const onTheWay = <T extends Actor>(body: T, route: readonly Point[], speed = body.speed): T =>
  body.walking && route.length
    ? { ...rounded(body), speed, motionPath: route.slice(0, CORNERS).map(rounded) }
    : rounded(body);

/** An enemy as pages see it, without what it hunts. */
function hunter({ body, route }: Enemy): EnemyActor {
  const { zombieMemory: _, ...row } = onTheWay(body, route);
  return row;
}

const thousandth = (value: number): number => Math.round(value * 1000) / 1000;

const byId = <T extends { id: string }>(rows: readonly T[]): Rows<T> =>
  Object.fromEntries(rows.map((row) => [row.id, row]));

const pack = <T>(rows: Rows<T>): PackedList<T> => ({ rows, order: Object.keys(rows) });

const packed = <T extends { id: string }>(before: PackedList<T> | undefined, rows: readonly T[]): PackedList<T> =>
  share(before, pack(byId(rows)));

const concerns = ({ mapId, channel }: WorldEvent, place: Place): boolean =>
  mapId === undefined || instanceKey({ mapId, channel }) === place.key;

/** The kinds of enemies that Auto can be told to fight here, alive or not. */
function targetsOf({ mapId, enemies }: Place): AutoTarget[] {
  // A dungeon's enemies come in waves: all kinds are listed from the start, so that the player chooses only once.
  const expected = mapId.startsWith(DUNGEON_RUN) ? RUN_TARGETS : [];
  const targets = new Map(expected.map((target) => [target.key, { ...target }]));
  for (const enemy of enemies) {
    const { name, skinId, bossId, level } = enemy.body;
    const key = targetKey(enemy);
    const known = targets.get(key) ?? { key, name, skinId, boss: !!bossId, minLevel: level, maxLevel: level, alive: 0 };
    known.minLevel = Math.min(known.minLevel, level);
    known.maxLevel = Math.max(known.maxLevel, level);
    known.alive += isAlive(enemy) ? 1 : 0;
    targets.set(key, known);
  }
  return [...targets.values()];
}

const bossTimers = (enemies: readonly Enemy[]): NonNullable<WireState['bossTimers']> =>
  enemies
    .filter(({ body }) => body.bossId)
    .map(({ body: { bossId, name }, returnsAt }) => ({
      id: bossId!,
      name,
      alive: !returnsAt,
      ...(returnsAt && { respawnAt: returnsAt }),
    }));

/** The state with ordinary lists, as answers to commands carry it. */
export const plainState = (wire: WireState): StateSnapshot => withLists(wire, unpackList);
