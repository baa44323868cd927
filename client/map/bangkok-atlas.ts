import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { own } from '../../shared/kit/own.ts';
import type { WorldObject } from '../../shared/types/world.ts';
import { EDGE_NAMES, findPortalRoute, MAPS, objectsOn, WORLD_LINKS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/markup.ts';
import { press } from '../kit/press.ts';
import { LARGEST, mountBoard } from './atlas-board.ts';
import { ATLAS_SIZE, atlasPoint, BANGKOK_REGIONS, CONTEXT_LABELS, levelLabel } from './bangkok-atlas-data.ts';

/** The atlas of the encyclopedia. Nobody walks here: every way is counted from the town where the game begins. */

const START = 'shelter';
const STEP = 1.25;
const NARROW = 500;

const TEXTS = EXPANSION_RUNTIME_ENABLED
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

const LEGEND = [
  'เมืองปลอดภัย',
  'พื้นที่ PvE',
  'กรอบทึบ · เปิดแล้ว',
  '◇ กรอบประ · ยังไม่เปิด',
  '┄ สีเทาสว่าง · เส้นเชื่อมพื้นที่เปิดแล้ว',
  '┄ สีส้มทอง · เส้นทางที่เลือก',
  'ลากเลื่อน · ซูม · เลือกพื้นที่',
];

const regionIds = (): string[] => Object.keys(BANGKOK_REGIONS).filter((id) => Object.hasOwn(MAPS, id));

const danger = (id: string): string => {
  const { zone, levelRange } = MAPS[id]!;
  return zone === 'safe' ? 'SAFE ZONE' : `Lv. ${levelLabel(levelRange!)} · PvE`;
};

const share = (value: number): string => `${value * 100}%`;

function pin(id: string): Markup {
  const { x, y, title, icon } = BANGKOK_REGIONS[id]!;
  return markup`
    <button type="button" class="story-pin ${MAPS[id]!.zone}" data-region="${id}"
      style="left: ${share(x)}; top: ${share(y)}" aria-label="${MAPS[id]!.label}">
      <i class="story-orb" aria-hidden="true">${icon}</i>
      <span class="story-label"><b>${title}</b><small>${danger(id)}</small></span></button>`;
}

function routes(ids: readonly string[]): Markup[] {
  return WORLD_LINKS.filter(({ a, b }) => ids.includes(a) && ids.includes(b)).map(({ a, b, ids: [link] }) => {
    const [from, to] = [atlasPoint(a), atlasPoint(b)];
    const line = (name: string): Markup =>
      markup`<line class="${name}" x1="${from.x}" y1="${from.y}" x2="${to.x}" y2="${to.y}" />`;
    return markup`<g class="story-road" data-link="${link}">${line('story-road-border')}${line('')}</g>`;
  });
}

const page = (ids: readonly string[]): Markup => markup`
  <header class="bangkok-head"><div><small class="eyebrow" translate="no">VESPERUN / SURVIVOR ATLAS</small>
      <h3>${TEXTS.title}</h3><p>${TEXTS.line}</p></div>
    <p class="bangkok-start">จุดเริ่มต้น <b>ประเวศ</b><small>เครือข่ายพื้นที่รอดชีวิต</small></p></header>
  <div class="bangkok-tools">
    <button type="button" class="icon-button" data-zoom="${STEP}" aria-label="ซูมแผนที่โลกเข้า">＋</button>
    <button type="button" class="icon-button" data-zoom="${1 / STEP}" aria-label="ซูมแผนที่โลกออก">−</button>
    <button type="button" class="button-quiet" data-fit>ภาพรวม</button>
    <button type="button" class="button-quiet" data-show="${START}">เมืองเริ่มต้น</button><output></output></div>
  <div class="bangkok-main">
    <div class="story-viewport" tabindex="0" role="region"
      aria-label="แผนที่กรุงเทพมหานครและปริมณฑล ถึงฝั่งธนบุรีและรังสิต ลากเพื่อเลื่อน หมุนล้อเพื่อซูม"><div class="story-extent">
      <div class="story-board" style="width: ${ATLAS_SIZE.width}px; height: ${ATLAS_SIZE.height}px">
        <img class="story-painting" src="/assets/bangkok-atlas/bangkok-current-v3.png" draggable="false"
          alt="ภาพแผนที่กรุงเทพฯ และปริมณฑลสไตล์ Pixel Art ครอบคลุมฝั่งธนบุรีถึงรังสิต มีแม่น้ำเจ้าพระยา ถนน คลองและชุมชน" />
        ${CONTEXT_LABELS.map(
          ({ id, x, y, name }) => markup`<p class="bangkok-district" data-future="${id ?? ''}"
            style="left: ${share(x)}; top: ${share(y)}">${name}<small>พื้นที่สำหรับอัปเดตในอนาคต</small></p>`,
        )}
        <svg class="story-paths" viewBox="0 0 ${ATLAS_SIZE.width} ${ATLAS_SIZE.height}" aria-hidden="true">${routes(ids)}</svg>
        ${ids.map(pin)}</div></div></div>
    <p class="bangkok-compass" aria-hidden="true"><b>N</b>✧<small>เหนือ</small></p>
    <p class="bangkok-cartouche" translate="no">GREATER BANGKOK<small>THAILAND · DAY 47</small></p>
    <article class="bangkok-card" aria-live="polite"></article></div>
  <p class="bangkok-legend">${LEGEND.map((text) => markup`<span>${text}</span>`)}</p>
  <nav class="bangkok-list" aria-label="เลือกพื้นที่">${ids.map(
    (id) => markup`<button type="button" class="button-quiet" data-show="${id}">${BANGKOK_REGIONS[id]!.title}</button>`,
  )}</nav>
  <p class="muted bangkok-note">${TEXTS.note}</p>`;

const nameOf = ({ destination }: WorldObject): string =>
  own(BANGKOK_REGIONS, destination!.mapId)?.title ?? destination!.name;

function card(id: string, route: readonly WorldObject[]): Markup {
  const { title, subtitle } = BANGKOK_REGIONS[id]!;
  const { zone, description } = MAPS[id]!;
  const safe = zone === 'safe';
  const way = markup`
    <section><h4>จากเมืองประเวศ · ${route.length} Portal</h4>
      <p>${[MAPS[START]!.label, ...route.map(nameOf)].map((stop, i) => markup`${i > 0 && ' › '}<span>${stop}</span>`)}</p>
      <small class="muted">เดินทางผ่านพื้นที่ที่เชื่อมกันทีละจุด</small></section>`;
  const borders = objectsOn(id).filter(({ edge }) => edge);
  return markup`
    <small class="eyebrow">${safe ? 'HOME / จุดเริ่มต้น' : 'EXPLORE / พื้นที่สำรวจ'}</small>
    <h3>${title}</h3><p class="muted">${subtitle}</p>
    <p><span class="badge story-zone ${zone}">${safe ? 'เมืองปลอดภัย · ไม่มีซอมบี้' : danger(id)}</span></p>
    ${route.length ? way : markup`<p class="story-here">● เมืองเริ่มต้น</p>`}
    <div class="story-place-actions">
      <button type="button" class="button" data-open="${id}">ดูแผนที่พื้นที่นี้</button>
      <button type="button" class="button-quiet" data-open="${START}">เปิดเมืองเริ่มต้น</button></div>
    <section><h4>เส้นทางที่เชื่อมถึง</h4><div class="story-neighbours">${borders.map(
      (gate) => markup`<button type="button" class="button-quiet" data-region="${gate.destination!.mapId}">
        <span>${nameOf(gate)}</span><small>Portal ขอบ${EDGE_NAMES[gate.edge!]}</small></button>`,
    )}</div></section>
    <details><summary>เกี่ยวกับพื้นที่</summary><p>${description}</p></details>`;
}

/** Fills the element with the atlas, which hands over the map that somebody wants to read about. The answer takes it down. */
export function mountWorldAtlas(host: HTMLElement, onDetail: (mapId: string) => void): () => void {
  const ids = regionIds();
  host.classList.add('bangkok-atlas');
  host.innerHTML = page(ids).text;
  const part = <T extends Element = HTMLElement>(selector: string): T => host.querySelector<T>(selector)!;
  const [closer, farther] = host.querySelectorAll<HTMLButtonElement>('[data-zoom]');
  const viewport = part('.story-viewport');
  const narrow = viewport.clientWidth < NARROW;

  const board = mountBoard({
    viewport,
    size: ATLAS_SIZE,
    onMove(zoom, _view, smallest) {
      part('output').textContent = `${Math.round(zoom * 100)}%`;
      part('.story-board').classList.toggle('story-overview', zoom < 0.2);
      closer!.disabled = zoom >= LARGEST;
      farther!.disabled = zoom <= smallest + 0.001;
    },
  });

  function select(id: string): void {
    const route = findPortalRoute(START, id);
    const passed = new Set(route.map(({ worldLink }) => worldLink));
    for (const button of host.querySelectorAll<HTMLElement>('.story-pin, .bangkok-list button')) {
      const chosen = (button.dataset.region ?? button.dataset.show) === id;
      button.classList.toggle('selected', chosen);
      button.setAttribute('aria-pressed', String(chosen));
    }
    for (const road of host.querySelectorAll<SVGElement>('.story-road'))
      road.classList.toggle('active', passed.has(road.dataset.link));
    part('.bangkok-card').innerHTML = card(id, route).text;
  }

  const focus = (id: string): void => board.focus(atlasPoint(id), narrow ? 0.57 : 0.43);

  press(host, '[data-region]', ({ dataset }) => select(dataset.region!));
  press(host, '[data-show]', ({ dataset }) => {
    select(dataset.show!);
    focus(dataset.show!);
  });
  press(host, '[data-open]', ({ dataset }) => onDetail(dataset.open!));
  press(host, '[data-zoom]', ({ dataset }) => board.zoomBy(Number(dataset.zoom)));
  press(host, '[data-fit]', () => board.fit());
  part<HTMLImageElement>('.story-painting').addEventListener('error', () => {
    part('.bangkok-note').textContent = 'ยังโหลดภาพแผนที่ไม่ได้ กรุณาเปิดหน้าใหม่อีกครั้ง';
  });

  select(START);
  if (narrow) focus(START);
  return board.dispose;
}
