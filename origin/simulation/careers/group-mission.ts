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

/** A group's mission. An unfinished one ends with its day; a finished one waits until it is claimed. */
export interface GroupWork {
  day: number;
  /** Missions begun on that day. */
  started: number;
  cooldownUntil: number;
  instanceId: string;
  missionId: string;
  done: Partial<Record<GroupDeed, number>>;
  /** What each member has contributed, by player id. */
  scores: Record<string, number>;
  claimed: boolean;
}

const { groupCooldownMs, groupDailyLimit } = SURVIVOR_PROGRESS_RULES;
const PARTICIPANTS = 2;
/** What one deed adds to the mission; healing is counted in points of health. */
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

/** Counts a member's deed if the group's mission asks for it. */
export function helpGroup(game: Game, playerId: string, deed: GroupDeed, amount = 1): void {
  const group = groupOf(game, playerId);
  const work = group && workOf(game, group);
  if (!work || work.claimed || !missionOf(work).objectives.some(({ kind }) => kind === deed)) return;
  work.done[deed] = (work.done[deed] ?? 0) + amount;
  work.scores[playerId] = (work.scores[playerId] ?? 0) + amount * WORTH[deed];
}

/** Begins a mission, or returns why the group has to wait. */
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

/** Closes a finished mission and returns the members who took part. */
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
