/*
 * Builds the card of one area as markup from its map record, the edges of the atlas and a route
 * worked out by the caller. It handles no clicks: the buttons only carry `data-detail`,
 * `data-travel` and `data-area`, which the code that shows the card must act on.
 */
import { own } from '../../shared/kit/own.ts';
import type { MapRecord, WorldObject } from '../../shared/types/world.ts';
import { MAPS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { atlasAreaKind, type AtlasEdge, type AtlasNode } from './atlas-network.ts';
import { levelLabel } from './bangkok-atlas-data.ts';
import { HUB_ART } from './world-atlas-page.ts';

const zoneChip = (map: MapRecord): string => {
  const kind = atlasAreaKind(map);
  if (kind === 'safe') return 'เมืองปลอดภัย';
  // The `!` relies on a level range being present on each map that is neither safe nor for
  // beginners.
  return kind === 'beginner' ? 'พื้นที่เริ่มต้น' : `Lv. ${levelLabel(map.levelRange!)}`;
};

/**
 * The area's `x` and `y` are fractions, written into the cover's style as percentages: 0.25
 * becomes 25%.
 */
export interface AreaView {
  area: AtlasNode;
  areas: ReadonlyMap<string, AtlasNode>;
  edges: readonly AtlasEdge[];
  /** The player's map, and the portals on the route from there. */
  current: string;
  /**
   * Empty when there is no way to show, which hides both the travel button and the list of stops.
   */
  route: readonly WorldObject[];
  /** In the encyclopedia, without buttons for walking. */
  wiki: boolean;
}

/** The card of an area: description, route and neighbouring areas. */
export function areaCard({ area: { id, title, x, y }, areas, edges, current, route, wiki }: AreaView): Markup {
  const map = MAPS[id]!;
  // Each object on the route must have a destination. Two portals leading to B and then C give the
  // stops B and C; the list puts the current map in front, so it has one entry more than the
  // portals counted in its summary.
  const stops = route.map(({ destination }) => destination!.mapId);
  // Falls back from the atlas title to the map's label and last to the bare id, so a map outside
  // the atlas still gets a name.
  const nameOf = (mapId: string): string => areas.get(mapId)?.title ?? own(MAPS, mapId)?.label ?? mapId;
  // An edge has no direction, so the area may stand at either end: for B, the edges A–B and B–C
  // give A and C.
  const neighbours = edges.flatMap(({ a, b }) => (a === id ? [b] : b === id ? [a] : []));
  return markup`
    <header class="story-place-cover" style="--place-x: ${x * 100}%; --place-y: ${y * 100}%">
      <small class="story-place-eyebrow">กรุงเทพฯ · บันทึกการสำรวจ</small>
      ${own(HUB_ART, id) && markup`<img class="story-place-building" src="${HUB_ART[id]}" alt="" />`}<h3>${title}</h3></header>
    <div class="story-place-content">
      <p class="story-place-status"><span class="badge story-zone ${atlasAreaKind(map)}">${zoneChip(map)}</span>
        ${id === current && markup`<span class="story-here">★ คุณอยู่ที่นี่</span>`}</p>
      <p class="story-place-description">${map.description}</p>
      <div class="story-place-actions">
        <button type="button" class="button-quiet" data-detail>ดูภายในพื้นที่</button>
        ${!wiki && route.length > 0 && markup`<button type="button" class="button" data-travel>เดินตามเส้นทางนี้ →</button>`}</div>
      ${
        route.length > 0 &&
        markup`<details class="story-route"><summary>เส้นทางจากคุณ · ${route.length} ประตู</summary>
          <ol>${[current, ...stops].map((stop) => markup`<li>${nameOf(stop)}</li>`)}</ol></details>`
      }
      <section class="story-connections"><h4>พื้นที่ที่เชื่อมกัน</h4><div class="story-neighbours">
        ${neighbours.map(
          (area) =>
            markup`<button type="button" class="button-quiet" data-area="${area}"><span>${nameOf(area)}</span> ›</button>`,
        )}</div></section></div>`;
}
