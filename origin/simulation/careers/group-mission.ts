import {
  GROUP_MISSIONS,
  SURVIVOR_PROGRESS_RULES,
  survivorDay,
  type GroupDeed,
  type GroupMission,
} from '../../../shared/careers/survivor-progress.ts';
import type { GroupMissionView } from '../../../shared/types/careers.ts';
import { newId, type Game } from '../game.ts';
import { groupOf, type Group } from '../social/groups.ts';

/** What a group has undertaken together. Unfinished work ends with its day, a finished one waits to be claimed. */
export interface GroupWork {
  day: number;
  /** Missions begun on that day. */
  started: number;
  cooldownUntil: number;
  instanceId: string;
  missionId: string;
  done: Partial<Record<GroupDeed, number>>;
  /** How much each member has done, by player. */
  scores: Record<string, number>;
  claimed: boolean;
}

const { groupCooldownMs, groupDailyLimit } = SURVIVOR_PROGRESS_RULES;
const PARTICIPANTS = 2;
/** Healing is counted in points of health, the rest by the piece. */
const WORTH: Readonly<Record<GroupDeed, number>> = { kill: 1, fish: 2, craft: 3, assist: 0.1 };

const worksOf = ({ city }: Game): Record<string, GroupWork> => (city.groupMissions ??= {});

const isOfToday = ({ time }: Game, { day }: GroupWork): boolean => day === survivorDay(time);

function workOf(game: Game, group: Group): GroupWork | undefined {
  const work = worksOf(game)[group.id];
  const waits = work && !work.claimed && isReady(group, work);
  return work && (waits || isOfToday(game, work)) ? work : undefined;
}

/** Missions that the group has begun on this day. */
function startedToday(game: Game, group: Group): number {
  const work = worksOf(game)[group.id];
  return work && isOfToday(game, work) ? work.started : 0;
}

const missionOf = ({ missionId }: GroupWork): GroupMission => GROUP_MISSIONS[missionId]!;

const participants = ({ members }: Group): number => Math.min(PARTICIPANTS, members.length);

const isReady = (group: Group, work: GroupWork): boolean =>
  missionOf(work).objectives.every(({ kind, target }) => (work.done[kind] ?? 0) >= target) &&
  Object.keys(work.scores).length >= participants(group);

/** A member has done something that the group's mission may ask for. */
export function helpGroup(game: Game, playerId: string, deed: GroupDeed, amount = 1): void {
  const group = groupOf(game, playerId);
  const work = group && workOf(game, group);
  if (!work || work.claimed || !missionOf(work).objectives.some(({ kind }) => kind === deed)) return;
  work.done[deed] = (work.done[deed] ?? 0) + amount;
  work.scores[playerId] = (work.scores[playerId] ?? 0) + amount * WORTH[deed];
}

/** Begins a mission, or says why the group has to wait. */
export function beginGroupMission(game: Game, group: Group, missionId: string): string | undefined {
  const before = workOf(game, group);
  if (before && !before.claimed) return 'กลุ่มมีงานที่ยังทำอยู่';
  if ((worksOf(game)[group.id]?.cooldownUntil ?? 0) > game.time) return 'รอเวลาเริ่มงานกลุ่มรอบถัดไป';
  const started = startedToday(game, group);
  if (started >= groupDailyLimit) return 'วันนี้กลุ่มเริ่มงานครบแล้ว';
  worksOf(game)[group.id] = {
    day: survivorDay(game.time),
    started: started + 1,
    cooldownUntil: game.time + groupCooldownMs,
    instanceId: newId(game),
    missionId,
    done: {},
    scores: {},
    claimed: false,
  };
  return undefined;
}

/** Closes the mission that has been finished, and gives who took part in it. */
export function closeGroupMission(
  game: Game,
  group: Group,
  instanceId: unknown,
): { xp: number; helpers: string[] } | undefined {
  const work = workOf(game, group);
  if (!work || work.claimed || work.instanceId !== instanceId || !isReady(group, work)) return undefined;
  work.claimed = true;
  return { xp: missionOf(work).rewardXp, helpers: Object.keys(work.scores) };
}

export function groupMissionView(game: Game, playerId: string): GroupMissionView | null {
  const group = groupOf(game, playerId);
  if (!group) return null;
  const work = workOf(game, group);
  const common = {
    leader: group.leader === playerId,
    groupName: group.name,
    cooldownUntil: worksOf(game)[group.id]?.cooldownUntil ?? 0,
    remainingToday: Math.max(0, groupDailyLimit - startedToday(game, group)),
  };
  if (!work) return { ...common, active: false };
  const { name, description, objectives, rewardXp } = missionOf(work);
  return {
    ...common,
    active: true,
    name,
    description,
    objectives: objectives.map(({ kind, label, target }) => ({
      label,
      target,
      progress: Math.min(target, Math.floor(work.done[kind] ?? 0)),
    })),
    contributors: Object.entries(work.scores)
      .map(([id, score]) => ({ name: game.everybody[id]?.self.name ?? '', score: Math.round(score) }))
      .sort((a, b) => b.score - a.score),
    participantsRequired: participants(group),
    rewardXp,
    ready: isReady(group, work),
    claimed: work.claimed,
    instanceId: work.instanceId,
  };
}
