import { MOST_SALVAGED } from '../../../shared/careers/survivor-practice.ts';
import { attackDistance } from '../../../shared/combat/combat-reach.ts';
import {
  SURVIVOR_BUILD_RULES,
  SURVIVOR_ROLE_RULES,
  type EffectOn,
  resolveBuildSkill,
  skillsOf,
  type ResolvedRoleSkill,
  type SurvivorBuildConfig,
} from '../../../shared/careers/survivor-builds.ts';
import { SURVIVOR_TITLES } from '../../../shared/careers/survivor-progress.ts';
import { SURVIVOR_ROLES } from '../../../shared/careers/survivor-roles.ts';
import { PET_CATALOG, PET_ROLES, petProgress, selectedPets } from '../../../shared/companions/pets.ts';
import { FISH_CATALOG } from '../../../shared/items/fishing.ts';
import { own } from '../../../shared/kit/own.ts';
import { dailyLoginView } from '../../../shared/progress/daily-login.ts';
import { loginRewardView } from '../../../shared/progress/login-rewards.ts';
import type {
  RoleBuildView,
  RoleRow,
  SkillAlly,
  SkillbookRow,
  SurvivorProgressView,
  SurvivorRolesView,
} from '../../../shared/types/careers.ts';
import { MAPS, distance } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { placeOf } from '../places.ts';
import { tacticsView } from '../fighting/tactics.ts';
import { isDistrict, titleProgress } from './achievements.ts';
import { buildView } from './build-view.ts';
import { buildOf, careerOf, mayConfigure, survivorOf } from './career.ts';
import { canBeStopped } from './effects.ts';
import { fishOrder } from './fish-order.ts';
import { groupMissionView } from './group-mission.ts';
import { radioView } from './radio/view.ts';
import { CACHE_TYPES, RANGES, cacheLimit, commonParts, setPieces, whyNotNow } from './readiness.ts';
import type { Career } from './record.ts';
import { techniqueView } from './technique.ts';

/** What a player's own page is told of their career, achievements and waiting rewards. */
export function careerViews(game: Game, player: Player) {
  const career = careerOf(player);
  const played = loginRewardView(career, game.time);
  return {
    survivorRoles: rolesView(game, player),
    survivorProgress: progressView(game, player),
    radioRescue: radioView(game, player),
    weaponSkills: techniqueView(game, player),
    combatTactics: tacticsView(player, game.time),
    loginRewards: { ...played, milliseconds: Math.floor(played.milliseconds / 1000) * 1000 },
    dailyLoginRewards: dailyLoginView(career, game.time),
  };
}

function rolesView(game: Game, player: Player): SurvivorRolesView {
  const career = careerOf(player);
  const build = buildOf(player);
  return {
    selected: build.role,
    slots: build.slots,
    skillbook: skillbook(build).map((skill) => skillRow(game, player, skill)),
    sharedReadyAt: career.sharedReadyAt,
    readyAt: career.readyAt[build.slots[0]!] ?? 0,
    focus: { value: Math.floor(career.focus), max: SURVIVOR_BUILD_RULES.focusMax },
    allies: alliesOf(game, player),
    survey: career.survey,
    effects: career.effects.map(({ name, until, charges, remaining }) => ({ name, until, charges, remaining })),
    pendingSupplies: { count: career.supplies.length },
    available: rolesOffered(player),
    build: buildsOf(player),
  };
}

/** Freezes a list that rarely changes, so that it isn't compared again in every tick. */
const frozen = <T>(rows: T[]): T[] => Object.freeze(rows) as T[];

const offered = new WeakMap<object, RoleRow[]>();

function rolesOffered(player: Player): RoleRow[] {
  const sets = player.self.sets as object;
  const known = offered.get(sets);
  if (known) return known;
  const rows = Object.values(SURVIVOR_ROLES).map(({ icon: _, ...role }) => {
    const pieces = setPieces(player, role.id);
    return { ...role, setPieces: pieces, synergy: pieces >= SURVIVOR_ROLE_RULES.setPieces };
  });
  offered.set(sets, frozen(rows));
  return rows;
}

const skillbooks = new WeakMap<SurvivorBuildConfig, readonly ResolvedRoleSkill[]>();

function skillbook(build: SurvivorBuildConfig): readonly ResolvedRoleSkill[] {
  const known = skillbooks.get(build);
  if (known) return known;
  const skills = skillsOf(build.role).map(({ id }) => resolveBuildSkill(id, build)!);
  skillbooks.set(build, skills);
  return skills;
}

function skillRow(game: Game, player: Player, skill: ResolvedRoleSkill): SkillbookRow {
  const { id, name, label, effect, targetKind, cost, cooldownMs, durationMs, rank, powerMultiplier, unlocked } = skill;
  const reason = whyNotNow(player, skill);
  return {
    id,
    name,
    label,
    targetKind,
    range: own(RANGES, effect),
    cost,
    cooldownMs,
    durationMs,
    rank,
    powerMultiplier,
    unlocked,
    readyAt: careerOf(player).readyAt[id] ?? 0,
    usable: !reason,
    reason,
    ...(effect === 'interrupt' && { targetId: windingUp(game, player) }),
    ...(targetKind === 'ally' && { targetId: neediest(game, player, effect as EffectOn<'ally'>).id }),
    ...(effect === 'salvage' && { itemLimit: MOST_SALVAGED }),
    ...(effect === 'salvage' &&
      skill.mechanic?.id === 'salvageChoiceCommon' && { allowedMaterials: commonParts(player.self) }),
    ...(effect === 'resourcecache' && { itemLimit: cacheLimit(skill), itemTypes: [...CACHE_TYPES] }),
  };
}

/** The nearest enemy that can still be interrupted. */
function windingUp(game: Game, { self }: Player): string | undefined {
  const [nearest] = placeOf(game, self)
    .enemies.filter((enemy) => canBeStopped(enemy, game.time) && attackDistance(self, enemy.body) <= RANGES.interrupt)
    .sort((a, b) => attackDistance(self, a.body) - attackDistance(self, b.body));
  return nearest?.body.id;
}

/** Who within reach needs a skill most; the player, if nobody needs it more. */
function neediest(game: Game, player: Player, effect: EffectOn<'ally'>): Player {
  const need = ({ self: { hp, maxHp, infection, hunger, buffs } }: Player): number => {
    if (effect === 'cleanse') return infection + (buffs.some(({ interval }) => interval) ? 1 : 0);
    return effect === 'fieldkit' ? 100 - hunger : 1 - hp / maxHp;
  };
  return placeOf(game, player.self)
    .players.filter(({ self }) => !self.dead && distance(self, player.self) <= RANGES[effect])
    .reduce((first, other) => (need(other) > need(first) ? other : first), player);
}

/** Tiles within which friends are offered as targets, a little more than the skills reach. */
const NEARBY = 6;

function alliesOf(game: Game, { id, self }: Player): SkillAlly[] {
  return placeOf(game, self)
    .players.filter((other) => !other.self.dead && distance(other.self, self) <= NEARBY)
    .map(({ id: friend, self: { name, hp, maxHp, mapId, channel, x, y, groupName } }) => ({
      id: friend,
      name,
      hp: Math.ceil(hp),
      maxHp,
      mapId,
      channel,
      x: Math.round(x * 10) / 10,
      y: Math.round(y * 10) / 10,
      groupMember: friend !== id && !!groupName && groupName === self.groupName,
    }));
}

const buildViews = new WeakMap<Career, { key: string; view: RoleBuildView }>();

function buildsOf(player: Player): RoleBuildView {
  const career = careerOf(player);
  const canConfigure = mayConfigure(player);
  const key = `${career.version} ${buildOf(player).combatLevel} ${canConfigure}`;
  const known = buildViews.get(career);
  if (known?.key === key) return known.view;
  const view = buildView(survivorOf(player), canConfigure);
  buildViews.set(career, { key, view });
  return view;
}

const DISTRICTS = Object.values(MAPS).filter(isDistrict);
const FISH = Object.values(FISH_CATALOG);

type Feats = Pick<SurvivorProgressView, 'titles' | 'exploration'> & {
  feats: number;
  fish: SurvivorProgressView['fishBook']['rows'];
};

const featsOf = new WeakMap<Career, Feats>();

function achieved(career: Career): Feats {
  const known = featsOf.get(career);
  if (known?.feats === career.feats) return known;
  const { feats, fish, visited } = career;
  const made: Feats = {
    feats,
    titles: frozen(
      SURVIVOR_TITLES.map((title) => {
        const progress = titleProgress(career, title);
        const { id, name, icon, description, target } = title;
        return { id, name, icon, description, target, progress, unlocked: progress >= target };
      }),
    ),
    fish: frozen(
      FISH.map(({ id, name }) => {
        const count = own(fish, id) ?? 0;
        return { id, name, discovered: count > 0, count };
      }),
    ),
    exploration: {
      visited: visited.length,
      rows: frozen(DISTRICTS.map(({ id, label }) => ({ id, name: label, visited: visited.includes(id) }))),
    },
  };
  featsOf.set(career, made);
  return made;
}

function progressView(game: Game, player: Player): SurvivorProgressView {
  const career = careerOf(player);
  const { self } = player;
  const { titles, fish, exploration } = achieved(career);
  const { order, remaining, held, deliverable, gross, net } = fishOrder(game, player);
  return {
    titles,
    equippedTitle: self.survivorTitle as SurvivorProgressView['equippedTitle'],
    fishBook: {
      caught: Object.keys(career.fish).length,
      total: FISH.length,
      rows: fish,
      ordersRemaining: remaining,
      currentOrder: remaining
        ? {
            name: order.name,
            requirements: order.requirements.map(({ group, count }) => ({
              group,
              count,
              available: held[group] ?? 0,
            })),
            rewardGold: net,
            grossGold: gross,
            taxGold: gross - net,
            deliverable,
          }
        : null,
    },
    exploration,
    groupMission: groupMissionView(game, player.id),
    companions: {
      assistedKills: career.deeds.petKills ?? 0,
      vehicleTiles: Math.floor(career.deeds.vehicleTiles ?? 0),
      selected: selectedPets(self, game.time).map((id) => {
        const { name, role } = PET_CATALOG[id]!;
        return { name, role, roleLabel: PET_ROLES[role], ...petProgress(self, id) };
      }),
    },
  };
}
