import { COURAGE_DUMMY, COURAGE_UNCLE } from '../../../shared/story/courage-yard.ts';
import { citizenDefinition } from '../../../shared/town/citizens.ts';
import type { Interaction } from '../../../shared/types/self.ts';
import type { Position, WorldObject } from '../../../shared/types/world.ts';
import { distance, sameMap } from '../../../shared/world/world.ts';
import { settle } from '../town/activities.ts';
import { lookInto } from '../town/canal.ts';
import { readyToStrike, strikesSoon, swing } from '../fighting/fight.ts';
import { type Errand, type Game, type Player } from '../game.ts';
import { whyLeft } from '../garage/cargo.ts';
import { lootView, mayTake, pileHere, take } from '../goods/piles.ts';
import { objectHere, placeOf } from '../places.ts';
import { creditQuests, searchSupplies } from '../town/quest-progress.ts';
import { hearsFighter } from '../fighting/ring.ts';
import { talkAtPort } from './road.ts';
import { routeWithin } from './steps.ts';
import { happen, sound, tell } from '../tell.ts';
import { pass } from './travel.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** Reach on arrival; a little more than a walk's goal, as steps are rounded and townspeople walk on. */
const ARM = 2.1;
/** To punch the man on the post, the player must stand closer than for talking, or the blow would miss the picture. */
const FIST = 1.2;

/** Whether the player stands where they punch him; steps are rounded. */
export const isBesideDummy = (self: Position): boolean =>
  sameMap(self, COURAGE_DUMMY) && distance(self, COURAGE_DUMMY) <= FIST + 0.1;

/** Where the person, object or pile with this id is now. */
export function whereabouts(game: Game, player: Player, id: unknown): Position | undefined {
  const citizen = placeOf(game, player.self).citizens.find(({ body }) => body.id === id);
  return citizen?.body ?? objectHere(player, id) ?? pileHere(game, player, id);
}

/** Sends a player to a target, to use it on arrival. */
export function goTo(player: Player, errand: Errand & { target: string }, there: Position): void {
  const { self } = player;
  self.movement.keys = null;
  self.path = routeWithin(self, there, errand.target === COURAGE_DUMMY.id ? FIST : undefined);
  player.errand = errand;
}

/** The player has arrived: acts on the target, or follows a person who has walked on. */
export function arrive(game: Game, player: Player): void {
  const { self } = player;
  const errand = player.errand!;
  if (errand.to !== 'use' && errand.to !== 'loot') {
    player.errand = null;
    return settle(game, player, errand.to);
  }
  const there = whereabouts(game, player, errand.target);
  const near = there && (distance(there, self) <= ARM || hearsFighter(game, player, errand.target));
  if (there && !near) self.path = routeWithin(self, there);
  if (self.path.length) return;
  player.errand = null;
  if (!near) return;
  const object = objectHere(player, errand.target);
  if (object) use(game, player, object);
  else open(game, player, errand.target, errand.to === 'use' || errand.all);
}

/** Takes the whole pile, or shows it so that the player may choose. */
function open(game: Game, player: Player, id: string, whole: boolean): void {
  const { self } = player;
  const pile = pileHere(game, player, id);
  if (!pile) return;
  if (!mayTake(pile, player, game.time)) return tell(game, player, 'ของกองนี้ยังเป็นสิทธิ์ของผู้เล่นอื่น', 'danger');
  if (whole) {
    if (!take(game, player, pile, pile.items, true)) tell(game, player, whyLeft(player, pile.items), 'danger');
    return;
  }
  self.lootWindow = lootView(pile);
  talkTo(player, { id, kind: 'loot' });
}

/** Kinds of interactions by object, where the pages' name differs from the object's kind. */
const INTERACTION_KINDS: Readonly<Record<string, string>> = {
  medic: 'quest',
  'courage-uncle': 'courage',
  'canal77-npc': 'canal77',
};

function use(game: Game, player: Player, object: WorldObject): void {
  const { self } = player;
  const { id, service, label } = object;
  if (object.kind === 'portal') return pass(game, player, object);
  if (id === COURAGE_DUMMY.id) return punch(game, player);
  if (object.kind === 'supply') return searchSupplies(game, player);
  lookInto(game, player, id);
  if (object.kind === 'canal77-cache') return;
  talkAtPort(game, player, id);
  if (id === COURAGE_UNCLE.id && self.introEscort) assign(self, { introEscort: false, introQuestLock: true });
  creditQuests(game, player, { did: 'talk', to: id });
  const kind = INTERACTION_KINDS[object.kind] ?? object.kind;
  talkTo(player, { id, kind, ...(service && { service }), name: label, ...greetingOf(id) });
  sound(game, player, 'dialogue');
}

function greetingOf(id: string): Partial<Interaction> | undefined {
  const citizen = citizenDefinition(id);
  if (!citizen) return undefined;
  const { label: name, role, age, greeting: text, topics } = citizen;
  return { name, role, age, text, topics: topics.map((topic) => ({ id: topic.id, label: topic.label })) };
}

export function talkTo(player: Player, interaction: Omit<Interaction, 'revision'>): void {
  player.interactions += 1;
  player.self.interaction = { ...interaction, revision: player.interactions } as Interaction;
}

/** Punches the man on the post; only bare hands count for the quest. */
function punch(game: Game, player: Player): void {
  const { self } = player;
  const unready = readyToStrike(game, player);
  if (unready) return void strikesSoon(player, unready);
  self.target = COURAGE_DUMMY.id;
  const weaponType = swing(game, player, COURAGE_DUMMY);
  const damage = Math.round(self.damage);
  const more = { source: 'player', actor: player.id, target: COURAGE_DUMMY.id, damage, weaponType };
  happen(game, 'hit', { ...COURAGE_DUMMY, channel: undefined }, more);
  if (!weaponType) creditQuests(game, player, { did: 'punch' });
}
