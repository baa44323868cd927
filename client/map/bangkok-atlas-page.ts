/*
 * Builds the HTML of the atlas as markup values, without touching the document or keeping state.
 * `bangkokPage` makes the frame once, with an empty card, and `regionCard` makes the card's
 * content for each selection. The two share the words for players and readers, and both take names
 * from the region data. The mounting code finds its elements again through the data attributes
 * written here, such as `data-region`, `data-show`, `data-link` and `data-zoom`, so these names
 * have to change on both sides together.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { own } from '../../shared/kit/own.ts';
import type { WorldLink, WorldObject } from '../../shared/types/world.ts';
import { EDGE_NAMES, MAPS, objectsOn, WORLD_LINKS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import type { WorldAtlasOptions } from './atlas-mount.ts';
import { ATLAS_SIZE, atlasPoint, BANGKOK_REGIONS, CONTEXT_LABELS, levelLabel } from './bangkok-atlas-data.ts';

/** Markup of the encyclopedia's atlas: the map with pins and routes, a list, and a region's card. */

export const ZOOM_STEP = 1.25;

const CITY = EXPANSION_RUNTIME_ENABLED
  ? {
      title: 'ชานเมืองสู่มหานคร',
      line: 'ประเวศ → เมืองบางพลัด',
      note: 'เส้นทางจากประเวศสู่เมืองบางพลัด · เขตเมืองใหม่ผ่านด่านคอนเทนเนอร์ท่าเรือ · ประตูไป–กลับต่อเฉพาะพื้นที่ข้างเคียง',
    }
  : {
      title: 'กรุงเทพฯ และปริมณฑล',
      line: 'ฝั่งธนบุรี ถึงรังสิต',
      note: 'แผนที่ภาพรวมกรุงเทพฯ–ปริมณฑล ปรับระยะเพื่อการเล่น · ย่านใหม่ยังไม่เปิดให้เดินทาง · ภาพ Pixel Art ฉบับปรับปรุง · ชุมชน คลอง สวนและเขตกักกันตรงกับเส้นทางปัจจุบัน',
    };

/**
 * Each pair is a class and a text. An empty class leaves a plain span without a sample of the
 * colour or line.
 */
const LEGEND = [
  ['story-kind safe', 'เมืองปลอดภัย'],
  ['story-kind pve', 'พื้นที่ PvE'],
  ['story-kind open', 'กรอบทึบ · เปิดแล้ว'],
  ['', '◇ กรอบประ · ยังไม่เปิด'],
  ['story-line', '┄ สีเทาสว่าง · เส้นเชื่อมพื้นที่เปิดแล้ว'],
  ['story-line chosen', '┄ สีส้มทอง · เส้นทางที่เลือก'],
  ['', 'ลากเลื่อน · ซูม · เลือกพื้นที่'],
].map(([kind, text]) => markup`<span class="${kind}">${text}</span>`);

const CITY_WORDS = {
  ...CITY,
  start: markup`จุดเริ่มต้น <b>ประเวศ</b><small>เครือข่ายพื้นที่รอดชีวิต</small>`,
  legend: LEGEND,
};

/**
 * Typed after `CITY_WORDS`, so that `bangkokPage` can take either set and a text added to one has
 * to be added to the other.
 */
const DUNGEON_WORDS: typeof CITY_WORDS = {
  title: 'แผนที่ดันเจี้ยน',
  line: CITY.line,
  start: markup`เลือกหมุดเพื่อเดินไปหรืออ่านรายละเอียด`,
  legend: [markup`<span>◆ ทางเข้าดันเจี้ยน · ลากเลื่อน / ซูมแผนที่</span>`],
  note: 'แผนที่เดิม แสดงเฉพาะทางเข้าดันเจี้ยน',
};

/** Texts for the start of routes: the player's position or the first town. */
const PLAYER = {
  locate: 'ตำแหน่งของคุณ',
  from: 'จากตำแหน่งของคุณ',
  here: '● คุณอยู่ในพื้นที่นี้',
  open: 'เปิดพื้นที่ที่คุณอยู่',
};
/**
 * Used when the atlas is shown in the wiki, where routes are described from the first town instead
 * of a player's position.
 */
const READER: typeof PLAYER = {
  locate: 'เมืองเริ่มต้น',
  from: 'จากเมืองประเวศ',
  here: '● เมืองเริ่มต้น',
  open: 'เปิดเมืองเริ่มต้น',
};

/**
 * Requires a map with a level range. Both callers use it only for zones other than `safe`, so a
 * safe town needs no range.
 */
const levels = (id: string): string => `Lv. ${levelLabel(MAPS[id]!.levelRange!)}`;

/**
 * Turns a fraction into a CSS length relative to the board, for example 0.5 into "50%".
 */
const share = (value: number): string => `${value * 100}%`;

interface PinWords {
  title: string;
  danger: string;
}

/**
 * In dungeon mode each pin gets these words in place of its region's title and levels.
 */
const DUNGEON_PIN: PinWords = {
  title: 'เงาซากุระ',
  danger: 'Lv. 8–10 · PvE',
};

const regionPin = (id: string): PinWords => ({
  title: BANGKOK_REGIONS[id]!.title,
  danger: MAPS[id]!.zone === 'safe' ? 'SAFE ZONE' : `${levels(id)} · PvE`,
});

/**
 * Needs an id that is both in `BANGKOK_REGIONS` and in `MAPS`, because neither lookup has a
 * fallback. The words are passed in, so the same pin serves regions and the dungeon. The marker
 * for the player's position is part of each pin's markup; the mounting code says which pin is
 * meant by setting the class `current`.
 */
function pin(id: string, { title, danger }: PinWords): Markup {
  const { x, y, icon } = BANGKOK_REGIONS[id]!;
  return markup`
    <button type="button" class="story-pin ${MAPS[id]!.zone}" data-region="${id}"
      style="left: ${share(x)}; top: ${share(y)}" aria-label="${title} · ${danger}">
      <i class="story-orb" aria-hidden="true">${icon}</i>
      <span class="story-label"><b>${title}</b><small>${danger}</small></span>
      <span class="story-current-marker" aria-hidden="true">คุณอยู่ที่นี่</span></button>`;
}

/**
 * The position is the label's own fraction, as for pins. Labels without an id, such as the
 * neighbours of the first atlas, get an empty `data-future`.
 */
const district = ({ id, x, y, name }: (typeof CONTEXT_LABELS)[number]): Markup => markup`
  <p class="bangkok-district" data-future="${id ?? ''}" style="left: ${share(x)}; top: ${share(y)}">${name}
    <small>พื้นที่สำหรับอัปเดตในอนาคต</small></p>`;

/**
 * A link counts only if both of its ends are among the ids. This also protects `routes`, since
 * `atlasPoint` fails for an id that has no region.
 */
export const regionLinks = (ids: readonly string[]): WorldLink[] =>
  WORLD_LINKS.filter(({ a, b }) => ids.includes(a) && ids.includes(b));

function routes(ids: readonly string[]): Markup[] {
  // Only the first id of a link is kept. It goes into `data-link`, which is compared with the
  // portals' `worldLink` when a route is highlighted.
  return regionLinks(ids).map(({ a, b, ids: [link] }) => {
    const [from, to] = [atlasPoint(a), atlasPoint(b)];
    const line = (name: string): Markup =>
      markup`<line class="${name}" x1="${from.x}" y1="${from.y}" x2="${to.x}" y2="${to.y}" />`;
    // SVG paints in document order, so the border has to come first to lie beneath the road
    // itself.
    return markup`<g class="story-road" data-link="${link}">${line('story-road-border')}${line('')}</g>`;
  });
}

/**
 * Lays out the whole page for the given ids, which supply the pins, the roads and the list alike.
 * The board has the atlas's full size in pixels and the same numbers in the `viewBox`, so road
 * ends in pixels meet pins placed by percentages. The two zoom buttons carry factors that undo
 * each other, 1.25 and 1 / 1.25 = 0.8; the one for zooming in comes first, and the mounting code
 * relies on that order. Dungeon mode leaves out district labels and roads.
 */
export function bangkokPage(ids: readonly string[], { dungeons, wiki }: WorldAtlasOptions): Markup {
  const { title, line, start, legend, note } = dungeons ? DUNGEON_WORDS : CITY_WORDS;
  const { width, height } = ATLAS_SIZE;
  return markup`
    <header class="bangkok-head"><div><small class="eyebrow" translate="no">VESPERUN / SURVIVOR ATLAS</small>
        <h3>${title}</h3><p>${line}</p></div>
      <p class="bangkok-start">${start}</p></header>
    <div class="bangkok-tools">
      <button type="button" class="icon-button" data-zoom="${ZOOM_STEP}" aria-label="ซูมแผนที่โลกเข้า">＋</button>
      <button type="button" class="icon-button" data-zoom="${1 / ZOOM_STEP}" aria-label="ซูมแผนที่โลกออก">−</button>
      <button type="button" class="button-quiet" data-fit>ภาพรวม</button>
      <button type="button" class="button-quiet" data-locate>${(wiki ? READER : PLAYER).locate}</button><output></output></div>
    <div class="bangkok-main">
      <div class="story-viewport" tabindex="0" role="region"
        aria-label="แผนที่กรุงเทพมหานครและปริมณฑล ถึงฝั่งธนบุรีและรังสิต ลากเพื่อเลื่อน หมุนล้อเพื่อซูม"><div class="story-extent">
        <div class="story-board" style="width: ${width}px; height: ${height}px">
          <img class="story-painting" src="/assets/bangkok-atlas/bangkok-current-v3.png" draggable="false"
            alt="ภาพแผนที่กรุงเทพฯ และปริมณฑลสไตล์ Pixel Art ครอบคลุมฝั่งธนบุรีถึงรังสิต มีแม่น้ำเจ้าพระยา ถนน คลองและชุมชน" />
          ${!dungeons && CONTEXT_LABELS.map(district)}
          <svg class="story-paths" viewBox="0 0 ${width} ${height}" aria-hidden="true">${!dungeons && routes(ids)}</svg>
          <svg class="story-leaders" viewBox="0 0 ${width} ${height}" aria-hidden="true"></svg>
          ${ids.map((id) => pin(id, dungeons ? DUNGEON_PIN : regionPin(id)))}</div></div></div>
      <p class="bangkok-compass" aria-hidden="true"><b>N</b>✧<small>เหนือ</small></p>
      <p class="bangkok-cartouche" translate="no">GREATER BANGKOK<small>THAILAND · DAY 47</small></p>
      <article class="bangkok-card" aria-live="polite"></article></div>
    <p class="bangkok-legend">${legend}</p>
    <nav class="bangkok-list" aria-label="เลือกพื้นที่">${ids.map(
      (id) =>
        markup`<button type="button" class="button-quiet" data-show="${id}">${BANGKOK_REGIONS[id]!.title}</button>`,
    )}</nav>
    <p class="muted bangkok-note">${note}</p>`;
}

/**
 * A portal can lead to a map without a region in the atlas; then the name given by the portal
 * itself is used. The object must have a destination.
 */
const nameOf = ({ destination }: WorldObject): string =>
  own(BANGKOK_REGIONS, destination!.mapId)?.title ?? destination!.name;

/** A region's card with the route from the given map. */
export function regionCard(id: string, from: string, route: readonly WorldObject[], wiki: boolean): Markup {
  const words = wiki ? READER : PLAYER;
  const { title, subtitle } = BANGKOK_REGIONS[id]!;
  const { zone, description } = MAPS[id]!;
  const safe = zone === 'safe';
  // The route lists portals, not places, so the starting map is put in front: two portals give
  // three stops.
  const stops = [own(MAPS, from)?.label, ...route.map(nameOf)];
  // Prepared in any case, but the card shows it only if the route has at least one portal. Readers
  // of the wiki get no travel button, because they have no character to send.
  const way = markup`
    <section><h4>${words.from} · ${route.length} Portal</h4>
      <p>${stops.map((stop, i) => markup`${i > 0 && ' › '}<span>${stop}</span>`)}</p>
      ${!wiki && markup`<button type="button" class="button" data-travel>เดินทางไปพื้นที่นี้</button>`}
      <small class="muted">เดินทางผ่านพื้นที่ที่เชื่อมกันทีละจุด</small></section>`;
  // Only portals on a map's edge count as neighbours. Their buttons carry `data-region` like the
  // pins, so pressing one selects that neighbour through the same handler.
  const borders = objectsOn(id).filter(({ edge }) => edge);
  return markup`
    <small class="eyebrow">${safe ? 'HOME / จุดเริ่มต้น' : 'EXPLORE / พื้นที่สำรวจ'}</small>
    <h3>${title}</h3><p class="muted">${subtitle}</p>
    <p><span class="badge story-zone ${zone}">${safe ? 'เมืองปลอดภัย · ไม่มีซอมบี้' : `PvE · ${levels(id)}`}</span></p>
    ${route.length ? way : markup`<p class="story-here">${words.here}</p>`}
    <div class="story-place-actions">
      <button type="button" class="button" data-open="${id}">ดูแผนที่พื้นที่นี้</button>
      <button type="button" class="button-quiet" data-open="${from}">${words.open}</button></div>
    <section><h4>เส้นทางที่เชื่อมถึง</h4><div class="story-neighbours">${borders.map(
      (gate) => markup`<button type="button" class="button-quiet" data-region="${gate.destination!.mapId}">
        <span>${nameOf(gate)}</span><small>Portal ขอบ${EDGE_NAMES[gate.edge!]}</small></button>`,
    )}</div></section>
    <details><summary>เกี่ยวกับพื้นที่</summary><p>${description}</p></details>`;
}
