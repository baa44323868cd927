/*
 * Builds the markup that shows how a career earns experience and how far the player has come on
 * each training certificate. careerTrainingMarkup draws the whole page and calls
 * trainingCardMarkup for each certificate. The card asks trainingPaths to join the shared tables
 * with the progress in the player's state, lets inOrder choose the path to show in full, and folds
 * the others away. The shares that fill the progress bars also help to decide that order. Nothing
 * is stored between calls.
 */
import {
  MASTERY_XP,
  ROLE_TRAINING,
  SURVIVOR_BUILD_RULES,
  type TrainingObjective,
  type TrainingPath as PathDefinition,
} from '../../../shared/careers/survivor-builds.ts';
import {
  ROLE_PRACTICE_METRICS,
  rolePracticeGuide,
  type PracticeGuideRow,
} from '../../../shared/careers/survivor-practice.ts';
import { own } from '../../../shared/kit/own.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { figure } from '../../language/numbers.ts';
import { listOf, note, progressBar, title, type Rows } from './journal/journal-markup.ts';
import type { Career, CareerTraining } from './skills/role-build.ts';
import { survivorArt } from './skills/survivor-art.ts';

/** How careers progress: what gives experience, and the ways to complete each certificate. */

/** Recommended ways for each role. */
const PICKS: Readonly<Record<string, readonly string[]>> = {
  hunter: ['kill', 'control', 'attack'],
  medic: ['heal', 'work:medicine', 'cleanse'],
  engineer: ['work:repair', 'craft', 'device'],
  runner: ['work:delivery', 'visit', 'avoid'],
  scavenger: ['work:collect', 'salvage', 'fish'],
};

const RECENT = 6;

/**
 * Follows the order in PICKS, not that of the guide. A metric without a row in the guide drops
 * out, and a role without picks gives an empty list.
 */
export function practicePicks(roleId: string): PracticeGuideRow[] {
  const guide = rolePracticeGuide(roleId);
  return (own(PICKS, roleId) ?? []).flatMap((metric) => guide.find((row) => row.metric === metric) ?? []);
}

const practiceNote = ({ access, note: how }: PracticeGuideRow): Markup =>
  markup`${access && markup`<span>${access}</span>`}${access && how && ' · '}<span>${how}</span>`;

export type Objective = TrainingObjective & { progress?: number };

/** One way to complete a certificate, with how far the player has come on it. */
export interface TrainingPath extends Partial<Omit<PathDefinition, 'id' | 'objectives'>> {
  id: string;
  objectives: readonly Objective[];
  available?: boolean;
  completed?: boolean;
  accessNote?: string;
  /** Made from the certificate's own targets, if the tables have no paths for it. */
  legacy?: boolean;
}

/**
 * An objective without a finite target above zero can never be done and keeps a share of 0. The
 * check also stops shareOf from dividing by zero or by a missing number.
 */
const hasTarget = ({ target }: Objective): boolean => Number.isFinite(target) && target > 0;
const isDone = (objective: Objective): boolean =>
  hasTarget(objective) && (Number(objective.progress) || 0) >= objective.target;
const doneOf = ({ objectives }: TrainingPath): number => objectives.filter(isDone).length;
/**
 * Without the length check a path with no objectives would count as complete, since 0 of 0 are
 * done.
 */
const allDone = (path: TrainingPath): boolean => path.objectives.length > 0 && doneOf(path) === path.objectives.length;

/**
 * Missing or unreadable progress counts as 0. The upper limit keeps excess on one objective from
 * making up for another in scoreOf: 15 of 10 gives 1.
 */
const shareOf = (objective: Objective): number =>
  hasTarget(objective) ? Math.min(1, Math.max(0, (Number(objective.progress) || 0) / objective.target)) : 0;

/**
 * Each objective weighs the same, whatever its target: one done and one at half give (1 + 0.5) / 2
 * = 0.75. An empty path scores 0 instead of NaN.
 */
const scoreOf = ({ objectives }: TrainingPath): number =>
  objectives.length ? objectives.reduce((sum, objective) => sum + shareOf(objective), 0) / objectives.length : 0;

/**
 * Gives at least one path, on which trainingCardMarkup relies. Version 1 with paths in the table
 * is counted from stored numbers, and any other stated version falls back to the certificate's own
 * targets. With no version, or version 1 without table paths, the paths in the state are used if
 * one of them tells progress.
 */
export function trainingPaths(training: CareerTraining, role: Career): TrainingPath[] {
  const { pathsVersion, objectives } = training;
  const paths = own(ROLE_TRAINING, training.role ?? role.id)?.find(({ id }) => id === training.id)?.paths ?? [];
  const plain = [{ id: 'primary', label: 'เป้าหมายฝึก', objectives: listOf(objectives), legacy: true }];
  if (pathsVersion === 1 && paths.length) return paths.map((path, i) => countedPath(path, i === 0, training, role));
  if (pathsVersion !== undefined && pathsVersion !== null && pathsVersion !== 1) return plain;
  const told = (training as { paths?: unknown }).paths;
  return Array.isArray(told) && told.some(tellsProgress) ? told.map((path) => toldPath(path, paths)) : plain;
}

/** The server stores progress of the first path in the certificate itself, and of the others in lists of numbers. */
function countedPath(path: PathDefinition, first: boolean, training: CareerTraining, role: Career): TrainingPath {
  const counted = own(training.pathProgress ?? {}, path.id);
  // Numbers belong to objectives by position, so a list of another length, or with a negative or
  // non-finite entry, is dropped whole and each objective shows 0. Using part of it could credit
  // the wrong objective.
  const valid =
    Array.isArray(counted) &&
    counted.length === path.objectives.length &&
    counted.every((progress) => Number.isFinite(progress) && progress >= 0);
  const objectives = first
    ? listOf(training.objectives)
    : path.objectives.map((objective, i) => ({
        ...objective,
        progress: valid ? Math.min(objective.target, counted[i]!) : 0,
      }));
  // A missing combat level or minimum counts as 1. Being completed also needs this, so full
  // counters do not complete a path whose combat level is not reached.
  const available = (role.config.combatLevel ?? 1) >= (path.minCombat ?? 1);
  return { ...path, objectives, available, completed: available && allDone({ id: path.id, objectives }) };
}

/**
 * An objective needs only the progress key, even at 0. If no path has such a sign, trainingPaths
 * prefers the certificate's own targets.
 */
const tellsProgress = ({ available, completed, objectives }: TrainingPath): boolean =>
  typeof available === 'boolean' ||
  typeof completed === 'boolean' ||
  listOf(objectives).some((objective) => 'progress' in objective);

/**
 * Later spreads win: what the state says overrides the table, which only fills in absent fields.
 * Objectives are paired by metric, not by position.
 */
function toldPath(path: TrainingPath, known: readonly PathDefinition[]): TrainingPath {
  const definition = known.find(({ id }) => id === path.id);
  const targets = definition?.objectives ?? [];
  return {
    ...definition,
    ...path,
    objectives: listOf(path.objectives as Rows<Objective>).map((objective) => ({
      ...targets.find(({ metric }) => metric === objective.metric),
      ...objective,
    })),
  };
}

/** The completed path comes first, then available ones, then those with the most progress. */
function inOrder(paths: readonly TrainingPath[], completedId?: string): TrainingPath[] {
  // Compared from left to right, higher first. A path counts as available unless the flag is
  // false, and the last entry only breaks ties in favour of 'world'.
  const ranksOf = (path: TrainingPath): number[] => [
    Number(path.id === completedId),
    Number(path.available !== false),
    Number(path.completed === true),
    scoreOf(path),
    Number(path.id === 'world'),
  ];
  return paths
    .map((path) => ({ path, ranks: ranksOf(path) }))
    .sort((a, b) => {
      // Only the first differing rank decides. With [0, 1, 0, 0.2, 0] against [0, 1, 0, 0, 1] that
      // is index 3, and 0 - 0.2 puts the first path ahead although the other is 'world'. Equal
      // lists give 0 and keep their order.
      const first = a.ranks.findIndex((rank, i) => rank !== b.ranks[i]);
      return first < 0 ? 0 : b.ranks[first]! - a.ranks[first]!;
    })
    .map(({ path }) => path);
}

export function trainingObjectiveText(objective: Objective): string {
  const { label, unit } = own(ROLE_PRACTICE_METRICS, objective.metric) ?? {
    label: 'เป้าหมายฝึกเพิ่มเติม (ยังไม่มีคำอธิบาย)',
    unit: '',
  };
  const target = hasTarget(objective) ? figure(objective.target, 2) : '?';
  return `${label} · ${figure(objective.progress, 2)} / ${target}${unit && ` ${unit}`}`;
}

/**
 * The bar gets a limited amount, so 15 of 10 is passed as 10 of 10, while the text uses the
 * progress as given. Without a usable target the bar stays at 0 of 1.
 */
export const trainingObjectivesMarkup = (objectives: readonly Objective[]): Markup =>
  markup`${objectives.map((objective) => {
    const text = trainingObjectiveText(objective);
    const most = hasTarget(objective) ? objective.target : 1;
    return markup`<div class="su-objective"><span>${text}</span>${progressBar(text, shareOf(objective) * most, most)}</div>`;
  })}`;

export function trainingPathMarkup(path: TrainingPath, { showLabel = true } = {}): Markup {
  const { id, label = 'เส้นทางฝึก', objectives, available, minCombat = 1, accessNote, description } = path;
  // A flag that is already set wins over counting the objectives. This keeps a path with an unmet
  // combat level from showing as complete.
  const completed = path.completed ?? allDone(path);
  const closed = minCombat > 1 ? `ต้องมีต่อสู้ Lv.${minCombat} เพื่อใช้เส้นทางนี้` : 'เส้นทางนี้ยังไม่พร้อมใช้';
  const hint = accessNote || description;
  return markup`
    <section class="su-path" data-training-path="${id}" data-path-complete="${String(completed)}" aria-label="${label}">
      ${
        showLabel &&
        markup`<p><strong>${label}</strong> · <span>${doneOf(path)}/${objectives.length} เป้าหมาย</span>${
          completed && markup` · <span>ครบเป้าหมายแล้ว</span>`
        }</p>`
      }
      ${available === false && markup`<p class="su-closed">${closed}</p>`}
      ${hint && note(hint)}
      ${trainingObjectivesMarkup(objectives)}
    </section>`;
}

export function trainingCardMarkup(training: CareerTraining, role: Career): Markup {
  const { id, name, minMastery, bonusPractice, completed, unlocked, completedPathId } = training;
  const [primary, ...others] = inOrder(trainingPaths(training, role), completedPathId) as [
    TrainingPath,
    ...TrainingPath[],
  ];
  // completed is tested before unlocked, and only an explicit false locks the card, so a
  // certificate without that field shows as active.
  const status = completed ? 'completed' : unlocked === false ? 'locked' : 'active';
  const eyebrow = {
    completed: 'บันทึกผลงานแล้ว',
    locked: `ปลดล็อกเมื่ออาชีพ Lv.${minMastery}`,
    active: `งานฝึก · Lv.${minMastery}`,
  }[status];
  const bonus = (): string => {
    if (completed) return 'รับโบนัสของงานนี้แล้ว · ไม่มีโบนัสซ้ำ';
    if (role.mastery?.max) return 'EXP ถึงเพดานแล้ว · ยังบันทึกผลงานได้';
    return `โบนัสสูงสุด +${figure(bonusPractice, 2)} EXP อาชีพ · ครั้งเดียว`;
  };
  const labels = others.map(({ label = 'เส้นทางฝึก' }, i) => markup`${i > 0 && ' / '}<span>${label}</span>`);
  return markup`
    <article class="su-training card" data-training="${id}" data-training-state="${status}">
      <header><div><small class="eyebrow">${eyebrow}</small><h4>${name}</h4></div>
        <span class="badge">${completed ? 'สำเร็จ' : `${doneOf(primary)}/${primary.objectives.length}`}</span></header>
      ${note(bonus())}
      ${others.length > 0 && note('ทำครบเพียง 1 เส้นทาง · ในเส้นทางที่เลือกต้องครบทุกเป้าหมาย')}
      ${trainingPathMarkup(primary, { showLabel: others.length > 0 || !primary.legacy })}
      ${
        others.length > 0 &&
        markup`<details id="su-training-paths-${id}"><summary>เส้นทางอื่น · ${labels}</summary>
          ${others.map((path) => trainingPathMarkup(path))}</details>`
      }
    </article>`;
}

export function careerTrainingMarkup(role: Career, active: boolean, pointGuide: string, rankGuide: string): Markup {
  // Takes the last six entries in reverse: of eight, entries 8 down to 3 are shown. slice makes a
  // new array, so reverse leaves the role's own list untouched.
  const gains = listOf(role.progression?.recent).slice(-RECENT).reverse();
  const done = role.training.filter(({ completed }) => completed).length;
  return markup`
    <header class="su-page-head">${survivorArt('systems', 'training')}
      <div><h3>ฝึก ${role.name} จากอะไร?</h3>
        <p>${active ? 'EXP เข้าอาชีพที่กำลังใช้อยู่' : 'บันทึกและใช้อาชีพนี้ก่อน · ผลงานตอนนี้เข้าอาชีพที่ใช้อยู่'}</p></div></header>
    <div class="su-cards">${practicePicks(role.id).map(
      (row) =>
        markup`<article class="card"><span>${row.label}</span> <strong>+${figure(row.xp, 2)} EXP</strong>${note(practiceNote(row))}</article>`,
    )}</div>
    ${note(`ใช้สกิลแล้วเกิดผลงานจริงจึงได้ EXP · การกดเปล่าและรักษาตัวเองไม่เพิ่มความชำนาญ · ${pointGuide}`)}
    <details id="su-practice-sources-${role.id}"><summary>แหล่ง EXP ทั้งหมดและเงื่อนไข</summary>
      <table><thead><tr><th>ผลงาน</th><th>EXP / หน่วย</th></tr></thead><tbody>${rolePracticeGuide(role.id).map(
        (row) =>
          markup`<tr><td><strong>${row.label}</strong><small>${practiceNote(row)}</small></td><td>${figure(row.xp, 2)}</td></tr>`,
      )}</tbody></table>
      ${note(`แต้มรวมต่อสกิล: ${rankGuide} · ความชำนาญสูงสุด Lv.${SURVIVOR_BUILD_RULES.maxMastery} / ${figure(MASTERY_XP.at(-1), 2)} EXP`)}
    </details>
    ${title('เส้นทางฝึกอาชีพ', `${done} / ${role.training.length} งานสำเร็จ`)}
    ${note('รับโบนัสอัตโนมัติเมื่อครบทั้งระดับและเป้าหมาย · โบนัสเพิ่มได้ถึงเพดานความชำนาญ · ไม่ต้องกดรับซ้ำ')}
    <div class="su-trainings">${role.training.map((training) => trainingCardMarkup(training, role))}</div>
    ${
      gains.length > 0 &&
      markup`<details id="su-practice-recent-${role.id}"><summary>ผลงานล่าสุดที่ได้รับ EXP</summary>${gains.map(
        ({ label, gained }) =>
          markup`<p><span>${label || 'ผลงานที่เกมนับเครดิต'}</span> <b>+${figure(gained, 2)} EXP</b></p>`,
      )}</details>`
    }`;
}
