import type { MessageKind } from '../../../shared/types/self.ts';
import { creditExpansionJourney } from '../../../shared/districts/expansion-journey.ts';
import { awardSkillXp } from '../../../shared/economy/skill-xp.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { fortuneXpMultiplier } from '../../../shared/town/fortune.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import { mintMany } from '../goods/bag.ts';
import { creditCampaign } from '../town/campaign.ts';
import { creditKill } from '../careers/achievements.ts';
import { exposure } from '../careers/effects.ts';
import { practise } from '../careers/practice.ts';
import { creditThreat } from '../careers/radio/membership.ts';
import { giveBack } from './death.ts';
import { forget } from './enemies.ts';
import { gearStat } from '../figures.ts';
import type { Enemy, Game, Place, Player } from '../game.ts';
import { creditPets } from '../pets/credit.ts';
import { drop } from '../goods/piles.ts';
import { bossKey, bossReturns, turnedOf } from './population.ts';
import { creditQuests } from '../town/quest-progress.ts';
import { creditPort } from '../moving/road.ts';
import { spoilsOf, wonBy } from './spoils.ts';
import { creditGroups } from '../social/groups.ts';
import { rankKill } from '../social/rankings.ts';
import { happen, tell } from '../tell.ts';

/** Key for the damage of guards and drivers. If they do more than half of it, the kill rewards nobody. */
const POSTS = '';

/** Takes health from an enemy. Experience counts only the health that it really had. */
export function wound(
  game: Game,
  place: Place,
  enemy: Enemy,
  damage: number,
  attacker: Player | undefined,
  more: Partial<WorldEvent> = {},
): void {
  const { body, wounds } = enemy;
  damage = Math.round(damage * exposure(enemy, game.time));
  const taken = Math.min(body.hp, damage);
  body.hp -= taken;
  happen(game, 'hit', body, { target: body.id, targetKind: 'enemy', damage, ...more });
  const by = attacker?.id ?? POSTS;
  wounds.set(by, (wounds.get(by) ?? 0) + taken);
  if (attacker) {
    awardSkillXp(attacker.self, 'combat', taken * fortuneXpMultiplier(attacker, body, game.time), game.clock());
    practise(game, attacker, { kind: 'attack', amount: taken });
  }
  if (body.hp <= 0) fall(game, place, enemy, attacker);
}

function fall(game: Game, place: Place, enemy: Enemy, killer: Player | undefined): void {
  const { body } = enemy;
  const boss = !!body.bossId || body.kind === 'boss';
  happen(game, 'death', body, { target: body.id, targetKind: 'enemy', actor: killer?.id, boss });
  enemy.returnsAt = game.time + enemy.respawnMs;
  if (body.bossId) bossReturns(game)[bossKey(enemy)] = enemy.returnsAt;

  if (enemy.turned) game.city.turned = turnedOf(game).filter(({ id }) => id !== body.id);

  const fighters = byStrength(enemy);
  const hunted = (enemy.wounds.get(POSTS) ?? 0) <= body.maxHp / 2;
  // If the strongest attacker has left the city, the next one gets the spoils.
  const winner = hunted ? fighters.flatMap((id) => game.players.get(id) ?? [])[0] : undefined;
  leaveSpoils(game, enemy, winner);
  if (hunted) creditAll(game, enemy, winner);
  for (const { self } of place.players) if (self.target === body.id) self.target = null;
  forget(enemy);
}

/** Attackers by damage, most first; of two equal ones, who began first. */
const byStrength = ({ wounds }: Enemy): string[] => [...wounds].sort(([, a], [, b]) => b - a).map(([id]) => id);

function leaveSpoils(game: Game, { body, turned, barren }: Enemy, winner: Player | undefined): void {
  if (winner) winner.self.fatigue = Math.max(0, winner.self.fatigue - gearStat(winner.self, 'killFatigueRecovery'));
  if (turned) return giveBack(game, body, turned);
  if (!winner || barren) return;
  drop(game, body, {
    kind: 'loot',
    label: body.name,
    owner: winner.id,
    items: wonBy(winner, mintMany(game, spoilsOf(body, winner, game.random, game.time)), game.time),
    locked: RULES.lootLock,
    life: RULES.lootLife,
  });
}

function creditAll(game: Game, enemy: Enemy, winner: Player | undefined): void {
  rankKill(game, enemy, winner);
  creditGroups(game, enemy);
  creditCampaign(game, enemy);
  for (const [id, damage] of enemy.wounds) {
    const helper = game.players.get(id);
    if (helper && damage >= enemy.body.maxHp * RULES.questShare) credit(game, helper, enemy, damage);
  }
}

/** Credits a kill beside its experience: quests, titles, pets and the like. */
function credit(game: Game, player: Player, enemy: Enemy, damage: number): void {
  const { self } = player;
  const { body } = enemy;
  creditQuests(game, player, { did: 'kill', enemy });
  creditKill(game, player, body);
  creditThreat(game, player, body.id);
  const journal = {
    now: game.clock,
    tell: (to: Player['self'], text: string, kind: MessageKind) => say(game, to, text, kind),
  };
  creditExpansionJourney(journal, self, body, damage, RULES.questShare);
  creditPort(game, player, enemy);
  creditPets(game, player, enemy, damage);
}

const say = (game: Game, { id }: Player['self'], text: string, kind: MessageKind): void => {
  const player = game.players.get(id);
  if (player) tell(game, player, text, kind);
};
