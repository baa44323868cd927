/*
 * Turns a board's key into a small inline SVG, and draws the eye of the privacy marks in the same
 * way. Each icon is just the data of a single path, so one helper can wrap them all, and colour
 * and line width are left to the stylesheet through the class.
 */
import { own } from '../../../../shared/kit/own.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';

/** An icon for each leaderboard, on a grid of 24. */

const STAR = 'm12 3.5 2.6 5.4 5.9.8-4.3 4.1 1 5.9-5.2-2.8-5.2 2.8 1-5.9-4.3-4.1 5.9-.8z';

/**
 * Keys are the boards' keys. Separate strokes share one string, each starting with its own M; a
 * lowercase m is absolute only at the very start of a path, so later strokes use the capital
 * letter.
 */
const DRAWINGS: Readonly<Record<string, string>> = {
  exp: STAR,
  online: 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM12 7.5V12l3.2 2',
  groups: 'M6 21V4M6 4.5h12l-2.6 4L18 12.5H6',
  combat: 'm4 4 11.5 11.5M20 4 8.5 15.5M13 18l5-5M6 13l5 5M16.5 16.5 20 20M7.5 16.5 4 20',
  dodge: 'M5 20c0-5 7-4 7-8s-5-4-5-8M14 20c0-5 5-4 5-8M16 9l3-3 2.5 3.5',
  medical: 'M9.5 4h5v5.5H20v5h-5.5V20h-5v-5.5H4v-5h5.5z',
  toughness: 'M12 3.5 19.5 6v6c0 4.5-3 7.2-7.5 8.7C7.5 19.2 4.5 16.5 4.5 12V6zM8.5 12l2.5 2.5 4.5-5',
  fitness:
    'M12 20C5 15.5 3 12 3 8.8 3 6 5 4.5 7.3 4.5c2 0 3.7 1 4.7 3 1-2 2.7-3 4.7-3C19 4.5 21 6 21 8.8c0 3.2-2 6.7-9 11.2zM5 11.5h4l1.5-2.5 2.5 5 1.5-2.5h4.5',
  fishing: 'M15 3v10.5a4.5 4.5 0 0 1-9 0V12l3 2.5M15 3h-2M15 3h2',
  crafting: 'M13 6 9 10 4.5 5.5 8.5 3.5zM10.5 8.5 19 17l-2.5 2.5L8 11M20 4.5l-3.5 3.5M14 20l-3-3',
  zombieKills:
    'M12 3.5c-4.7 0-7.5 3-7.5 7 0 2.8 1.3 4.5 3.5 5.7V20h8v-3.8c2.2-1.2 3.5-2.9 3.5-5.7 0-4-2.8-7-7.5-7zM8.5 11h2M13.5 11h2M12 14v1M10.5 20v-2M13.5 20v-2',
  gold: 'M12 4c4 0 7 1.1 7 2.5S16 9 12 9 5 7.9 5 6.5 8 4 12 4zM5 6.5V12c0 1.4 3 2.5 7 2.5s7-1.1 7-2.5V6.5M5 12v5.5C5 18.9 8 20 12 20s7-1.1 7-2.5V12',
  careerHunter: 'M12 5a7 7 0 1 0 0 14 7 7 0 0 0 0-14zM12 2.5V8M12 16v5.5M2.5 12H8M16 12h5.5',
  careerMedic: 'M4 8h16v11.5H4zM9 8V4.5h6V8M12 11v5.5M9.3 13.8h5.4',
  careerEngineer: 'M20 7a4.5 4.5 0 0 1-6 5.5L7 19.5 4.5 17l7-7A4.5 4.5 0 0 1 17 4l-2.5 2.5 3 3z',
  careerRunner: 'M14.5 4.5h.01M8 9l4-1.5 2.5 3 3.5 1M12.5 7.8 10 13l3.5 2.5-1 5M10 13l-1.5 4-4 .5',
  careerScavenger:
    'M9 4h6l-1.5 3.5C18 9.5 19.5 13 19.5 16c0 2.5-1.5 4-4 4h-7c-2.5 0-4-1.5-4-4 0-3 1.5-6.5 6-8.5zM9 8h6',
  rescue:
    'M12 12v8.5M9 20.5h6M12 10.5a1 1 0 1 0 0 .01M8.5 14a5 5 0 0 1 0-7M15.5 14a5 5 0 0 0 0-7M5.7 16.5a8.5 8.5 0 0 1 0-12M18.3 16.5a8.5 8.5 0 0 0 0-12',
  dungeon: 'M4.5 20.5V11a7.5 7.5 0 0 1 15 0v9.5M9 20.5V11M12 20.5V9.5M15 20.5V11M3 20.5h18',
  bossWins: 'm4 8 4 4 4-7 4 7 4-4-1.5 9.5h-13zM5.5 20.5h13',
};

/**
 * The drawing is hidden from screen readers, so the element around it has to carry the name or
 * label.
 */
const drawing = (lines: string, className: string): Markup =>
  markup`<svg class="${className}" viewBox="0 0 24 24" aria-hidden="true"><path d="${lines}" /></svg>`;

/**
 * A board without a drawing gets the star, so a new category works before it has an icon.
 */
export const boardIcon = (board: string): Markup => drawing(own(DRAWINGS, board) ?? STAR, 'board-icon');

/**
 * The strike of privacyMark is appended to this string. Its absolute M starts a new stroke from
 * corner to corner, wherever the eye's outline ended.
 */
const EYE =
  'M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12zM12 9.2a2.8 2.8 0 1 0 0 5.6 2.8 2.8 0 0 0 0-5.6z';

/** An eye, crossed out if names are hidden. */
export const privacyMark = (hidden: boolean): Markup => drawing(hidden ? `${EYE}M4 20 20 4` : EYE, 'board-icon');
