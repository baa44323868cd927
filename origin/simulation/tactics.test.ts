/*
 * Checks what weapons and movement add to a plain blow: a stagger or push on the third blow, a
 * short gain in speed, and a stronger answer to an attack that missed. One test also covers a kill
 * that belongs to a guard. Each test builds its own trial through `duel`, then mixes `blow`, which
 * strikes at once, with `pass`, which lets simulated time run. The random source is fixed at 0.5,
 * so damages can be compared exactly.
 */
import { expect, test } from 'vitest';
import { startTrial } from '../trial.ts';
import { mint, receive, wear } from './bag.ts';
import { strike } from './fight.ts';
import { pilesOf } from './piles.ts';
import { placeOf } from './places.ts';
import { tacticsView } from './tactics.ts';
import { warp } from './travel.ts';

/** Faces one walker alone on the open street, with that weapon in hand. */
function duel(type?: string) {
  const trial = startTrial(() => 0.5);
  const { game, player, pass } = trial;
  warp(game, player, { mapId: 'street', x: 20, y: 7.5 });
  const place = placeOf(game, player.self);
  const foe = place.enemies.find(({ body }) => body.kind === 'walker')!;
  place.enemies = [foe];
  // With a million health the walker survives the whole test, and the health it loses is the full
  // damage of a blow.
  Object.assign(foe.body, { x: 21, y: 7.5, hp: 1e6, maxHp: 1e6 });
  player.immortal = true;
  if (type) {
    const weapon = mint(game, type);
    receive(player.self, [weapon]);
    wear(player, { weapon: weapon.id });
  }
  pass(100);
  const blow = (): number => {
    // Clears the cooldown, so that blows can follow each other without any time passing.
    player.self.attackReadyAt = 0;
    const before = foe.body.hp;
    strike(game, place, player, foe);
    return before - foe.body.hp;
  };
  return { ...trial, foe, blow };
}

test.each([
  ['crowbar', true, false],
  ['weapon-cargoPike', false, true],
  ['kitchenKnife', false, false],
])('the third blow with %s staggers: %s, pushes: %s', (type, staggers, pushes) => {
  const { foe, blow } = duel(type);
  const moves = [1, 2, 3, 4, 5, 6].map(() => {
    const { x } = foe.body;
    // Removes an earlier stagger, so that one seen below must come from this blow.
    Object.assign(foe.body, { action: null });
    blow();
    return [foe.body.action?.type === 'stagger', foe.body.x > x];
  });
  const calm = [false, false];
  // It resists both for a while after the first time.
  expect(moves).toEqual([calm, calm, [staggers, pushes], calm, calm, calm]);
});

test('what a guard hurts most leaves nothing for the player who helped', () => {
  const { game, player, foe, blow, pass } = duel('crowbar');
  const place = placeOf(game, player.self);
  place.guards = [{ id: 'guard', mapId: 'street', x: 21, y: 7.5, hp: 1, maxHp: 1, facing: 0 }];
  Object.assign(foe.body, { hp: 150, maxHp: 150 });
  blow();
  expect(pass(3000, () => foe.returnsAt > 0)).toBe(true);
  expect(pilesOf(game)).toEqual([]);
});

test('a light weapon quickens its wielder for a moment', () => {
  const { player, pass, blow } = duel('kitchenKnife');
  const pace = player.self.speedMultiplier;
  blow();
  pass(100);
  expect(player.self.speedMultiplier).toBeCloseTo(pace * 1.06);
  pass(1300);
  expect(player.self.speedMultiplier).toBe(pace);
});

test('who walks out of a blow strikes back harder, once', () => {
  const { game, player, foe, blow, pass } = duel();
  player.immortal = false;
  player.self.warpProtected = false;
  player.self.damage = 100;
  const usual = blow();
  foe.prey = { id: player.id, x: 20, y: 7.5, seenAt: game.time };
  // The attack lands now but reaches only 0.1, while the player stands a whole tile away, so it
  // has to miss.
  foe.body.action = { type: 'attack', at: game.time, strikeAt: game.time, until: game.time, range: 0.1, facing: 0 };
  pass(100);
  expect(tacticsView(player, game.time).opening).toEqual({ until: game.time + 1800 });
  // The ticks in between may have figured the damage anew; both sides of the comparison need the
  // same base.
  player.self.damage = 100;
  expect([blow(), blow()]).toEqual([Math.round(usual * 1.1), usual]);
});
