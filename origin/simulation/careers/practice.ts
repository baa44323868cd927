import {
  MASTERY_XP,
  ROLE_TRAINING,
  combatBuildLevel,
  completedTrainingPath,
  masteryProgress,
  type TrainingCertificate,
} from '../../../shared/careers/survivor-builds.ts';
import { practiceAward, practiceMetricValue, type PracticeReceipt } from '../../../shared/careers/survivor-practice.ts';
import { recordRankingActivity } from '../../../shared/progress/ranking-activity.ts';
import { CAREER_RANKING_ROLES } from '../../../shared/progress/ranking-categories.ts';
import type { PracticeGain, RolePractice, SurvivorRoleId } from '../../../shared/types/careers.ts';
import type { Game, Player } from '../game.ts';
import { tell } from '../tell.ts';
import { careerOf, practiceOf, roleOf } from './career.ts';
import { contribute } from './radio/membership.ts';

const RECENT = 12;
/** Gains of one kind within this time are shown as one. */
const SAME_MS = 10_000;

const millionths = (value: number): number => Math.round(value * 1e6) / 1e6;

/** Gives role experience for something the player achieved; returns how much. */
export function practise(game: Game, player: Player, receipt: PracticeReceipt): number {
  contribute(game, player, receipt);
  const career = careerOf(player);
  const role = roleOf(player);
  const award = practiceAward(receipt, role);
  if (!award) return 0;
  const record = practiceOf(career, role);
  openPaths(player, role, record);
  count(record, award.metric, award.amount);
  if (award.extraMetric) count(record, award.extraMetric, award.amount);
  const earned = earn(game, player, role, award.xp);
  const bonus = certify(game, player, role, record);
  const gained = millionths(earned + bonus);
  remember(record, {
    at: game.time,
    gained,
    label: award.label,
    ...(bonus && { bonusGained: bonus }),
  });
  career.version += 1;
  return gained;
}

/** Counts something that only certificates ask for. They are granted by `practise`, so count this before. */
export function countPractice(player: Player, metric: string, amount = 1): void {
  const career = careerOf(player);
  const role = roleOf(player);
  const record = practiceOf(career, role);
  openPaths(player, role, record);
  count(record, metric, amount);
  career.version += 1;
}

/** Counts practice that earns no experience, and grants the certificates that it completes. */
export function practiseUnpaid(game: Game, player: Player, metric: string, amount: number): void {
  countPractice(player, metric, amount);
  const role = roleOf(player);
  certify(game, player, role, practiceOf(careerOf(player), role));
}

function count(record: RolePractice, metric: string, amount: number): void {
  record.metrics = { ...record.metrics, [metric]: millionths(practiceMetricValue(record.metrics, metric) + amount) };
}

/** Adds role experience up to the last level; returns what was really added. */
function earn(game: Game, player: Player, role: SurvivorRoleId, xp: number): number {
  const record = practiceOf(careerOf(player), role);
  const before = record.xp ?? 0;
  record.xp = millionths(Math.min(MASTERY_XP.at(-1)!, before + xp));
  const earned = Math.max(0, millionths(record.xp - before));
  const board = Object.keys(CAREER_RANKING_ROLES).find((key) => CAREER_RANKING_ROLES[key] === role)!;
  recordRankingActivity(player.self, board, earned, game.clock());
  return earned;
}

const isOpen = ({ minMastery }: TrainingCertificate, { xp }: RolePractice): boolean =>
  masteryProgress(xp).level >= minMastery;

/** Notes the counters at the moment when a path opens, as only practice after that counts. */
function openPaths({ self }: Player, role: SurvivorRoleId, record: RolePractice): void {
  const combatLevel = combatBuildLevel(self);
  for (const certificate of ROLE_TRAINING[role]) {
    if (!isOpen(certificate, record)) return;
    for (const { id, fresh, minCombat, objectives } of certificate.paths) {
      if (!fresh || minCombat > combatLevel || record.trainingBaselines?.[certificate.id]?.[id]) continue;
      const baseline = objectives.map(({ metric }) => [metric, practiceMetricValue(record.metrics, metric)]);
      record.trainingBaselines ??= {};
      (record.trainingBaselines[certificate.id] ??= {})[id] = Object.fromEntries(baseline);
    }
  }
}

/** Grants the certificates that are complete, each once. The experience from one may open the next. */
function certify(game: Game, player: Player, role: SurvivorRoleId, record: RolePractice): number {
  let bonus = 0;
  for (const certificate of ROLE_TRAINING[role]) {
    openPaths(player, role, record);
    if (!isOpen(certificate, record) || record.training?.[certificate.id]) continue;
    const path = completedTrainingPath(certificate, record, combatBuildLevel(player.self));
    if (!path) continue;
    record.training = { ...record.training, [certificate.id]: { path: path.id, at: game.time } };
    bonus += earn(game, player, role, certificate.bonusPractice);
    tell(game, player, `ผ่านงานฝึก · ${certificate.name}`, 'good');
  }
  return bonus;
}

function remember(record: RolePractice, gain: PracticeGain): void {
  const recent = record.recent ?? [];
  const last = recent.at(-1);
  const goesOn = last && last.label === gain.label && !last.bonusGained && Math.abs(gain.at - last.at) < SAME_MS;
  const row = goesOn ? { ...gain, gained: millionths(last.gained + gain.gained) } : gain;
  record.recent = [...(goesOn ? recent.slice(0, -1) : recent), row].slice(-RECENT);
}
