import type { Point, Rect } from '../../shared/types/world.ts';
import {
  type AtlasEdge,
  type AtlasNode,
  clearOf,
  labelsBelow,
  placeAtlasLabels,
  type PlacedPinLabel,
} from './atlas-network.ts';
import { placeCityAtlasLabels } from './atlas-presentation.ts';
import { BOARD, line, onBoard } from './world-atlas-page.ts';

/** Places the names of areas so that they are readable at every zoom, with a line to their pin. */

export interface NamedCity {
  board: HTMLElement;
  nodes: readonly AtlasNode[];
  edges: readonly AtlasEdge[];
  pins: ReadonlyMap<string, HTMLElement>;
}

/** Size of the picture above a town's pin. */
const TOWN_PICTURE = { w: 56, h: 48 };

const scaled = (node: Point, zoom: number): Point => {
  const { x, y } = onBoard(node);
  return { x: x * zoom, y: y * zoom };
};

function measured({ pins }: NamedCity, node: AtlasNode, zoom: number) {
  const { offsetWidth: width, offsetHeight: height } = pins.get(node.id)!.querySelector<HTMLElement>('.story-label')!;
  return { id: node.id, ...scaled(node, zoom), width, height };
}

/** Shows the names of these areas only. */
function showNames({ pins }: NamedCity, areas: readonly { id: string }[]): void {
  const ids = new Set(areas.map(({ id }) => id));
  for (const [id, pin] of pins) pin.classList.toggle('compact', !ids.has(id));
}

export interface NamesOfCity {
  towns: readonly AtlasNode[];
  /** Areas named if the towns leave room, in order of priority. */
  others: readonly AtlasNode[];
  /** The player's area. */
  current: AtlasNode;
}

/** Places the towns' names so that they cover no pins or roads. */
export function nameCity(city: NamedCity, names: NamesOfCity, zoom: number, viewport: Rect): void {
  const { nodes, edges } = city;
  const { towns, others } = names;
  const spots = new Map(nodes.map((node) => [node.id, scaled(node, zoom)]));
  showNames(city, [...towns, ...others]);
  const placed = placeCityAtlasLabels(
    towns.map((town) => measured(city, town, zoom)),
    [...spots.values()],
    edges.map(({ a, b }) => ({ a: spots.get(a)!, b: spots.get(b)! })),
    { width: BOARD.width * zoom, height: BOARD.height * zoom, viewport },
  );
  const named = [...placed, ...nameWhereFree(city, names, placed, zoom)];
  showNames(city, named);
  moveNames(city.board, city.pins, named, zoom);
}

function nameWhereFree(
  city: NamedCity,
  { towns, others, current }: NamesOfCity,
  townNames: readonly PlacedPinLabel[],
  zoom: number,
): PlacedPinLabel[] {
  const here = scaled(current, zoom);
  const taken = [
    ...city.nodes.map((node) => scaled(node, zoom)),
    ...signOver(towns.includes(current) ? { x: here.x, y: here.y - TOWN_PICTURE.h } : here),
    ...townNames.flatMap(across),
    ...towns.flatMap((town) => {
      const { x, y } = scaled(town, zoom);
      return across({ x: x - TOWN_PICTURE.w / 2, y: y - 8 - TOWN_PICTURE.h, ...TOWN_PICTURE });
    }),
  ];
  const names = others.map((area) => measured(city, area, zoom));
  // Directly below its pin, a name can't be mistaken for that of another one.
  const below = clearOf(taken, labelsBelow(names));
  const rest = names.filter(({ id }) => !below.some((label) => label.id === id));
  const left = [...taken, ...below.flatMap(across)];
  return [...below, ...clearOf(left, placeAtlasLabels(rest, left))];
}

/** Points that cover a box, when each takes the room of a pin. */
function across({ x, y, w, h }: Rect): Point[] {
  const steps = Math.ceil(w / 34);
  return Array.from({ length: steps }, (_, i) => ({ x: x + ((i + 0.5) * w) / steps, y: y + h / 2 }));
}

/** The points covered by the sign above the player's pin. */
export const signOver = ({ x, y }: Point): Point[] => [-34, 0, 34].map((dx) => ({ x: x + dx, y: y - 34 }));

/**
 * Places the names of many areas so that they cover neither pins nor each other. The first is the player's. Areas not
 * listed stay without a name.
 */
export function nameAreas(city: NamedCity, named: readonly AtlasNode[], zoom: number): void {
  showNames(city, named);
  const pins = city.nodes.map((node) => scaled(node, zoom));
  const placed = placeAtlasLabels(
    named.map((node) => measured(city, node, zoom)),
    [...pins, ...signOver(scaled(named[0]!, zoom))],
  );
  moveNames(city.board, city.pins, placed, zoom);
}

/** Moves the names and draws their lines, in screen pixels. */
export function moveNames(
  board: HTMLElement,
  pins: ReadonlyMap<string, HTMLElement>,
  placed: readonly PlacedPinLabel[],
  zoom: number,
): void {
  const lines = placed.map(({ id, x, y, w, h, dx, dy }) => {
    pins.get(id)!.style.setProperty('--dx', `${dx}px`);
    pins.get(id)!.style.setProperty('--dy', `${dy}px`);
    const name = { x: (x + w / 2) / zoom, y: (y + h / 2) / zoom };
    return line({ x: name.x - dx / zoom, y: name.y - dy / zoom }, name).text;
  });
  board.querySelector('.story-leaders')!.innerHTML = lines.join('');
}
