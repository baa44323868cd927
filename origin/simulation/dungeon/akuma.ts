import {
  bossSkillContains,
  type BossSkillShape,
  SAKURA_BOSS_SKILLS,
} from '../../../shared/dungeon/sakura-boss-skills.ts';
import { SAKURA_RUN } from '../../../shared/dungeon/sakura-run.ts';
import { SAKURA_BALANCE } from '../../../shared/dungeon/samurai-dungeon.ts';
import type { ActorAction } from '../../../shared/types/actors.ts';
import { distance, moveWithCollision } from '../../../shared/world/world.ts';
import { type Enemy, type Game, newId, type Place, type Player } from '../game.ts';
import { canBeHurt, dodgeSkill, hit } from '../fighting/harm.ts';
import { enemy } from '../fighting/population.ts';
import { headingTo } from '../moving/steps.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** The swordmaster below the school. He strikes where he aimed, even if the player has left that spot. */

const { attackRange, firstSkillMs, skillEveryMs } = SAKURA_RUN.boss;
const SKILLS = Object.keys(SAKURA_BOSS_SKILLS) as (keyof typeof SAKURA_BOSS_SKILLS)[];

export const AKUMA = {
  name: 'ขุนดาบอาคุมะ',
  skinId: '',
  level: 10,
  baseLevel: 10,
  hp: SAKURA_BALANCE.bossHp,
  damage: SAKURA_BALANCE.bossDamage,
  speed: 1.2,
  chance: 0.05,
  infection: 3,
  combat: { attackRange },
};

export interface Duelist {
  enemy: Enemy;
  skills: number;
}

export function awaken(game: Game, place: Place, run: string): Duelist {
  const marks = { dungeonRun: run, dungeonBoss: true };
  const boss = enemy(newId(game), AKUMA, 'boss', place, { x: 9, y: 5 }, marks);
  assign(boss, { respawnMs: Infinity, barren: true, specialAt: game.time + firstSkillMs });
  place.enemies.push(boss);
  return { enemy: boss, skills: 0 };
}

/** The skill that he is winding up, in the form that the shared geometry takes. */
export function aimed({ enemy: { body } }: Duelist): (BossSkillShape & ActorAction) | undefined {
  return body.action?.type === 'sakuraSkill' ? (body.action as BossSkillShape & ActorAction) : undefined;
}

export function fightOn(game: Game, duelist: Duelist, prey: readonly Player[]): void {
  const { enemy: boss } = duelist;
  const skill = aimed(duelist);
  if (skill) {
    if (!skill.resolved && game.time >= skill.strikeAt!) strike(game, boss, skill, prey);
    return;
  }
  const nearest = prey
    .filter(({ self }) => !self.opening)
    .sort((a, b) => distance(a.self, boss.body) - distance(b.self, boss.body))[0];
  if (boss.body.action || !nearest || game.time < boss.specialAt) return;
  aim(game, duelist, nearest, prey);
}

/** Sets the direction of the blow: he doesn't turn after players. */
function aim(game: Game, duelist: Duelist, { self }: Player, prey: readonly Player[]): void {
  const { body } = duelist.enemy;
  const kind = SKILLS[duelist.skills % SKILLS.length]!;
  const { windup, recovery, name, length, width } = SAKURA_BOSS_SKILLS[kind];
  duelist.skills += 1;
  duelist.enemy.specialAt = game.time + skillEveryMs;
  const facing = headingTo(body, self);
  const strikeAt = game.time + windup;
  const time = { at: game.time, strikeAt, until: strikeAt + recovery };
  const { x, y } = body;
  assign(body, { walking: false, facing });
  const skill = { kind, name, x, y, facing, length, width, resolved: false };
  body.action = { type: 'sakuraSkill', ...time, ...skill };
  duelist.enemy.threatened = new Set(prey.filter((one) => bossSkillContains(skill, one.self)).map(({ id }) => id));
}

function strike(game: Game, boss: Enemy, skill: BossSkillShape & ActorAction, prey: readonly Player[]): void {
  const { body } = boss;
  const kind = skill.kind as keyof typeof SAKURA_BOSS_SKILLS;
  if (kind === 'dash') {
    moveWithCollision(body, Math.cos(skill.facing) * skill.length, Math.sin(skill.facing) * skill.length);
    skill.length = distance(skill, body);
  }
  assign(skill, { resolved: true, impactAt: game.time });
  for (const player of prey) {
    if (!canBeHurt(player) || !bossSkillContains(skill, player.self)) continue;
    boss.threatened?.delete(player.id);
    hit(game, player, boss, `${body.id}:${skill.at}`, SAKURA_BOSS_SKILLS[kind].damage, { skill: `sakura-${kind}` });
  }
  dodgeSkill(game, prey, boss, SAKURA_BOSS_SKILLS[kind].damage);
}
