import { RADIO_RESCUE } from '../../../shared/careers/radio-rescue.ts';
import { RULES } from '../../../shared/items/rules.ts';
import {
  SURVIVOR_ROLE_RULES,
  type BuildModifier,
  type BuildModifiers,
  type EffectOf,
  type MechanicParams,
} from '../../../shared/careers/survivor-builds.ts';
import { attackDistance } from '../../../shared/combat/combat-reach.ts';
import type { SurveyRow } from '../../../shared/types/careers.ts';
import { distance, moveWithCollision, sameMap } from '../../../shared/world/world.ts';
import { blowAgainst } from '../../simulation/fighting/blow.ts';
import { achieve } from '../../simulation/careers/achievements.ts';
import { freshWound, treat } from '../../simulation/careers/care.ts';
import { careerOf } from '../../simulation/careers/career.ts';
import {
  canBeStopped,
  grant,
  mechanicOf,
  ordinary,
  running,
  spend,
  stop,
  weaken,
} from '../../simulation/careers/effects.ts';
import { RANGES } from '../../simulation/careers/readiness.ts';
import { practise } from '../../simulation/careers/practice.ts';
import type { RunningEffect } from '../../simulation/careers/record.ts';
import { distract } from '../../simulation/fighting/enemies.ts';
import { isAlive } from '../../simulation/fighting/fight.ts';
import { newId, type Enemy, type Player } from '../../simulation/game.ts';
import { pilesOf } from '../../simulation/goods/piles.ts';
import { wound } from '../../simulation/fighting/wounds.ts';
import { beginWork } from './radio.ts';
import { chosenSupplies, dismantle, leaveInCache } from './supplies.ts';
import type { SkillDeed, SkillUse } from './skills.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** The radius of an area or a device, in tiles, with the build's bonus. */
const widened = ({ skill }: SkillUse, radius: number): number => radius * (1 + skill.modifiers.zoneRadiusPercent);

/** A skill's strength: its rank times the build's bonus for that kind of work. */
const strength = ({ skill }: SkillUse, key: BuildModifier): number =>
  skill.powerMultiplier * (1 + skill.modifiers[key]);

const enemiesNear = ({ place }: SkillUse, at: { x: number; y: number }, radius: number): Enemy[] =>
  place.enemies.filter((enemy) => isAlive(enemy) && attackDistance(at, enemy.body) <= radius);

/** Gives a player modifiers that last as long as the skill. */
function bestow(use: SkillUse, to: Player, mods: Partial<BuildModifiers>): void {
  const { skill, now } = use;
  grant(to, { name: skill.effect, until: now + skill.durationMs, mods });
}

type Charged = 'interruptCleaveWindow' | 'markedFinisherCharge' | 'fieldBuffNextDevice' | 'dashAvoidRefund';

/** Grants the charged effect of this name if the player's specialization has it. */
function charge<Id extends Charged>(
  { player, skill, now }: SkillUse,
  name: Id,
  more: (numbers: MechanicParams[Id]) => Partial<RunningEffect> = () => ({}),
): void {
  const numbers = mechanicOf(skill.mechanic, name);
  if (!numbers) return;
  const lasts: { charges: number; durationMs?: number; windowMs?: number } = numbers;
  const { charges, durationMs = skill.durationMs, windowMs = durationMs } = lasts;
  grant(player, { name, until: now + windowMs, charges, ...more(numbers) });
}

function strike(use: SkillUse, enemy: Enemy, share: number): void {
  const { game, place, player, skill } = use;
  const { damage, critical } = blowAgainst(game, player, enemy, share * skill.powerMultiplier);
  wound(game, place, enemy, damage, player, { source: 'player', actor: player.id, skill: skill.id, critical });
}

function interrupt(use: SkillUse, enemy: Enemy): void {
  const { game, player, now } = use;
  const { interruptRecoveryMs, interruptResistanceMs } = SURVIVOR_ROLE_RULES;
  stop(enemy, now, interruptRecoveryMs * strength(use, 'controlPercent'), interruptResistanceMs);
  achieve(game, player, 'controls');
  practise(game, player, { kind: 'control' });
}

/**
 * Puts a device on the ground, as strong as the build is at its kind of work. Its stock is health, blows or uses; without
 * one it works for its whole time. It lasts longer if its owner tuned gear just before.
 */
function setUp(use: SkillUse, work: 'healPercent' | 'controlPercent', radius: number, stock = Infinity): void {
  const { game, place, player, skill, now, ground } = use;
  const { id, effect, name, durationMs, mechanic } = skill;
  const tuned = spend(player, 'fieldBuffNextDevice', now)?.amount ?? 0;
  const sturdier = effect === 'barricade' && mechanicOf(mechanic, 'barricadeExtraCharge');
  place.devices = [
    ...(place.devices ?? []),
    {
      id: newId(game),
      type: effect,
      skillId: id,
      name,
      owner: player.id,
      mapId: place.mapId,
      ...ground,
      radius: widened(use, radius),
      until: now + durationMs + tuned,
      power: strength(use, work),
      mechanic: mechanic ?? undefined,
      left: (sturdier && sturdier.charges) || stock,
      pulseAt: 0,
      done: [],
    },
  ];
}

const healing =
  (amount: (patient: Player) => number): SkillDeed =>
  (use) => {
    const { game, player, friend } = use;
    const { hp, maxHp } = friend.self;
    if (hp >= maxHp) return 'ผู้รับมี HP เต็มแล้ว';
    const aftercare = mechanicOf(use.skill.mechanic, 'criticalHealHot');
    const critical = aftercare && hp <= maxHp * aftercare.threshold;
    treat(game, player, friend, Math.round(amount(friend) * strength(use, 'healPercent')));
    if (critical)
      grant(friend, {
        name: 'criticalHealHot',
        until: use.now + aftercare.durationMs,
        charges: aftercare.ticks,
        amount: aftercare.hpPerTick,
      });
    return undefined;
  };

/** The finishing blow does at most this many times an ordinary blow's damage to a boss. */
const BOSS_FINISH = 1.8;

export const DEEDS: Readonly<Record<EffectOf, SkillDeed>> = {
  interrupt: (use) => {
    // By the time of the press another one may be about to strike.
    const near = [use.enemy, ...enemiesNear(use, use.player.self, RANGES.interrupt)];
    const enemy = near.find((one) => canBeStopped(one, use.now));
    if (!enemy) return 'เป้าหมายไม่ได้ง้างท่าที่ขัดได้';
    use.enemy = enemy;
    interrupt(use, enemy);
    charge(use, 'interruptCleaveWindow');
  },
  mark: (use) => {
    weaken(use.enemy, 'mark', use.now + use.skill.durationMs, 0.1 * use.skill.powerMultiplier);
    charge(use, 'markedFinisherCharge', (numbers) => ({
      target: use.enemy.body.id,
      amount: numbers.executeThresholdBonus,
    }));
  },
  cleave: (use) => {
    const opened = spend(use.player, 'interruptCleaveWindow', use.now);
    const { radiusBonus = 0, powerPercent = 0 } =
      (opened && mechanicOf(use.skill.mechanic, 'interruptCleaveWindow')) ?? {};
    const near = enemiesNear(use, use.player.self, widened(use, 1.9) + radiusBonus);
    for (const enemy of new Set([use.enemy, ...near])) strike(use, enemy, 0.9 * (1 + powerPercent));
  },
  guardbreak: (use) => {
    strike(use, use.enemy, 0.6);
    weaken(use.enemy, 'exposed', use.now + use.skill.durationMs, 0.15 * strength(use, 'controlPercent'));
  },
  brace: (use) => {
    bestow(use, use.player, { incomingReduction: 0.25 * use.skill.powerMultiplier, speedPercent: -0.2 });
    const guard = mechanicOf(use.skill.mechanic, 'braceAllyGuard');
    if (!guard) return;
    const [weakest] = use.place.players
      .filter(
        (other) => other !== use.player && !other.self.dead && distance(other.self, use.player.self) <= guard.range,
      )
      .sort((a, b) => a.self.hp - b.self.hp);
    if (!weakest) return;
    const remaining = Math.round(guard.shieldHp * use.skill.powerMultiplier);
    grant(weakest, { name: 'braceAllyGuard', until: use.now + use.skill.durationMs, remaining });
  },
  execute: (use) => {
    const { enemy, player, now } = use;
    const { hp, maxHp } = enemy.body;
    const marked = running(player, 'markedFinisherCharge', now)?.target === enemy.body.id;
    const eased = marked ? spend(player, 'markedFinisherCharge', now)?.amount : 0;
    const threshold = RULES.lowHealth + use.skill.modifiers.executeThresholdPercent + (eased ?? 0);
    const low = hp <= maxHp * threshold;
    strike(use, enemy, !low ? 1.2 : ordinary(enemy) ? 3 : BOSS_FINISH);
  },

  heal: healing(() => 25),
  triage: healing(({ self }) => 20 + 40 * (1 - self.hp / self.maxHp)),
  stabilize: (use) => bestow(use, use.friend, { incomingReduction: 0.25 * use.skill.powerMultiplier }),
  cleanse: (use) => {
    const { game, player, friend, now } = use;
    const { self } = friend;
    const suffers = self.buffs.some(({ interval }) => interval);
    if (self.infection <= 0 && !suffers) return 'ผู้รับไม่มีเชื้อหรือสถานะให้ดูแล';
    const treated = Math.min(self.infection, 25 * use.skill.powerMultiplier);
    self.infection -= treated;
    self.buffs = self.buffs.filter(({ interval }) => !interval);
    if (friend !== player && freshWound(game, friend)) practise(game, player, { kind: 'cleanse', amount: treated });
    const immunity = mechanicOf(use.skill.mechanic, 'cleanseDotImmunity');
    if (immunity)
      grant(friend, {
        name: 'cleanseDotImmunity',
        until: now + immunity.durationMs,
        charges: immunity.charges,
        amount: immunity.dotReduction,
      });
  },
  evac: (use) => bestow(use, use.friend, { speedPercent: 0.22 * use.skill.powerMultiplier }),
  recoveryzone: (use) => setUp(use, 'healPercent', 2.2, 60),

  decoy: (use) => {
    const { decoyRadius, decoyHp } = SURVIVOR_ROLE_RULES;
    setUp(use, 'controlPercent', decoyRadius, decoyHp * strength(use, 'controlPercent'));
  },
  trap: (use) => setUp(use, 'controlPercent', 1.8),
  barricade: (use) => setUp(use, 'controlPercent', 1.6, 2),
  fieldrepair: (use) => {
    const career = careerOf(use.friend);
    bestow(use, use.friend, { incomingReduction: 0.15 * use.skill.powerMultiplier });
    if (use.friend !== use.player) career.focus = Math.min(100, career.focus + 10 * use.skill.powerMultiplier);
    charge(use, 'fieldBuffNextDevice', ({ deviceDurationMs }) => ({ amount: deviceDurationMs }));
  },
  pulse: (use) => {
    const { now, skill } = use;
    const near = enemiesNear(use, use.ground, widened(use, 2.5));
    const caught = near.filter((enemy) => canBeStopped(enemy, now) || ordinary(enemy));
    if (!caught.length) return 'ไม่มีศัตรูที่ขัดได้ในวงนี้';
    for (const enemy of caught) {
      if (canBeStopped(enemy, now)) interrupt(use, enemy);
      else weaken(enemy, 'slow', now + skill.durationMs, 1);
    }
    return undefined;
  },
  supplyzone: (use) => setUp(use, 'controlPercent', 2.2, 60),

  dash: (use) => {
    const { self } = use.player;
    const { x, y } = use.ground;
    moveWithCollision(self, x - self.x, y - self.y);
    assign(self, { path: [], lastWarp: use.now });
    charge(use, 'dashAvoidRefund', ({ focusRefundPercent }) => ({
      amount: use.skill.cost.focus * focusRefundPercent,
    }));
  },
  disengage: (use) => bestow(use, use.player, { speedPercent: 0.22 * use.skill.powerMultiplier }),
  feint: (use) => {
    const { enemy, player, skill, now } = use;
    distract(enemy, now + skill.durationMs);
    grant(player, {
      name: 'feintCounter',
      until: now + skill.durationMs,
      charges: 1,
      amount: 0.25 * skill.powerMultiplier,
    });
  },
  route: (use) => setUp(use, 'controlPercent', 2.5),
  precision: (use) =>
    grant(use.player, {
      name: 'precision',
      until: use.now + use.skill.durationMs,
      charges: 1,
      amount: 0.15 * use.skill.powerMultiplier,
    }),
  smoke: (use) => setUp(use, 'controlPercent', 2.8),

  /** Takes gear apart, or searches for a radio mission faster than by hand. */
  salvage: (use) =>
    use.fields.objective
      ? beginWork(use.game, use.player, use.fields, RADIO_RESCUE.salvageWorkMs).error
      : dismantle(use),
  survey: (use) => {
    const { game, place, player, skill, now } = use;
    const near = ({ x, y }: { x: number; y: number }): boolean => distance(player.self, { x, y }) <= 10;
    const enemies = place.enemies
      .filter((enemy) => isAlive(enemy) && near(enemy.body))
      .map(({ body: { id, name, hp, maxHp, x, y } }): SurveyRow => ({ id, name, kind: 'enemy', hp, maxHp, x, y }));
    const finds = pilesOf(game)
      .filter((pile) => sameMap(pile, player.self) && near(pile))
      .map(({ id, label, items, x, y }): SurveyRow => ({ id, name: label, kind: 'drop', count: items.length, x, y }));
    careerOf(player).survey = [...enemies, ...finds]
      .sort((a, b) => distance(player.self, a) - distance(player.self, b))
      .slice(0, 12)
      .map((row) => ({ ...row, x: Math.round(row.x * 10) / 10, y: Math.round(row.y * 10) / 10 }));
    grant(player, { name: 'survey', until: now + skill.durationMs });
  },
  fieldkit: ({ friend, skill }) => {
    const { self } = friend;
    if (self.hunger >= 100) return 'ผู้รับยังอิ่มอยู่';
    self.hunger = Math.min(100, self.hunger + 25 * skill.powerMultiplier);
    return undefined;
  },
  resourcecache: (use) => {
    const units = chosenSupplies(use);
    if (typeof units === 'string') return units;
    setUp(use, 'controlPercent', 1.8);
    leaveInCache(use.player, use.place.devices!.at(-1)!, units);
    return undefined;
  },
  distribution: (use) => setUp(use, 'controlPercent', 1.8, 35),
  team: (use) => setUp(use, 'controlPercent', 3),
};
