/*
 * Builds the atlas as markup without touching the document, except for raiseTowns, which changes
 * pins that already exist. atlasPage puts the heading, tools, legend and empty containers around
 * cityMap, which stacks the painting, zones, roads, pins and title on one board. Nodes give their
 * positions as shares of the board: pins use them as percentages, roads and zones as board pixels,
 * so they meet at the same places. The data attributes carry the ids and commands by which the
 * elements can be found later.
 */
import { own } from '../../shared/kit/own.ts';
import type { Point } from '../../shared/types/world.ts';
import { MAPS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { atlasAreaKind, type AtlasEdge, type AtlasNetwork, type AtlasNode } from './atlas-network.ts';
import { atlasZoneCells } from './atlas-presentation.ts';

/** Markup of the world atlas: the city with districts, roads and pins, and the page around it. */

/** Size of the map in pixels. */
export const BOARD = { width: 3200, height: 2134 };
const PAINTING = '/assets/story-atlas-v1/bangkok-metropolis-v5.png';

/** Pictures of the two towns, shown on the map and on their cards. */
export const HUB_ART: Readonly<Record<string, string>> = {
  shelter: '/assets/town-buildings-service-v1/storage.png',
  nonthaburi: '/assets/expansion-bangphlat-draft/buildings/bangphlat-haven-exterior.png',
};

/**
 * A node at 0.25, 0.5 lands on 800, 1067.
 */
export const onBoard = ({ x, y }: Point): Point => ({ x: x * BOARD.width, y: y * BOARD.height });

export const line = (a: Point, b: Point, className = ''): Markup =>
  markup`<line class="${className}" x1="${a.x}" y1="${a.y}" x2="${b.x}" y2="${b.y}" />`;

/**
 * Both ends of the edge must be among the places, as onBoard throws on a missing node.
 */
function road({ id, a, b }: AtlasEdge, places: ReadonlyMap<string, AtlasNode>): Markup {
  const [from, to] = [onBoard(places.get(a)!), onBoard(places.get(b)!)];
  // Dots at the quarters of the way: between x = 800 and 1600 they sit at 1000, 1200 and 1400.
  const steps = [0.25, 0.5, 0.75].map(
    (share) =>
      markup`<circle class="story-step" cx="${from.x + (to.x - from.x) * share}" cy="${from.y + (to.y - from.y) * share}" r="5" />`,
  );
  // SVG paints in document order, so the wider context of the road comes first: the border below,
  // the line over it and the dots on top.
  return markup`<g class="story-road" data-road="${id}">${line(from, to, 'story-road-border')}${line(from, to)}${steps}</g>`;
}

/**
 * The button takes its accessible name from the label alone, so the hidden marker is not read out
 * with each pin. An area without an entry in MAPS gets the class planned.
 */
const pin = ({ id, title, x, y }: AtlasNode): Markup => markup`
  <button type="button" class="story-pin ${atlasAreaKind(MAPS[id])}"
    data-pin="${id}" style="left: ${x * 100}%; top: ${y * 100}%" aria-labelledby="pin-${id}">
    <i class="story-orb"></i><span class="story-label" id="pin-${id}">${title}</span>
    <span class="story-current-marker" id="here-${id}" aria-hidden="true">คุณอยู่ที่นี่</span></button>`;

/** The scrollable map, with or without a title. */
export function cityMap({ nodes, edges }: AtlasNetwork, title?: Markup): Markup {
  const { width, height } = BOARD;
  const places = new Map(nodes.map((node) => [node.id, node]));
  // The viewBox has the size of the board, so shapes are given in board pixels. The layers are
  // hidden from screen readers, which get the names from the pins.
  const layer = (name: string, content: Markup[] = []): Markup =>
    markup`<svg class="${name}" viewBox="0 0 ${width} ${height}" aria-hidden="true">${content}</svg>`;
  // Four tints are used in turn, so the fifth zone, with i = 4, is zone-0 again.
  const zones = atlasZoneCells(nodes, width, height).map(
    ({ id, points }, i) =>
      markup`<polygon class="story-zone-tint zone-${i % 4}" data-zone="${id}" points="${points.join(' ')}" />`,
  );
  // Without other rules in the styles, later layers cover earlier ones, so the pins must follow
  // the roads and zones. The layer story-leaders starts empty.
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
        ${layer('story-leaders')}${nodes.map(pin)}${title}</div></div></div>`;
}

/** Shows the two towns' pictures and names on the drawer's map. */
export function raiseTowns(pins: ReadonlyMap<string, HTMLElement>): void {
  // Meant to run once for a set of pins, as a second run would insert the pictures again.
  for (const [id, button] of pins) {
    const art = own(HUB_ART, id);
    button.classList.add(art ? 'story-hub' : 'compact');
    if (art)
      button.insertAdjacentHTML(
        'afterbegin',
        markup`<img class="story-hub-art" src="${art}" alt="" draggable="false" />`.text,
      );
  }
}

/**
 * The first word of each pair is a class. Apart from current, these are the kinds that
 * atlasAreaKind gives the pins, so legend and pins can share their colours.
 */
const KINDS = [
  ['safe', 'เมืองปลอดภัย'],
  ['pve', 'พื้นที่อันตราย'],
  ['planned', 'กำลังขยาย'],
  ['current', '↓ ตำแหน่งของคุณ'],
  ['beginner', 'พื้นที่เริ่มต้น'],
] as const;

const FILTERS = [
  ['all', 'ทั้งหมด'],
  ['safe', 'เมืองปลอดภัย'],
  ['pve', 'พื้นที่อันตราย'],
] as const;

/**
 * The numbers are counted from the network, so they follow the map data.
 */
const cityWords = ({ nodes, edges }: AtlasNetwork) => ({
  title: 'กรุงเทพฯ หลังการระบาด',
  about: 'พื้นที่เดิม · ฝั่งธนบุรี · แนวพื้นที่กำลังขยาย',
  total: `${nodes.length} พื้นที่เปิดแล้ว`,
  legend: [
    ...KINDS.map(([kind, name]) => markup`<span class="story-kind ${kind}">${name}</span>`),
    markup`<span>${edges.length} ทางเชื่อม · ประตูที่มีอยู่จริง</span>`,
  ],
});

/**
 * Has the same keys as the result of cityWords, so atlasPage can take either. Its numbers are
 * fixed text.
 */
const DUNGEON_WORDS = {
  title: 'แผนที่ดันเจี้ยน',
  about: 'สำนักดาบคุ้งซากุระ · ทางเข้าที่คลองเตย',
  total: '1 ดันเจี้ยน',
  legend: ['◆ ดันเจี้ยนเงาซากุระ', '↓ ตำแหน่งของคุณ', 'เส้นสีทอง · ทางไปคลองเตย'].map((text) => markup`<span>${text}</span>`),
};

/**
 * The name is kept out of automatic page translation.
 */
const MAP_TITLE = markup`
  <p class="story-map-title"><b translate="no">VESPERUN</b><small>กรุงเทพฯ · แผนผังเส้นทาง</small></p>`;

/** The atlas on a page, where everything that the drawer shows in popups is around the map. */
export function atlasPage(network: AtlasNetwork, dungeons: boolean): Markup {
  // The flag changes only the words and whether there are filters. The map shows the given network
  // either way, so the caller must pass the one that fits.
  const { title, about, total, legend } = dungeons ? DUNGEON_WORDS : cityWords(network);
  // aria-pressed is written as the word true or false, since a button without the attribute is not
  // announced as a toggle. The filter all is pressed at first.
  const filters = FILTERS.map(
    ([kind, name]) =>
      markup`<button type="button" data-filter="${kind}" aria-pressed="${String(kind === 'all')}">${name}</button>`,
  );
  // The results and the detail are in place from the start though still empty, because screen
  // readers announce a live region when its content changes later.
  return markup`
    <header class="story-heading"><div><small class="eyebrow">บันทึกเส้นทางของผู้รอดชีวิต</small>
      <h3>${title}</h3><p class="muted">${about}</p></div><b class="story-total">${total}</b></header>
    <div class="story-toolbar">
      <label class="field">ค้นหาพื้นที่ <input type="search" placeholder="ชื่อเมืองหรือย่าน…" aria-label="ค้นหาพื้นที่" /></label>
      ${!dungeons && markup`<div class="tabs story-filters">${filters}</div>`}
      <div class="story-tools">
        <button type="button" class="icon-button" data-tool="in" aria-label="ซูมเข้า">＋</button>
        <button type="button" class="icon-button" data-tool="out" aria-label="ซูมออก">−</button>
        <button type="button" class="button-quiet" data-tool="fit">ภาพรวม</button>
        <button type="button" class="button-quiet" data-tool="locate">ฉันอยู่ไหน</button></div></div>
    <div class="story-layout">
      <div class="story-map">${cityMap(network, MAP_TITLE)}
        <p class="story-legend">${legend}</p>
        <div class="story-results" aria-label="พื้นที่ที่ค้นพบ" aria-live="polite"></div></div>
      <article class="story-detail story-place" aria-live="polite"></article></div>
    <p class="muted story-note">แผนที่ภาพรวมเพื่ออ่านเส้นทาง · ระยะในภาพไม่ใช่ระยะเดินจริง · พื้นที่กำลังขยายยังไม่เปิดให้เดินทาง</p>`;
}
