import { graphemes } from './graphemes.ts';

export interface NameplatePlate {
  /** Painted for the current pixel ratio. */
  canvas: HTMLCanvasElement;
  width: number;
  height: number;
  /** Width without the badge beside the frame. */
  frameWidth: number;
  theme?: PlateTheme;
  groupImageUrl?: string;
}

export type PlateTheme = 'creator' | 'diamond';

/** A name plate to place in this frame. */
export interface NameplateItem {
  id: string;
  /** The point above the head. */
  x: number;
  y: number;
  priority: number;
  /** Called only if the plate may be shown. */
  getPlate(): NameplatePlate;
  opacity?: number;
}

/** A box on screen; x and y are its upper left corner. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface PlacedPlate extends Omit<NameplateItem, 'getPlate'>, Box {
  plate: NameplatePlate;
}

const NARROW = 760;
const CONSIDERED = 48;
/** Added priority of plates shown in the last frame, so that they don't flicker. */
const STAYS = 0.25;
const ALWAYS_SHOWN = 3;
/** The priority of the player's own plate. */
const OWN = 4;
const GAP = 5;

export const overlap = (a: Box, b: Box): boolean =>
  a.x < b.x + b.width + GAP && b.x < a.x + a.width + GAP && a.y < b.y + b.height + GAP && b.y < a.y + a.height + GAP;

/** Areas that plates must not cover. */
export interface Surroundings {
  /** The player's own figure, which only the own plate may cover. */
  figure?: Box;
  /** HUD widgets: plates that would be cut by them are left out, except the player's own. */
  covered?: readonly Box[];
}

/** Chooses and places plates by priority, so that none overlap. */
export function layoutNameplates(
  items: readonly NameplateItem[],
  width: number,
  height: number,
  previous: ReadonlySet<string> = new Set(),
  { figure, covered = [] }: Surroundings = {},
): PlacedPlate[] {
  const budget = width <= NARROW ? 12 : 20;
  const rank = ({ id, priority }: NameplateItem): number => priority + (previous.has(id) ? STAYS : 0);
  const placed: PlacedPlate[] = [];
  const ordered = [...items].sort((a, b) => rank(b) - rank(a) || (a.id < b.id ? -1 : 1));
  for (const item of ordered.slice(0, CONSIDERED)) {
    if (placed.length >= budget) break;
    const box = boxOf(item);
    if (box.x + box.width <= 0 || box.x >= width || box.y + box.height <= 0 || box.y >= height) continue;
    box.x = Math.max(4, Math.min(width - 4 - box.width, box.x));
    box.y = Math.max(4, box.y);
    const own = item.priority >= OWN;
    const others = figure && !own ? [figure, ...placed] : placed;
    if (item.priority >= ALWAYS_SHOWN) moveFree(box, others);
    else if (others.some((other) => overlap(box, other))) continue;
    if (!own && covered.some((widget) => overlap(box, widget))) continue;
    placed.push(box);
  }
  return placed;
}

function boxOf(item: NameplateItem): PlacedPlate {
  const plate = item.getPlate();
  const { id, priority, opacity } = item;
  const { width, height } = plate;
  const x = Math.round(item.x - width / 2);
  const y = Math.round(item.y - 8 - height);
  return { id, priority, opacity, plate, width, height, x, y };
}

/** Moves a box above everything that it would cover, or below if there is no room. */
export function moveFree(box: Box, placed: readonly Box[]): void {
  const covered = (): Box | undefined => placed.find((other) => overlap(box, other));
  for (let other = covered(); other; other = covered()) {
    box.y = other.y - box.height - 6;
    if (box.y < 4) box.y = Math.max(4, ...placed.map((plate) => plate.y + plate.height + 6));
  }
}

export type Measure = (text: string) => number;

/** Splits a name into lines if it is too wide, without separating Thai letters from their marks. */
export function playerNameLines(name: string, measure: Measure, maxWidth: number): string[] {
  const lines = [''];
  for (const letter of graphemes(name)) {
    const line = lines.at(-1)!;
    if (line && measure(line + letter) > maxWidth) lines.push(letter);
    else lines[lines.length - 1] = line + letter;
  }
  return lines;
}

export const CITY_EVENT = { id: 'city-builder', title: 'กิจกรรมช่วยกันอัปเมือง' };

interface Titled {
  id?: string;
  label?: string;
  name?: string;
  groupName?: string;
}

/** The single line of an NPC's plate: with the group's name if that fits, shortened if necessary. */
export function nameplateTitle(entity: Titled, measure: Measure, maxWidth = 148): string {
  const event = entity.id === CITY_EVENT.id;
  const primary = (event ? CITY_EVENT.title : (entity.label ?? entity.name ?? '')).slice(0, 80);
  const whole = !event && !entity.label && entity.groupName ? `${primary} · ${entity.groupName}` : primary;
  if (measure(whole) <= maxWidth) return whole;
  if (measure(primary) <= maxWidth) return primary;
  const letters = graphemes(primary);
  while (letters.length && measure(`${letters.join('')}…`) > maxWidth) letters.pop();
  return `${letters.join('')}…`;
}
