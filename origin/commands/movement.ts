import type { Command } from '../../shared/types/commands.ts';
import { KEY_LEASE_MS } from '../../shared/world/walking.ts';
import { pathfind } from '../../shared/world/world.ts';
import { standUp } from '../simulation/town/activities.ts';
import { goTo, whereabouts } from '../simulation/moving/errands.ts';
import { enemyHere, GET_OFF_FIRST, stop } from '../simulation/fighting/fight.ts';
import { refuse, type Errand, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import { placeOf } from '../simulation/places.ts';
import { walk } from '../simulation/moving/walking.ts';
import { assign } from '../../shared/kit/assign.ts';

const AXIS = new Set([-1, -0.5, 0, 0.5, 1]);
export const MOVED_ON = 'คุณย้ายพื้นที่แล้ว กรุณาลองใหม่';
/** Whoever puts the thumb down again so soon goes on as they came, unless they have leaned on a gate for a while. */
const LIFTED_MS = 800;
const LEANED_MS = 1500;
const NO_WAY = 'ไปตรงนั้นไม่ได้';

/** Walking, and what a player does with things they walk up to. */
export const movement = {
  keys: steered((game, player, { x = NaN, y = NaN }, now) => {
    if (!AXIS.has(x) || !AXIS.has(y)) return refuse(NO_WAY);
    if (x || y) takeControl(game, player);
    // While the place is being shown, the page lets go by itself, whatever the thumb does.
    else if (!player.self.opening && player.came)
      player.came.until = now > (player.leavesAt ?? now) + LEANED_MS ? now : now + LIFTED_MS;
    player.self.path = [];
    player.self.movement.keys = x || y ? { x, y, until: now + KEY_LEASE_MS } : null;
  }),

  move: steered((game, player, { x = NaN, y = NaN }) => {
    if (!Number.isFinite(x) || !Number.isFinite(y)) return refuse(NO_WAY);
    takeControl(game, player);
    player.self.path = pathfind(player.self, { x, y }, { smooth: true });
  }),

  interact: steered((game, player, { target }) => walkUpTo(game, player, { to: 'use', target: String(target) })),

  lootOpen: steered((game, player, { target }) =>
    walkUpTo(game, player, { to: 'loot', target: String(target), all: false }),
  ),

  target: steered((game, player, { target }) => {
    const { self } = player;
    player.auto.enabled = false;
    const { approachTarget } = self.movement;
    if (approachTarget && approachTarget !== target) stop(self);
    const place = placeOf(game, self);
    const known = enemyHere(place, target) ?? place.players.find(({ id }) => id === target);
    self.target = player.chosen = known ? String(target) : null;
  }),

  autoAttack: (game, player, command) =>
    command.enabled === true && player.self.vehicle?.active ? refuse(GET_OFF_FIRST) : switchAuto(game, player, command),
} satisfies Partial<Handlers>;

const switchAuto = steered<'autoAttack'>((game, player, { enabled }) => {
  const { self, auto } = player;
  if (enabled === true && self.dead) return refuse('ตอนนี้สู้ไม่ได้');
  takeControl(game, player);
  auto.enabled = enabled === true;
  auto.status = auto.enabled ? 'searching' : 'off';
  return { serverTime: game.time };
});

/** The player steers by hand: whatever the server did for them, such as Auto or a walk, ends. */
function takeControl(game: Game, player: Player): void {
  const { self } = player;
  player.auto.enabled = false;
  self.movement.keys = self.movement.approachTarget = null;
  self.path = [];
  standUp(game, player);
}

function walkUpTo(game: Game, player: Player, errand: Errand & { target: string }): ReturnType<Handler> {
  const there = whereabouts(game, player, errand.target);
  if (!there) return refuse(NO_WAY);
  takeControl(game, player);
  goTo(player, errand, there);
}

type Steered = 'keys' | 'move' | 'interact' | 'lootOpen' | 'target' | 'autoAttack';

type Steer<Type extends Steered> = (
  game: Game,
  player: Player,
  command: Command<Type>,
  now: number,
) => ReturnType<Handler>;

/**
 * Wraps a movement that the page has already begun on its own screen. It is applied as of now, once, and never after a
 * newer one; the answer says where the server has the player.
 */
function steered<Type extends Steered>(steer: Steer<Type>): Handler<Type> {
  return (game, player, command) => {
    const { self } = player;
    const { inputSession, inputSeq } = command;
    if (command.mapId !== self.mapId) return refuse(MOVED_ON);
    const now = game.clock();
    const known = self.movement.session === inputSession ? (self.movement.seq ?? 0) : 0;
    let answer: ReturnType<Handler> = undefined;
    if (inputSeq === undefined || inputSeq > known) {
      walk(game, player, now);
      if (command.mapId !== self.mapId) return refuse(MOVED_ON);
      if (!isHeld(player)) {
        player.errand = null;
        answer = steer(game, player, command, now);
        if (answer?.ok === false) return answer;
      }
      if (inputSession && inputSeq) assign(self.movement, { session: inputSession, seq: inputSeq });
    }
    const { id, mapId, x, y, lastWarp, dead, resting, movement } = self;
    return {
      ...answer,
      motion: { time: now, era: game.era, self: { id, mapId, x, y, lastWarp, dead, resting, movement } },
    };
  };
}

/** Whether the player can't steer: dead, asleep or a passenger. */
const isHeld = ({ self }: Player): boolean =>
  !!self.dead || !!self.vehicle?.taxi || (!!self.resting && self.resting.phase !== 'sitting');
