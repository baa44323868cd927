/*
 * Uses a survivor's skill from the page's request to the event that others see. The skill must be
 * worn, ready and affordable before its target is sought; then the deed for its effect is carried
 * out. Costs, cooldowns and the event follow only if that deed reports no failure, so a failed use
 * takes nothing. The target found by takeAim travels to the deed within one SkillUse.
 */
import {
  SURVIVOR_BUILD_RULES,
  SURVIVOR_ROLE_RULES,
  resolveBuildSkill,
  type ResolvedRoleSkill,
} from '../../../shared/careers/survivor-builds.ts';
import { own } from '../../../shared/kit/own.ts';
import type { CommandResult, Fields } from '../../../shared/types/commands.ts';
import type { Point } from '../../../shared/types/world.ts';
import { attackDistance } from '../../../shared/combat/combat-reach.ts';
import { blocked, distance, isSafePosition } from '../../../shared/world/world.ts';
import { remove } from '../../simulation/goods/bag.ts';
import { buildOf, careerOf, roleOf } from '../../simulation/careers/career.ts';
import { RANGES, setPieces, spareUnits, whyNotNow } from '../../simulation/careers/readiness.ts';
import { enemyHere } from '../../simulation/fighting/fight.ts';
import { refuse, type Enemy, type Game, type Place, type Player } from '../../simulation/game.ts';
import { placeOf } from '../../simulation/places.ts';
import { happen } from '../../simulation/tell.ts';
import { DEEDS } from './deeds.ts';

/** One use of a skill, with its target. */
export interface SkillUse {
  game: Game;
  place: Place;
  player: Player;
  now: number;
  skill: ResolvedRoleSkill;
  /**
   * An empty object unless the skill is aimed at an enemy, so its body may be missing.
   */
  enemy: Enemy;
  /**
   * The user themselves unless the skill is aimed at an ally.
   */
  friend: Player;
  ground: Point;
  fields: Fields<'survivorRole'>;
}

/** Carries a skill out. A returned text says why it failed; then it costs nothing. */
export type SkillDeed = (use: SkillUse) => string | undefined | void;

/** Tiles added to a skill's range, as everybody has moved a little since the page aimed. */
const LENIENCE = 0.5;

export function useSkill(game: Game, player: Player, fields: Fields<'survivorRole'>): Partial<CommandResult> {
  const career = careerOf(player);
  const build = buildOf(player);
  const skill = resolveBuildSkill(fields.skillId, build);
  if (!skill || !build.slots.includes(skill.id)) return refuse('ยังไม่สวมสกิลนี้');
  const now = game.clock();
  // Both the skill's own cooldown and the shared one must be over, so the later one counts. With
  // 3200 ms and 500 ms left, the wait is 3200 ms, shown as 4 seconds.
  const wait = Math.max(career.readyAt[skill.id] ?? 0, career.sharedReadyAt) - now;
  if (wait > 0) return refuse(`พร้อมอีก ${Math.ceil(wait / 1000)} วินาที`, { retryAfterMs: wait });
  const reason = whyNotNow(player, skill);
  if (reason) return refuse(reason);

  const place = placeOf(game, player.self);
  const aim = takeAim(place, player, skill, fields);
  if (typeof aim === 'string') return refuse(aim);
  const use: SkillUse = { game, place, player, now, skill, fields, ...aim };
  // The deed runs before anything is charged. Code added above this line mustn't take focus,
  // fatigue or items.
  const failed = DEEDS[skill.effect](use);
  if (failed) return refuse(failed);

  const { focus, fatigue, itemType, itemCount } = skill.cost;
  career.focus -= focus;
  player.self.fatigue += fatigue;
  player.exertedAt = now;
  if (skill.targetKind === 'enemy') player.foughtAt = now;
  if (itemType)
    remove(
      player.self,
      spareUnits(player, itemType)
        .slice(0, itemCount)
        .map(({ id }) => id),
    );
  // Counted after the cost is paid. Enough pieces of the role's set change this skill's cooldown,
  // but not the shared one.
  const wearsSet = setPieces(player, roleOf(player)) >= SURVIVOR_ROLE_RULES.setPieces;
  const cooldown = skill.cooldownMs * (wearsSet ? SURVIVOR_ROLE_RULES.setCooldownMultiplier : 1);
  career.readyAt = { ...career.readyAt, [skill.id]: now + Math.round(cooldown) };
  career.sharedReadyAt = now + SURVIVOR_BUILD_RULES.recoveryMs;
  // The event happens where the player stands, except for a skill aimed at the ground, whose point
  // then overrides x and y.
  const at = { ...player.self, ...(skill.targetKind === 'ground' && aim.ground) };
  // Picks the id that fits the kind of target. Any other kind finds no entry, and the event is
  // sent without a target.
  const target = { enemy: use.enemy.body?.id, ally: use.friend.id }[skill.targetKind as string];
  happen(game, 'survivorAbility', at, { skillId: skill.id, actor: player.id, ...(target && { target }) });
  return { message: skill.name };
}

type Aim = Pick<SkillUse, 'enemy' | 'friend' | 'ground'>;

/** Finds what the skill was aimed at, within its reach. */
function takeAim(
  place: Place,
  player: Player,
  { targetKind, effect }: ResolvedRoleSkill,
  { target, x = NaN, y = NaN }: Fields<'survivorRole'>,
): Aim | string {
  const { self } = player;
  // An effect that has no range of its own gets Infinity, so distance never rules its target out.
  // The refusal for an enemy names the reach without the lenience.
  const reach = own(RANGES, effect) ?? Infinity;
  const range = reach + LENIENCE;
  const aim: Aim = { enemy: {} as Enemy, friend: player, ground: self };
  if (targetKind === 'enemy') {
    const enemy = enemyHere(place, target);
    if (!enemy) return 'เลือกศัตรูเป็นเป้าหมายก่อน';
    if (attackDistance(self, enemy.body) > range) return `เป้าหมายอยู่นอกระยะ ${reach} ช่อง`;
    return { ...aim, enemy };
  }
  if (targetKind === 'ally') {
    // If the page names nobody, the skill falls on its user.
    const friend = place.players.find(({ id }) => id === (target ?? player.id));
    if (!friend || friend.self.dead || distance(self, friend.self) > range) return 'ผู้รับสกิลอยู่นอกระยะ';
    return { ...aim, friend };
  }
  if (targetKind === 'ground') {
    // Missing coordinates default to NaN, so they are caught here and not taken for the point 0,
    // 0.
    if (!Number.isFinite(x) || !Number.isFinite(y)) return 'เลือกจุดบนพื้นก่อน';
    const ground = { x, y };
    if (distance(self, ground) > range) return 'เลือกจุดในวงระยะสกิล';
    // The player's state is spread first so that the map is theirs, while x and y are those of the
    // chosen point.
    if (blocked(ground.x, ground.y, self.mapId) || isSafePosition({ ...self, ...ground })) return 'จุดนี้วางเครื่องมือไม่ได้';
    return { ...aim, ground };
  }
  return aim;
}
