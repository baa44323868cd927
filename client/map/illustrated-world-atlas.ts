import { SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import { own } from '../../shared/kit/own.ts';
import type { MapRecord, Point, Rect, WorldObject } from '../../shared/types/world.ts';
import { findPortalRoute, MAPS, WORLD_LINKS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/markup.ts';
import { press } from '../kit/press.ts';
import { matchesLocalizedText } from '../language/i18n.ts';
import { mountBoard } from './atlas-board.ts';
import { areaOf, atlasAreaKind, type AtlasEdge, type AtlasNode, buildAtlasNetwork } from './atlas-network.ts';
import { atlasZoneCells, metropolitanAtlasNode, placeCityAtlasLabels } from './atlas-presentation.ts';
import { compact, mountAtlasWindow } from './atlas-window.ts';
import { BANGKOK_REGIONS, levelLabel } from './bangkok-atlas-data.ts';
import { dungeonEntries, type MapActions, showDungeonChoice } from './dungeon-atlas.ts';

/** The world as the drawer shows it first: the painted city, a pin for every area, and a card for the one chosen. */

const SIZE = { width: 3200, height: 2134 };
const PAINTING = '/assets/story-atlas-v1/bangkok-metropolis-v5.png';
const STEP = 1.25;
const CLOSE = 0.8;
const FAR = 0.65;

/** The two towns that everybody looks for stand on the map themselves. */
const HUB_ART: Readonly<Record<string, string>> = {
  shelter: '/assets/town-buildings-service-v1/storage.png',
  nonthaburi: '/assets/expansion-bangphlat-draft/buildings/bangphlat-haven-exterior.png',
};

const DUNGEON = 'เงาซากุระ';
const DUNGEON_PLACE = 'เงาซากุระ · คลองเตย';

export interface WorldAtlasOptions extends MapActions {
  playerMap(): string;
  /** Shows one area from above. */
  onDetail(mapId: string): void;
  /** Chosen first, if it is on the atlas. */
  initial?: string;
  /** Shows only the way to the dungeon. */
  dungeons: boolean;
}

const onBoard = ({ x, y }: Point): Point => ({ x: x * SIZE.width, y: y * SIZE.height });

const line = (a: Point, b: Point, className = ''): Markup =>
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
    data-pin="${id}" style="left: ${x * 100}%; top: ${y * 100}%" aria-label="${title}">
    ${own(HUB_ART, id) && markup`<img class="story-hub-art" src="${HUB_ART[id]}" alt="" draggable="false" />`}
    <i class="story-orb"></i><span class="story-label">${title}</span>
    <span class="story-current-marker" aria-hidden="true">คุณอยู่ที่นี่</span></button>`;

const page = (nodes: readonly AtlasNode[], edges: readonly AtlasEdge[]): Markup => {
  const { width, height } = SIZE;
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

const zoneChip = (map: MapRecord): string => {
  const kind = atlasAreaKind(map);
  if (kind === 'safe') return 'เมืองปลอดภัย';
  return kind === 'beginner' ? 'พื้นที่เริ่มต้น' : `Lv. ${levelLabel(map.levelRange!)}`;
};

/** Fills the drawer with the atlas; the answer takes it down. */
export function mountWorldAtlas(
  host: HTMLElement,
  { playerMap, onDetail, initial, dungeons, ...actions }: WorldAtlasOptions,
): () => void {
  const network = buildAtlasNetwork(BANGKOK_REGIONS, MAPS, WORLD_LINKS);
  const { edges } = network;
  const nodes = network.nodes.filter(({ open }) => open).map(metropolitanAtlasNode);
  const areas = new Map(nodes.map((node) => [node.id, node]));
  const dungeonMap = dungeonEntries()[0]?.mapId ?? 'khlongtoei';
  const currentArea = (): string => areaOf(playerMap(), MAPS, new Set(areas.keys())) ?? 'shelter';
  let selected = initial && areas.has(initial) ? initial : currentArea();

  const root = document.createElement('div');
  root.className = dungeons ? 'story-atlas story-dungeon-mode' : 'story-atlas';
  root.innerHTML = page(nodes, edges).text;
  host.append(root);
  const part = <T extends Element = HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const pins = new Map(
    [...root.querySelectorAll<HTMLButtonElement>('.story-pin')].map((pin) => [pin.dataset.pin!, pin]),
  );
  const card = part('.story-place');
  const search = part<HTMLInputElement>('input');
  const filter = part<HTMLSelectElement>('select');

  if (dungeons) showOnlyDungeon();
  const popups = mountAtlasWindow(root, () => (dungeons ? SAMURAI.name : areas.get(selected)!.title));
  const board = mountBoard({ viewport: part('.story-viewport'), size: SIZE, onMove: placeNames });

  function showOnlyDungeon(): void {
    for (const [id, pin] of pins) {
      if (id === dungeonMap) {
        pin.classList.add('dungeon');
        pin.setAttribute('aria-label', 'ดันเจี้ยนเงาซากุระ · คลองเตย');
        pin.querySelector('.story-label')!.textContent = DUNGEON;
      } else {
        pin.disabled = true;
        pin.classList.toggle('dungeon-context', id !== currentArea());
      }
    }
  }

  /** The names of the towns keep clear of pins and roads at every zoom; a line leads back to the pin. */
  function placeNames(zoom: number, viewport: Rect): void {
    part('.story-board').classList.toggle('story-overview', zoom < FAR);
    const shown = (id: string): Point => {
      const { x, y } = onBoard(areas.get(id)!);
      return { x: x * zoom, y: y * zoom };
    };
    const names = Object.keys(HUB_ART).map((id) => {
      const { offsetWidth: width, offsetHeight: height } = pins.get(id)!.querySelector<HTMLElement>('.story-label')!;
      return { id, ...shown(id), width, height };
    });
    const placed = placeCityAtlasLabels(
      names,
      nodes.map(({ id }) => shown(id)),
      edges.map(({ a, b }) => ({ a: shown(a), b: shown(b) })),
      { width: SIZE.width * zoom, height: SIZE.height * zoom, viewport },
    );
    for (const { id, dx, dy } of placed) {
      pins.get(id)!.style.setProperty('--dx', `${dx}px`);
      pins.get(id)!.style.setProperty('--dy', `${dy}px`);
    }
    part('.story-leaders').innerHTML = placed
      .map(({ id, dx, dy }) => {
        const from = onBoard(areas.get(id)!);
        return line(from, { x: from.x + dx / zoom, y: from.y + dy / zoom }).text;
      })
      .join('');
  }

  function select(id: string): void {
    selected = dungeons ? dungeonMap : id;
    const route = findPortalRoute(playerMap(), selected);
    const current = currentArea();
    for (const [area, pin] of pins) {
      pin.classList.toggle('selected', area === selected);
      pin.setAttribute('aria-pressed', String(area === selected));
      pin.classList.toggle('current', area === current);
      if (area === current) pin.setAttribute('aria-current', 'location');
      else pin.removeAttribute('aria-current');
    }
    const passed = new Set(route.map(({ worldLink }) => worldLink));
    for (const { id: edge, routeIds } of edges)
      part(`[data-road="${edge}"]`).classList.toggle(
        'active',
        routeIds.some((link) => passed.has(link)),
      );
    if (dungeons) showDungeonChoice(card, actions);
    else card.innerHTML = describe(areas.get(selected)!, route, current).text;
    popups.refresh();
  }

  function describe({ id, title, x, y }: AtlasNode, route: readonly WorldObject[], current: string): Markup {
    const map = MAPS[id]!;
    const stops = route.map(({ destination }) => destination!.mapId);
    const nameOf = (mapId: string): string => areas.get(mapId)?.title ?? own(MAPS, mapId)?.label ?? mapId;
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
          ${route.length > 0 && markup`<button type="button" class="button" data-travel>เดินตามเส้นทางนี้ →</button>`}
          <button type="button" class="button-quiet" data-detail>ดูภายในพื้นที่</button></div>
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

  function listResults(): void {
    const matches = nodes.filter(({ id, title }) => {
      const wanted = !dungeons || id === dungeonMap;
      const named = matchesLocalizedText(search.value, title, dungeons ? DUNGEON : '');
      return wanted && named && (filter.value === 'all' || atlasAreaKind(MAPS[id]) === filter.value);
    });
    for (const [id, pin] of pins)
      pin.classList.toggle('muted', !matches.some((match) => match.id === id) && !(dungeons && id === currentArea()));
    const rows = matches.map(
      ({ id, title }) =>
        markup`<button type="button" class="button-quiet" data-result="${id}">${dungeons ? DUNGEON_PLACE : title}</button>`,
    );
    part('.story-results').innerHTML = markup`${rows.length ? rows : 'ไม่พบพื้นที่ · ลองใช้ชื่อย่าน'}`.text;
  }

  const goTo = (id: string): void => board.focus(onBoard(areas.get(id)!), CLOSE);

  press(root, '[data-pin]', (pin) => {
    select(pin.dataset.pin!);
    popups.open(pin);
  });
  press(root, '[data-result]', (result) => {
    select(result.dataset.result!);
    goTo(selected);
    popups.open(pins.get(selected)!);
  });
  press(root, '[data-area]', ({ dataset }) => {
    select(dataset.area!);
    goTo(selected);
  });
  press(root, '[data-detail]', () => onDetail(selected));
  press(root, '[data-travel]', () => {
    if (!findPortalRoute(playerMap(), selected).length) return;
    actions.close();
    void actions.send('travel', { destination: selected });
  });
  press(root, '[data-tool]', ({ dataset: { tool } }) => {
    if (tool === 'in') board.zoomBy(STEP);
    else if (tool === 'out') board.zoomBy(1 / STEP);
    else if (tool === 'fit') board.fit();
    else {
      select(currentArea());
      goTo(currentArea());
    }
  });
  search.addEventListener('input', listResults);
  filter.addEventListener('change', listResults);

  select(selected);
  listResults();
  if (compact()) goTo(dungeons ? dungeonMap : currentArea());

  return () => {
    popups.dismiss();
    board.dispose();
    root.remove();
  };
}
