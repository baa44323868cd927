/*
 * Turns quest objectives, rewards and sentences into markup, keeping no state, so the caller
 * decides when to draw and which texts to pass.
 */
import type { QuestObjective } from '../../../shared/types/quests.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';

/** Markup shared by all views of quests. */

export type Step = Pick<QuestObjective, 'label' | 'location' | 'current' | 'total' | 'done'>;

/**
 * `step` is a constant declared further down, so this may be called only after the module has
 * loaded.
 */
export const steps = (objectives: readonly Step[]): Markup =>
  markup`<ul class="quest-steps">${objectives.map(step)}</ul>`;

/**
 * The tick follows `done` alone, not the numbers: 2 of 5 with `done` set would show ✓ beside 2/5.
 * The spoken label repeats the count in words.
 */
const step = ({ label, location, current, total, done }: Step): Markup => markup`
  <li class="${done ? 'done' : ''}">
    <i aria-hidden="true">${done ? '✓' : '○'}</i>
    <span><span>${label}</span><small>${location}</small></span>
    <b role="img" aria-label="${current} จาก ${total}">${current}/${total}</b>
  </li>`;

export const rewards = (heading: string, lines: readonly string[]): Markup => markup`
  <div class="quest-rewards"><h4>${heading}</h4><ul>${lines.map((line) => markup`<li>${line}</li>`)}</ul></div>`;

/** Sentences separated by dots, each translated on its own. */
export const sentences = (texts: readonly string[]): Markup =>
  markup`<p class="quest-sentences">${texts.map((text, i) => markup`${i > 0 && markup`<i> · </i>`}<span>${text}</span>`)}</p>`;

/** An objective with its progress. */
export const progressLine = ({ label, current, total }: Step): Markup =>
  markup`<span>${label}</span> · ${current}/${total}`;
