import { SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import { own } from '../../shared/kit/own.ts';
import type { Point, Rect } from '../../shared/types/world.ts';
import { findPortalRoute, MAPS, WORLD_LINKS } from '../../shared/world/world.ts';
import { markup } from '../kit/markup.ts';
import { press } from '../kit/press.ts';
import { matchesLocalizedText } from '../language/i18n.ts';
import { areaCard } from './area-card.ts';
import { mountBoard } from './atlas-board.ts';
import { areaOf, atlasAreaKind, buildAtlasNetwork } from './atlas-network.ts';
import { metropolitanAtlasNode, placeCityAtlasLabels } from './atlas-presentation.ts';
import { compact, mountAtlasWindow } from './atlas-window.ts';
import { BANGKOK_REGIONS } from './bangkok-atlas-data.ts';
import { dungeonEntries, type MapActions, showDungeonChoice } from './dungeon-atlas.ts';
import { atlasPage, BOARD, HUB_ART, line, onBoard } from './world-atlas-page.ts';

/** The world as the drawer shows it first: the painted city, a pin for every area, and a card for the one chosen. */

const STEP = 1.25;
const CLOSE = 0.8;
const FAR = 0.65;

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

/** Fills the drawer with the atlas; the answer takes it down. */
export function mountWorldAtlas(
  host: HTMLElement,
  { playerMap, onDetail, initial, dungeons, ...actions }: WorldAtlasOptions,
): () => void {
  const network = buildAtlasNetwork(BANGKOK_REGIONS, MAPS, WORLD_LINKS);
  const { edges } = network;
  const nodes = network.nodes.filter(({ open }) => open).map(metropolitanAtlasNode);
  const areas = new Map(nodes.map((node) => [node.id, node]));
  const hubs = nodes.filter(({ id }) => own(HUB_ART, id));
  const dungeonMap = dungeonEntries()[0]?.mapId ?? 'khlongtoei';
  const currentArea = (): string => areaOf(playerMap(), MAPS, new Set(areas.keys())) ?? 'shelter';
  let selected = initial && areas.has(initial) ? initial : currentArea();

  const root = document.createElement('div');
  root.className = dungeons ? 'story-atlas story-dungeon-mode' : 'story-atlas';
  root.innerHTML = atlasPage(nodes, edges).text;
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
  const board = mountBoard({ viewport: part('.story-viewport'), size: BOARD, onMove: placeNames });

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
    const names = hubs.map(({ id }) => {
      const { offsetWidth: width, offsetHeight: height } = pins.get(id)!.querySelector<HTMLElement>('.story-label')!;
      return { id, ...shown(id), width, height };
    });
    const placed = placeCityAtlasLabels(
      names,
      nodes.map(({ id }) => shown(id)),
      edges.map(({ a, b }) => ({ a: shown(a), b: shown(b) })),
      { width: BOARD.width * zoom, height: BOARD.height * zoom, viewport },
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
      pin.setAttribute('aria-labelledby', area === current ? `pin-${area} here-${area}` : `pin-${area}`);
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
    else card.innerHTML = areaCard({ area: areas.get(selected)!, areas, edges, current, route }).text;
    popups.refresh();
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
