import type { Point, Rect } from '../../shared/types/world.ts';
import { type AtlasEdge, type AtlasNode, placeAtlasLabels, type PlacedPinLabel } from './atlas-network.ts';
import { placeCityAtlasLabels } from './atlas-presentation.ts';
import { BOARD, line, onBoard } from './world-atlas-page.ts';

/** Puts the names of areas where they can be read, whatever the zoom; a line leads back to the pin. */

export interface NamedCity {
  board: HTMLElement;
  nodes: readonly AtlasNode[];
  edges: readonly AtlasEdge[];
  pins: ReadonlyMap<string, HTMLElement>;
}

const scaled = (node: Point, zoom: number): Point => {
  const { x, y } = onBoard(node);
  return { x: x * zoom, y: y * zoom };
};

function measured({ pins }: NamedCity, node: AtlasNode, zoom: number) {
  const { offsetWidth: width, offsetHeight: height } = pins.get(node.id)!.querySelector<HTMLElement>('.story-label')!;
  return { id: node.id, ...scaled(node, zoom), width, height };
}

/** The names of the towns keep clear of pins and roads. */
export function nameTowns(city: NamedCity, towns: readonly AtlasNode[], zoom: number, viewport: Rect): void {
  const { nodes, edges } = city;
  const spots = new Map(nodes.map((node) => [node.id, scaled(node, zoom)]));
  const placed = placeCityAtlasLabels(
    towns.map((town) => measured(city, town, zoom)),
    [...spots.values()],
    edges.map(({ a, b }) => ({ a: spots.get(a)!, b: spots.get(b)! })),
    { width: BOARD.width * zoom, height: BOARD.height * zoom, viewport },
  );
  moveNames(city.board, city.pins, placed, zoom);
}

/** Over the player's own pin a sign says so; it takes the room of three pins. */
export const signOver = ({ x, y }: Point): Point[] => [-34, 0, 34].map((dx) => ({ x: x + dx, y: y - 34 }));

/** The names of many areas keep clear of pins and of each other. The first is the player's own; the rest is silent. */
export function nameAreas(city: NamedCity, named: readonly AtlasNode[], zoom: number): void {
  const ids = new Set(named.map(({ id }) => id));
  for (const [id, pin] of city.pins) pin.classList.toggle('compact', !ids.has(id));
  const pins = city.nodes.map((node) => scaled(node, zoom));
  const placed = placeAtlasLabels(
    named.map((node) => measured(city, node, zoom)),
    [...pins, ...signOver(scaled(named[0]!, zoom))],
  );
  moveNames(city.board, city.pins, placed, zoom);
}

/** Moves each name to its place, and draws the line; all in pixels as shown. */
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
