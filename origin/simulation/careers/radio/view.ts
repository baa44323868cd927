import {
  RADIO_BOARDS,
  RADIO_MISSIONS,
  RADIO_OBJECTIVES,
  radioReasonCode,
  RADIO_TIERS,
  radioTierReward,
  RADIO_RESCUE,
  type RadioMission,
  type RadioPattern,
} from '../../../../shared/careers/radio-rescue.ts';
import { masteryProgress } from '../../../../shared/careers/survivor-builds.ts';
import { radioWorkPractice } from '../../../../shared/careers/survivor-practice.ts';
import type {
  RadioActivity,
  RadioAsset,
  RadioMissionRow,
  RadioObjective,
  RadioPendingRewards,
  RadioRescueView,
  RadioRun,
  RadioTask,
  StationProgress,
} from '../../../../shared/types/radio.ts';
import type { Point } from '../../../../shared/types/world.ts';
import type { Game, Place, Player } from '../../game.ts';
import { careerOf, practiceOf, roleOf } from '../career.ts';
import { radioOf } from './finish.ts';
import { openTask, targetsOf, workMs } from './live.ts';
import { roundOf } from './membership.ts';
import { roundNearby, whyNotMission, whyNotNow } from './readiness.ts';
import { patternOf, stageOf, type Member, type Round, type Task } from './record.ts';
import { INSTRUCTIONS, pointsOf } from './stages.ts';
import { MINIMUM_ACTIONS, minimumScoreOf, scoreOf, whyUnpaid } from './team.ts';

/** What a player's page is told of radio rescues; whatever the shared tables hold is left out. */

const TIERS = Object.values(RADIO_TIERS);
const MISSIONS = Object.values(RADIO_MISSIONS);

export function radioView(game: Game, player: Player): RadioRescueView {
  const { self } = player;
  const { readyAt, pending, lastResult } = radioOf(player);
  const now = whyNotNow(game, player);
  const taken = roundOf(game, player.id);
  return {
    catalogVersion: 2,
    stations: Object.keys(RADIO_BOARDS).map((mapId) => ({ mapId, channel: self.channel })),
    tiers: TIERS.map(({ id }) => ({ id })),
    missions: MISSIONS.map((mission) => missionRow(game, player, mission, now)),
    available: !now,
    joinable: !!roundNearby(game, player) && !taken,
    reason: now,
    readyAt,
    station: {
      mapId: RADIO_RESCUE.mapId,
      x: RADIO_RESCUE.x,
      y: RADIO_RESCUE.y,
      channel: (taken?.place ?? self).channel,
    },
    objectives: taken ? objectivesOf(taken.place) : [],
    run: taken && runView(game, player, taken.place, taken.round, taken.member),
    pendingRewards: pending && pendingView(pending),
    lastResult,
  };
}

function missionRow(game: Game, player: Player, mission: RadioMission, now?: string): RadioMissionRow {
  const tiers = mission.legacy ? [RADIO_TIERS.scout!] : TIERS;
  const tierAvailability = tiers.map((tier) => {
    const reason = now ?? whyNotMission(game, player, mission, tier);
    return { id: tier.id, available: !reason, reasonCode: radioReasonCode(reason) };
  });
  const { available, reasonCode } = tierAvailability[0]!;
  return { id: mission.id, available, reasonCode, tierAvailability };
}

function pendingView({
  items,
  ...rest
}: {
  items: string[];
  count: number;
  coins: number;
  combatXp: number;
  practice: unknown;
}): RadioPendingRewards {
  const types = [...new Set(items)];
  return { ...rest, items: types.map((type) => ({ type, count: items.filter((other) => other === type).length })) };
}

const ICONS: Readonly<Partial<Record<RadioPattern, string>>> = {
  medicine: 'bandage',
  supply: 'food',
  signal: 'medkit',
};

/** The single station's search points have names of their own. */
const searchPoint = (at: Point): RadioObjective | undefined =>
  RADIO_OBJECTIVES.find(({ x, y }) => x === at.x && y === at.y);

/** The points of a stage, for everybody in the place. */
export function objectivesOf({ radio: round, mapId, channel }: Place): (RadioObjective & { channel: number })[] {
  if (!round) return [];
  const pattern = patternOf(round);
  return round.tasks.map((task) => ({
    id: task.id,
    name: (round.mission.legacy && searchPoint(task)?.name) || stageOf(round).name,
    mapId,
    channel,
    x: task.x,
    y: task.y,
    icon: ICONS[pattern] ?? 'scrap',
    kind: round.mission.legacy ? 'supply' : pattern,
    active: openTask(round, task.id) === task,
    remaining: Math.max(0, Math.ceil(task.goal - task.progress)),
  }));
}

export function activityOf(place: Place): RadioActivity | undefined {
  const { radio: round } = place;
  return round && { objectives: objectivesOf(place), asset: round.asset && assetView(round) };
}

function assetView({ asset, shield }: Round): RadioAsset {
  const { id, type, name, hp, maxHp, mapId, channel, x, y } = asset!;
  const tenth = (value: number): number => Math.round(value * 10) / 10;
  return { id, type, name, hp: Math.ceil(hp), maxHp, mapId, channel, x: tenth(x), y: tenth(y), shield };
}

/** Names of the phases for pages: in `salvage` they offer the scavengers' skill, which is faster. */
const PHASES: Readonly<Partial<Record<RadioPattern, RadioRun['phase']>>> = { collect: 'salvage', repair: 'repair' };

function runView(game: Game, player: Player, place: Place, round: Round, member: Member): RadioRun {
  const { id, mission, tier, stage, stages, endsAt, cargo, asset, log, progress, goal } = round;
  const { name, pattern } = stageOf(round);
  const common: RadioRun = {
    id,
    missionId: mission.id,
    name: mission.name,
    tier: tier.id,
    phase: PHASES[pattern] ?? 'defend',
    endsAt,
    work: member.work && { until: member.work.until },
    targets: pattern === 'disrupt' ? targetsOf(place, round).map(({ body }) => body.id) : undefined,
    members: round.members.map((other) => ({
      id: other.id,
      name: other.name,
      active: other.active,
      online: game.players.has(other.id),
      contribution: rounded(other),
    })),
    contribution: rounded(member),
    rewardEligible: !whyUnpaid(round, member, game.time),
  };
  if (mission.legacy) return { ...common, progress: stationProgress(round) };
  return {
    ...common,
    stageIndex: stage,
    stageCount: stages.length,
    stage: {
      name,
      pattern,
      instructions: INSTRUCTIONS[pattern],
      goal: Math.round(goal),
      progress: Math.floor(progress),
      deadlineAt: deadlineOf(round),
    },
    tasks: round.tasks.map((task) => taskView(player, place, round, member, task)),
    cargo: cargo && { owner: cargo.owner, expiresAt: cargo.expiresAt ?? endsAt },
    asset: asset && assetView(round),
    eligibility: {
      score: scoreOf(member),
      minimumScore: minimumScoreOf(round),
      actions: member.actions,
      minimumActions: MINIMUM_ACTIONS,
    },
    reward: radioTierReward(tier.id),
    practice: member.paid,
    log,
  };
}

const rounded = ({ deeds }: Member): Member['deeds'] => ({
  damage: Math.round(deeds.damage),
  heal: Math.round(deeds.heal),
  interrupt: deeds.interrupt,
  work: deeds.work,
});

function deadlineOf(round: Round): number | undefined {
  const { windowMs } = stageOf(round);
  return round.cargo?.expiresAt ?? (windowMs && round.litAt !== undefined ? round.litAt + windowMs : undefined);
}

/** Why this member has no work to begin at the stage's points. */
function obstacleTo(round: Round, { id }: Player): string | undefined {
  const pattern = patternOf(round);
  if (pattern === 'disrupt') return 'จุดนี้ไม่ต้องกดเริ่มงาน สู้กับเป้าหมายได้เลย';
  return pattern === 'delivery' && round.cargo?.owner !== id ? 'ผู้ถือรหัสต้องนำของมาที่จุดนี้' : undefined;
}

function taskView(player: Player, { mapId, channel }: Place, round: Round, member: Member, task: Task): RadioTask {
  const { pattern, name, requiredItem, locations } = stageOf(round);
  const role = roleOf(player);
  const obstacle = obstacleTo(round, player);
  const place = pointsOf(round).findIndex(({ x, y }) => x === task.x && y === task.y) + 1;
  return {
    id: task.id,
    name: locations.length > 1 ? `${name} · จุด ${place}` : name,
    kind: pattern,
    progress: Math.floor(task.progress),
    goal: Math.round(task.goal),
    active: openTask(round, task.id) === task,
    completed: task.progress >= task.goal,
    usable: !obstacle,
    reason: obstacle,
    durationMs: pattern === 'disrupt' ? undefined : workMs(pattern, role),
    mapId,
    channel,
    x: task.x,
    y: task.y,
    requiredItem: requiredItem ? { type: requiredItem, count: 1 } : undefined,
    practice: {
      xp: radioWorkPractice(pattern, role),
      role,
      credited: member.credited.includes(task.id),
      maxed: masteryProgress(practiceOf(careerOf(player), role).xp).max,
    },
  };
}

/** For the mission with a single station: progress of each of its three parts. */
function stationProgress({ stages, stage, progress }: Round): StationProgress {
  const goals = stages.map(({ goal, threats }) => goal ?? threats ?? 0);
  const [parts, repair, kills] = goals.map((goal, i) => (i < stage ? goal : i === stage ? progress : 0));
  const [partsGoal, repairGoal, killsGoal] = goals;
  return { parts, partsGoal, repair, repairGoal, kills, killsGoal };
}
