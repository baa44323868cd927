import {
  RADIO_PATHS,
  RADIO_RESCUE,
  RADIO_TIERS,
  radioGoals,
  type RadioMission,
  type RadioPattern,
  type RadioStage,
  type RadioTier,
} from '../../../../shared/careers/radio-rescue.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { Point } from '../../../../shared/types/world.ts';
import { newId, type Game, type Place } from '../../game.ts';
import { stageOf, type Asset, type Member, type Round } from './record.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** Sets up the tasks of a stage, by the kind of its work. */

/** Work whose points must be done one after another. */
export const IN_ORDER: ReadonlySet<RadioPattern> = new Set(['signal', 'delivery']);

export const INSTRUCTIONS: Readonly<Record<RadioPattern, string>> = {
  collect: 'ไปที่จุดที่ทำเครื่องหมาย แล้วค้นให้เสร็จโดยไม่เดินออก',
  repair: 'เลือกเศษวัสดุที่จะใช้ แล้วซ่อมที่จุดงาน',
  medicine: 'เลือกผ้าพันแผล แล้วดูแลผู้บาดเจ็บที่จุดงาน',
  supply: 'เลือกอาหารที่จะแบ่ง เสบียงช่วยรับแรงแทนผู้ที่คุ้มกัน',
  signal: 'เปิดสัญญาณทีละจุดตามลำดับ',
  patrol: 'เดินไปตรวจทุกจุดที่ทำเครื่องหมาย',
  delivery: 'ผู้ถือรหัสนำของผ่านจุดตรวจตามลำดับก่อนหมดเวลา',
  escort: 'เดินข้างผู้รอดชีวิต เขาหยุดเมื่อไม่มีใครเดินไปด้วย',
  defend: 'ตรวจจุดป้องกันเป็นระยะ อยู่ใกล้ และกันศัตรูไม่ให้ถึงตัว',
  disrupt: 'กำจัดหรือขัดท่าศัตรูที่มีป้าย “เป้าหมาย” ให้ครบ พวกมันบุกมาที่จุดที่ทำเครื่องหมาย',
};

/** How long a defended device keeps going after a check. */
export const TENDED_MS = 12_000;

const ASSET_HP = 120;
const LOG = 20;

/** Missions are written for the first tier; higher ones get more enemies and longer defences. */
const harder =
  ({ pressure }: RadioTier) =>
  (stage: RadioStage): RadioStage => {
    const by = pressure / RADIO_TIERS.scout!.pressure;
    const { threats, holdMs } = stage;
    return {
      ...stage,
      ...(threats && { threats: Math.ceil(threats * by) }),
      ...(holdMs && { holdMs: Math.round(holdMs * by) }),
    };
  };

/** The stages of a mission. Those of the mission with a single station depend on the size of the team. */
function stagesOf({ legacy, stages }: RadioMission, tier: RadioTier, members: number): readonly RadioStage[] {
  if (!legacy) return stages.map(harder(tier));
  const { partsGoal, repairGoal, killsGoal } = radioGoals(members);
  return [
    { pattern: 'collect', name: 'ค้นหาอะไหล่', locations: [1, 2, 3], goal: partsGoal },
    { pattern: 'repair', name: 'ซ่อมจุดวิทยุ', locations: [0], goal: repairGoal },
    { pattern: 'disrupt', name: 'ป้องกันสัญญาณ', locations: [0], threats: killsGoal },
  ];
}

export const note = (game: Game, round: Round, text: string): void => {
  round.log = [...round.log.slice(1 - LOG), { text, at: game.time }];
};

/** Notes a member's deed in the round's log. `asWritten` keeps the name from being translated. */
export const noteDeed = (game: Game, round: Round, { name }: { name: string }, did: string): void =>
  note(game, round, `${asWritten(name)} ${did}`);

function goalOf({ pattern, locations, goal, holdMs = 0, threats = 0 }: RadioStage): number {
  if (pattern === 'escort') return locations.length - 1;
  if (pattern === 'defend') return holdMs / 1000;
  return pattern === 'disrupt' ? threats : (goal ?? locations.length);
}

/** Pieces of work in a stage that a team can share. */
export function piecesOf(stage: RadioStage): number {
  const { pattern, holdMs = 0 } = stage;
  if (pattern === 'disrupt') return 0;
  // Only one member carries the cargo, and a medic treats two wounds at once.
  if (pattern === 'delivery') return 1;
  if (pattern === 'medicine') return Math.ceil(goalOf(stage) / 2);
  return pattern === 'defend' ? Math.ceil(holdMs / TENDED_MS) : goalOf(stage);
}

export const pointsOf = (round: Round): readonly Point[] =>
  stageOf(round).locations.map((index) => RADIO_PATHS[round.mission.mapId]![index]!);

function assetOf(
  game: Game,
  place: Place,
  { pattern }: RadioStage,
  at: Point,
  { pressure }: RadioTier,
): Asset | undefined {
  if (pattern !== 'escort' && pattern !== 'defend') return undefined;
  const survivor = pattern === 'escort';
  const hp = Math.round(ASSET_HP / pressure);
  const { mapId, channel } = place;
  return {
    id: newId(game),
    type: survivor ? 'survivor' : 'device',
    name: survivor ? 'ผู้รอดชีวิต' : 'จุดป้องกัน',
    mapId,
    channel,
    x: at.x,
    y: at.y,
    hp,
    maxHp: hp,
    leg: 1,
    route: [],
  };
}

export function openRound(game: Game, place: Place, mission: RadioMission, tier: RadioTier, founder: Member): Round {
  const round: Round = {
    id: newId(game),
    mission,
    tier,
    stages: stagesOf(mission, tier, 1),
    stage: 0,
    endsAt: game.time + RADIO_RESCUE.durationMs,
    waited: 0,
    members: [founder],
    team: 1,
    tasks: [],
    goal: 0,
    progress: 0,
    tendedUntil: 0,
    shield: 0,
    threats: { left: 0, nextAt: 0, ids: [], hitsAt: 0 },
    log: [],
  };
  beginStage(game, place, round);
  return round;
}

/** Part of the stage's goal that each of its points takes. */
const shareOf = ({ pattern, locations }: RadioStage, goal: number): number =>
  pattern === 'defend' ? goal : Math.ceil(goal / locations.length);

/** Adapts the goals when the team grows or shrinks, as the single station asks more of a larger one. */
export function fitToTeam(round: Round): void {
  const { mission, tier, members, tasks, threats } = round;
  round.team = Math.max(round.team, members.length);
  if (!mission.legacy) return;
  round.stages = stagesOf(mission, tier, members.length);
  const stage = stageOf(round);
  round.goal = goalOf(stage);
  for (const task of tasks) task.goal = shareOf(stage, round.goal);
  threats.left = Math.max(0, (stage.threats ?? 0) - threats.ids.length);
}

export function beginStage(game: Game, place: Place, round: Round): void {
  const stage = stageOf(round);
  const points = pointsOf(round);
  const goal = goalOf(stage);
  assign(round, {
    goal,
    progress: 0,
    litAt: undefined,
    tendedUntil: 0,
    asset: assetOf(game, place, stage, points[0]!, round.tier),
    tasks:
      stage.pattern === 'escort'
        ? []
        : points.map(({ x, y }, i) => ({
            id: `${round.id}-${round.stage}-${i}`,
            x,
            y,
            progress: 0,
            goal: shareOf(stage, goal),
          })),
    threats: { left: stage.threats ?? 0, nextAt: game.time, ids: [], hitsAt: 0 },
  } satisfies Partial<Round>);
  if (stage.cargoDeadlineMs && round.cargo) round.cargo.expiresAt = game.time + stage.cargoDeadlineMs;
  note(game, round, `เริ่ม: ${stage.name}`);
}
