import {
  ROLE_SKILLS,
  ROLE_SPECIALIZATIONS,
  ROLE_TALENTS,
  SURVIVOR_BUILD_RULES,
  buildConfig,
  buildState,
  buildUnlocked,
  rankCost,
  rankUnlocked,
} from '../../shared/careers/survivor-builds.ts';
import { validSurvivorRole } from '../../shared/careers/survivor-roles.ts';
import { own } from '../../shared/kit/own.ts';
import type { BuildChoice, SurvivorRoleId } from '../../shared/types/careers.ts';
import type { ActionOf, CommandResult, Fields } from '../../shared/types/commands.ts';
import { careerOf, mayConfigure, roleOf, survivorOf } from '../simulation/careers/career.ts';
import { refuse, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import { useSkill } from './careers/skills.ts';
import { recoverSupplies, useDevice } from './careers/supplies.ts';
import { claimGroupMission, startGroupMission } from './careers/group-missions.ts';
import { radioRescue } from './careers/radio.ts';
import { weaponSkill } from './careers/technique.ts';
import { calendarReward, nextPage, playTimeReward } from './careers/rewards.ts';
import { deliverFishOrder, wearTitle } from './careers/achievements.ts';

type Deed<Type extends 'survivorRole' | 'survivorProgress'> = (
  game: Game,
  player: Player,
  fields: Fields<Type>,
) => Partial<CommandResult> | void;

const BUSY = 'กลับเขตปลอดภัยและจบงานก่อนแก้บิลด์';
const UNKNOWN = 'ไม่รู้จักคำสั่งนี้';

/** Wraps a change of the career record: only players who are safe and idle may make one. */
const atRest =
  (deed: Deed<'survivorRole'>): Deed<'survivorRole'> =>
  (game, player, fields) => {
    if (!mayConfigure(player)) return refuse(BUSY);
    const result = deed(game, player, fields);
    careerOf(player).version += 1;
    return result;
  };

const select = atRest((_game, player, { role }) => {
  if (!validSurvivorRole(role)) return refuse('ไม่มีอาชีพนี้');
  careerOf(player).role.selected = role;
});

/** Replaces the whole build of a role, and makes this role the current one. */
const configure = atRest((_game, player, { role, ...choice }) => {
  if (!validSurvivorRole(role)) return refuse('ไม่มีอาชีพนี้');
  const build = readChoice(player, role, choice);
  if (typeof build === 'string') return refuse(build);
  store(player, role, build);
  return { message: 'บันทึกและใช้บิลด์แล้ว' };
});

function store(player: Player, role: SurvivorRoleId, { slots, specialization, talents, ranks }: BuildChoice): void {
  const career = careerOf(player);
  const record = buildState({ survivorRole: career.role });
  career.role = {
    ...record,
    selected: role,
    slotsByRole: { ...record.slotsByRole, [role]: slots },
    specializationByRole: { ...record.specializationByRole, [role]: specialization },
    talentsByRole: { ...record.talentsByRole, [role]: talents },
    ranksByRole: { ...record.ranksByRole, [role]: ranks },
  };
}

/** The build that was sent if the player has unlocked and can afford every part of it, otherwise why not. */
function readChoice(player: Player, role: SurvivorRoleId, sent: Fields<'survivorRole'>): BuildChoice | string {
  const survivor = survivorOf(player);
  const { mastery, combatLevel, points } = buildConfig(survivor, role);
  const isOpen = (row: Parameters<typeof buildUnlocked>[1]): boolean => buildUnlocked(survivor, row, role);
  const slots = Array.isArray(sent.slots) ? sent.slots.map(String) : [];
  if (slots.length !== SURVIVOR_BUILD_RULES.activeSlots || new Set(slots).size !== slots.length)
    return `เลือกสกิลที่ไม่ซ้ำกัน ${SURVIVOR_BUILD_RULES.activeSlots} ช่อง`;
  if (!slots.every((id) => isOpen(own(ROLE_SKILLS, id)))) return 'เลือกเฉพาะสกิลที่ปลดล็อกแล้ว';

  const specialization = sent.specialization ? String(sent.specialization) : null;
  if (specialization && !isOpen(own(ROLE_SPECIALIZATIONS, specialization))) return 'เลือกแนวทางที่ปลดล็อกแล้ว';

  const talents = Object.entries(sent.talents ?? {}).filter(([, id]) => id);
  const fits = ([tier, id]: [string, unknown]): boolean => {
    const talent = own(ROLE_TALENTS, id);
    return isOpen(talent) && String(talent!.tier) === tier;
  };
  if (!talents.every(fits)) return 'เลือกพรสวรรค์ที่ปลดล็อกแล้ว';

  const ranks = Object.entries((sent.ranks ?? {}) as Record<string, number>);
  const trained = ([id, rank]: [string, number]): boolean =>
    isOpen(own(ROLE_SKILLS, id)) && rankUnlocked(mastery.level, combatLevel, rank);
  if (!ranks.every(trained)) return 'เลือกขั้นสกิลที่ปลดล็อกแล้วของอาชีพนี้';
  if (ranks.reduce((sum, [, rank]) => sum + rankCost(rank), 0) > points.earned)
    return 'แต้มฝึกไม่พอ · ลดขั้นสกิลหรือฝึกอาชีพเพิ่ม';
  return {
    slots,
    specialization,
    talents: Object.fromEntries(talents) as BuildChoice['talents'],
    ranks: Object.fromEntries(ranks),
  };
}

const LONGEST_NAME = 24;

const isPreset = (index: unknown): index is number =>
  Number.isInteger(index) && (index as number) >= 0 && (index as number) < SURVIVOR_BUILD_RULES.presets;

/** Saves the current build under a name. */
const savePreset = atRest((_game, player, { index, name }) => {
  if (!isPreset(index)) return refuse('ไม่มีชุดนี้');
  const role = roleOf(player);
  const { slots, specialization = null, talents, ranks } = buildConfig(survivorOf(player), role);
  const career = careerOf(player);
  const presets = [...buildState({ survivorRole: career.role }).presets];
  const title = typeof name === 'string' ? name.trim().slice(0, LONGEST_NAME) : '';
  presets[index] = { name: title, role, slots, specialization, talents, ranks };
  career.role = { ...career.role, presets };
  return { message: 'บันทึกชุดแล้ว' };
});

const loadPreset = atRest((_game, player, { index }) => {
  const preset = isPreset(index) ? careerOf(player).role.presets?.[index] : undefined;
  if (!preset) return refuse('ชุดนี้ยังว่าง');
  store(player, preset.role, preset);
  return { message: 'ใช้ชุดที่บันทึกไว้แล้ว' };
});

const CAREER: Readonly<Record<ActionOf<'survivorRole'>, Deed<'survivorRole'>>> = {
  // The single ability of a role without a build; here every player has a build.
  use: () => refuse(UNKNOWN),
  select,
  configure,
  savePreset,
  loadPreset,
  useSkill,
  useObject: (game, player, { objectId }) => useDevice(game, player, objectId),
  recoverSupplies,
};

const PROGRESS: Readonly<Record<ActionOf<'survivorProgress'>, Deed<'survivorProgress'>>> = {
  deliverFishOrder,
  equipTitle: (_game, player, { titleId }) => wearTitle(player, titleId),
  startGroupMission: (game, player, { missionId }) => startGroupMission(game, player, missionId),
  claimGroupMission: (game, player, { instanceId }) => claimGroupMission(game, player, instanceId),
};

const byAction =
  <Type extends 'survivorRole' | 'survivorProgress'>(
    deeds: Readonly<Record<ActionOf<Type>, Deed<Type>>>,
  ): Handler<Type> =>
  (game, player, fields) => {
    const deed = own(deeds, fields.action);
    return deed ? deed(game, player, fields) : refuse(UNKNOWN);
  };

/** Roles, titles and daily rewards. */
export const careers = {
  survivorRole: byAction(CAREER),
  survivorProgress: byAction(PROGRESS),
  radioRescue,
  weaponSkill,
  supplyDelivery: nextPage,
  loginReward: playTimeReward,
  dailyLoginReward: calendarReward,
} satisfies Partial<Handlers>;
