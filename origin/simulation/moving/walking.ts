import { fatigueSpeedMultiplier } from '../../../shared/body/fatigue.ts';
import { onFootSpeed } from '../../../shared/body/sprint-rules.ts';
import { headingOf } from '../../../shared/world/collision.ts';
import { distance, moveWithCollision } from '../../../shared/world/world.ts';
import { tire } from '../bodies.ts';
import { arrive } from './errands.ts';
import { stepIntoLight } from './light.ts';
import type { Game, Player, Self } from '../game.ts';
import { drive, ridingSpeed } from '../garage/riding.ts';
import { follow, turn } from './steps.ts';

export function walkEverybody(game: Game): void {
  for (const player of game.players.values()) walk(game, player, game.time);
}

/** Players whose page doesn't show the place yet don't walk; taxis drive on. */
const waits = ({ taxi, self }: Player): boolean => !!self.opening && !taxi;

const staysPut = ({ dead, resting, training }: Self): boolean =>
  !!dead || (!!resting && resting.phase !== 'walking') || training?.phase === 'exercising';

/** Moves a player up to a moment, by the direction they hold or along their route. */
export function walk(game: Game, player: Player, until: number): void {
  const { self } = player;
  const { movement } = self;
  const ms = Math.max(0, until - player.walkedAt);
  const riding = ridingSpeed(player, until);
  const speed = riding ?? onFootSpeed(self) * self.speedMultiplier * fatigueSpeedMultiplier(self.fatigue);
  const from = { x: self.x, y: self.y };
  const { keys } = movement;
  if (staysPut(self)) {
    movement.keys = null;
    self.path = [];
  } else if (waits(player)) {
    movement.keys = null;
  } else if (keys) {
    const held = Math.min(ms, keys.until - player.walkedAt);
    if (held > 0) {
      const step = (speed * held) / 1000 / Math.hypot(keys.x, keys.y);
      moveWithCollision(self, keys.x * step, keys.y * step);
    }
    if (keys.until <= until) movement.keys = null;
  } else if (self.path.length) {
    self.path = follow(self, self.path, (speed * ms) / 1000);
  }
  player.walkedAt = until;
  turn(self, from);
  if (keys && self.walking) self.facing = headingOf(self, keys, moveWithCollision);
  movement.speed = speed;
  if (riding === undefined) tire(player, distance(self, from), ms, until);
  else drive(game, player, distance(self, from));
  if (player.errand && !waits(player) && !self.path.length && !movement.keys) arrive(game, player);
  if (!staysPut(self) && !waits(player)) stepIntoLight(game, player, keys);
}
