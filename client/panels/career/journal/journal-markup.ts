import { ITEMS } from '../../../../shared/items/rules.ts';
import { minutesAndSeconds } from '../../../../shared/kit/numbers.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { Position } from '../../../../shared/types/world.ts';
import { MAPS } from '../../../../shared/world/world.ts';
import { wholeSeconds } from '../../../core/server-clock.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { figure } from '../../../language/numbers.ts';

/** Markup helpers shared by all views of the journal. */

/** Lists come from the server as arrays or as objects with the rows as values. */
export type Rows<T> = readonly T[] | Readonly<Record<string, T>> | null | undefined;

export const listOf = <T>(rows: Rows<T>): readonly T[] => (Array.isArray(rows) ? rows : Object.values(rows ?? {}));

/** For numbers that are never negative; a missing one counts as 0. */
export const number = (value: unknown): string => figure(Math.max(0, Number(value) || 0));

/** Formats a stat; chances and percentages are stored as fractions of 1. */
export const statValue = (key: string, value: unknown): string =>
  /Percent|Chance/.test(key) ? `${figure(Number(value) * 100, 2)}%` : figure(value, 2);

export const remaining = (until: unknown, now: unknown): number =>
  wholeSeconds((Number(until) || 0) - (Number(now) || 0));

export const clock = (seconds: number): string => minutesAndSeconds(Math.max(0, seconds));

/** The whole seconds until a moment of server time, as a clock shows them. */
export const countdown = (until: unknown, now: unknown): string => clock(remaining(until, now));

export const title = (name: string, note?: string): Markup => markup`
  <header class="su-section-heading"><h3>${name}</h3>${note && markup`<p>${note}</p>`}</header>`;

export const empty = (text: string): Markup => markup`<p class="su-empty">${text}</p>`;

export const note = (text: string | Markup): Markup => markup`<p class="muted">${text}</p>`;

interface ButtonOptions {
  disabled?: boolean;
  /** Whether it is the main button of its card. */
  primary?: boolean;
  pressed?: boolean;
  /** Data for the handler, written as `data-` attributes. */
  data?: Readonly<Record<string, string | number | undefined>>;
  className?: string;
}

const attributes = (data: ButtonOptions['data'] = {}): Markup =>
  markup`${Object.entries(data).map(([name, value]) => value !== undefined && markup` data-${name}="${value}"`)}`;

/** A button of the journal; `action` names its handler in `journal-actions`. */
export const button = (
  action: string,
  label: string | Markup,
  { disabled, primary, pressed, data, className }: ButtonOptions = {},
): Markup => markup`
  <button type="button" class="su-button ${className ?? (primary ? 'su-primary button' : 'button-quiet')}"
    data-up-action="${action}"${attributes(data)}${pressed !== undefined && markup` aria-pressed="${String(pressed)}"`}${flag('disabled', disabled)}>${label}</button>`;

type Place = Partial<Position> | null | undefined;

/** A button that leads to a place, if there is a way. */
export function navButton(place: Place, label: string): Markup {
  if (!place?.mapId) return NOTHING;
  const { mapId, x, y, channel } = place;
  const exact = Number.isFinite(x) && Number.isFinite(y);
  return button('navigate', label, { data: { map: mapId, ...(exact && { x, y }), channel: channel || undefined } });
}

/** Progress as text, with a bar if there is a target. */
export function progressBar(label: string, value: unknown, max: unknown): Markup {
  const most = Math.max(1, Number(max) || 1);
  return markup`<progress aria-label="${label}" max="${most}" value="${Math.max(0, Number(value) || 0)}"></progress>`;
}

export const meter = (label: string, current: unknown, target: unknown): Markup => markup`
  <div class="su-meter"><span>${label}</span> <b>${number(current)} / ${number(target)}</b>
    ${progressBar(label, current, target)}</div>`;

export const itemName = (type: unknown): string => own(ITEMS, type)?.name ?? (type ? String(type) : 'ของใช้');

export const mapName = (id: unknown): string => own(MAPS, id)?.label ?? (id ? String(id) : 'ไม่ทราบพื้นที่');

/** Item types whose picture stands for a whole group of items. */
const STAND_INS: Readonly<Record<string, string>> = {
  weapon: 'crowbar',
  equipment: 'jacket',
  bag: 'backpack',
  serum: 'serum1',
};

export const nativeIcon = (type: unknown, classes?: string): Markup =>
  itemIcon(own(ITEMS, type) ? (type as string) : (own(STAND_INS, type) ?? 'scrap'), classes);
