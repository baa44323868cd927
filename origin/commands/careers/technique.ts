import { WEAPON_SKILL_RULES } from '../../../shared/combat/weapon-skills.ts';
import { inReach } from '../../simulation/fighting/blow.ts';
import { careerOf } from '../../simulation/careers/career.ts';
import { AT_ONCE, techniqueOf, whyNoTechnique } from '../../simulation/careers/technique.ts';
import { AIM_RANGE, enemyHere, nearestEnemy } from '../../simulation/fighting/fight.ts';
import { refuse, type Enemy, type Handler } from '../../simulation/game.ts';
import { placeOf } from '../../simulation/places.ts';
import { headingTo } from '../../simulation/moving/steps.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** Starts the technique of the weapon in hand; its blow falls when the wind-up is over. */
export const weaponSkill: Handler<'weaponSkill'> = (game, player, { skillId, targetId }) => {
  const { self } = player;
  const career = careerOf(player);
  const skill = techniqueOf(player);
  if (!skill || skill.id !== skillId) return refuse('อาวุธที่ถือไม่มีวิชานี้');
  const now = game.clock();
  const wait = Math.max(career.readyAt[skill.id] ?? 0, career.sharedReadyAt) - now;
  if (wait > 0) return refuse(`พร้อมอีก ${Math.ceil(wait / 1000)} วินาที`, { retryAfterMs: wait });
  const place = placeOf(game, self);
  const near = ({ body }: Enemy): boolean => inReach(self, body);
  const enemy = enemyHere(place, targetId ?? self.target) ?? nearestEnemy(place, player, AIM_RANGE, near);
  const reason = whyNoTechnique(game, player, skill, enemy?.body.id);
  if (reason) return refuse(reason);
  if (!enemy) return refuse('เลือกศัตรูเป็นเป้าหมายก่อน');
  if (!near(enemy)) return refuse('เป้าหมายอยู่นอกระยะอาวุธ');

  const { cost, windupMs, cooldownMs, recoveryMultiplier } = skill;
  const recovery = WEAPON_SKILL_RULES.recoveryMs * recoveryMultiplier;
  career.focus -= cost.focus;
  self.fatigue += cost.fatigue;
  player.exertedAt = player.foughtAt = now;
  career.readyAt = { ...career.readyAt, [skill.id]: now + cooldownMs };
  career.sharedReadyAt = self.attackReadyAt = now + windupMs + recovery;
  career.swing = { skillId: skill.id, target: enemy.body.id, at: now + windupMs, x: self.x, y: self.y };
  assign(self.movement, { approachTarget: null });
  assign(self, { facing: headingTo(self, enemy.body), path: [] });
  AT_ONCE[skill.profile]?.(game, player, enemy);
  self.action = { type: 'attack', at: now, strikeAt: now + windupMs, until: now + windupMs + recovery };
  return { message: skill.name };
};
