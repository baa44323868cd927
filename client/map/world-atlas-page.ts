import { own } from '../../shared/kit/own.ts';
import type { Point } from '../../shared/types/world.ts';
import { MAPS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/markup.ts';
import { atlasAreaKind, type AtlasEdge, type AtlasNode } from './atlas-network.ts';
import { atlasZoneCells } from './atlas-presentation.ts';

/** What the world atlas is made of: the painted city with its districts, roads and pins, its tools and its popups. */

/** The board, in pixels at full size. */
export const BOARD = { width: 3200, height: 2134 };
const PAINTING = '/assets/story-atlas-v1/bangkok-metropolis-v5.png';

/** The two towns that everybody looks for stand on the map themselves. */
export const HUB_ART: Readonly<Record<string, string>> = {
  shelter: '/assets/town-buildings-service-v1/storage.png',
  nonthaburi: '/assets/expansion-bangphlat-draft/buildings/bangphlat-haven-exterior.png',
};

export const onBoard = ({ x, y }: Point): Point => ({ x: x * BOARD.width, y: y * BOARD.height });

export const line = (a: Point, b: Point, className = ''): Markup =>
  markup`<line class="${className}" x1="${a.x}" y1="${a.y}" x2="${b.x}" y2="${b.y}" />`;

const icon = (path: string): Markup => markup`
  <svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true" fill="none" stroke="currentColor" stroke-width="2"
    stroke-linecap="round" stroke-linejoin="round"><path d="${path}" /></svg>`;

const TOOLS = [
  ['in', 'ซูมเข้า', 'M12 5v14M5 12h14'],
  ['out', 'ซูมออก', 'M5 12h14'],
  ['fit', 'ภาพรวม', 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5'],
  ['locate', 'ตำแหน่งของฉัน', 'M12 2v5M12 17v5M2 12h5M17 12h5M12 7a5 5 0 1 0 0 10 5 5 0 0 0 0-10'],
] as const;

function road({ id, a, b }: AtlasEdge, places: ReadonlyMap<string, AtlasNode>): Markup {
  const [from, to] = [onBoard(places.get(a)!), onBoard(places.get(b)!)];
  const steps = [0.25, 0.5, 0.75].map(
    (share) =>
      markup`<circle class="story-step" cx="${from.x + (to.x - from.x) * share}" cy="${from.y + (to.y - from.y) * share}" r="5" />`,
  );
  return markup`<g class="story-road" data-road="${id}">${line(from, to, 'story-road-border')}${line(from, to)}${steps}</g>`;
}

const pin = ({ id, title, x, y }: AtlasNode): Markup => markup`
  <button type="button" class="story-pin ${atlasAreaKind(MAPS[id])} ${own(HUB_ART, id) ? 'story-hub' : 'compact'}"
    data-pin="${id}" style="left: ${x * 100}%; top: ${y * 100}%" aria-labelledby="pin-${id}">
    ${own(HUB_ART, id) && markup`<img class="story-hub-art" src="${HUB_ART[id]}" alt="" draggable="false" />`}
    <i class="story-orb"></i><span class="story-label" id="pin-${id}">${title}</span>
    <span class="story-current-marker" id="here-${id}" aria-hidden="true">คุณอยู่ที่นี่</span></button>`;

export const atlasPage = (nodes: readonly AtlasNode[], edges: readonly AtlasEdge[]): Markup => {
  const { width, height } = BOARD;
  const places = new Map(nodes.map((node) => [node.id, node]));
  const layer = (name: string, content: Markup[] = []): Markup =>
    markup`<svg class="${name}" viewBox="0 0 ${width} ${height}" aria-hidden="true">${content}</svg>`;
  const zones = atlasZoneCells(nodes, width, height).map(
    ({ id, points }, i) =>
      markup`<polygon class="story-zone-tint zone-${i % 4}" data-zone="${id}" points="${points.join(' ')}" />`,
  );
  return markup`
    <div class="story-viewport" tabindex="0" role="region"
      aria-label="แผนที่กรุงเทพฯ ลากเพื่อเลื่อน จีบนิ้วหรือหมุนล้อเพื่อซูม"><div class="story-extent">
      <div class="story-board" style="width: ${width}px; height: ${height}px">
        <img class="story-painting" src="${PAINTING}" draggable="false"
          alt="ภาพมุมสูงของกรุงเทพฯ หลังการระบาด แม่น้ำ ถนนและตึกร้าง" />
        ${layer('story-zones', zones)}
        ${layer(
          'story-paths',
          edges.map((edge) => road(edge, places)),
        )}
        ${layer('story-leaders')}${nodes.map(pin)}</div></div></div>
    <div class="story-tools">${TOOLS.map(
      ([tool, name, path]) =>
        markup`<button type="button" class="icon-button" data-tool="${tool}" title="${name}" aria-label="${name}">${icon(path)}</button>`,
    )}</div>
    <button type="button" class="icon-button story-menu-toggle" title="ค้นหาและกรองแผนที่" aria-label="ค้นหาและกรองแผนที่"
      aria-haspopup="dialog">${icon('M11 4a7 7 0 1 0 0 14 7 7 0 0 0 0-14M16 16l4.5 4.5')}</button>
    <dialog class="dialog story-menu-popup" aria-label="ค้นหาและกรองแผนที่">
      <header><h3>ค้นหาพื้นที่</h3>
        <button type="button" class="icon-button" data-close aria-label="ปิดเมนูแผนที่">×</button></header>
      <input type="search" placeholder="ชื่อเมืองหรือย่าน…" aria-label="ค้นหาพื้นที่" />
      <select class="story-filter-select" aria-label="ประเภทพื้นที่"><option value="all">ทั้งหมด</option>
        <option value="safe">เมืองปลอดภัย</option><option value="pve">พื้นที่อันตราย</option></select>
      <div class="story-results" aria-label="พื้นที่ที่ค้นพบ" aria-live="polite"></div></dialog>
    <dialog class="dialog story-detail">
      <button type="button" class="icon-button story-detail-close" data-close aria-label="ปิดรายละเอียด">×</button>
      <article class="story-place"></article></dialog>`;
};
