/*
 * Mounts the illustrated world map and ties together its pins, roads, search list, card and
 * popups. Most actions go through `select`, which marks the area and its route, redraws the card
 * and places the names again; `goTo` then moves the board where that is wanted. The layout depends
 * on where the map is mounted, in the game's drawer or on a page, and dungeon mode narrows either
 * one to a single target. The state shared by these functions is the selected area, the chosen
 * filter and the board's last reported view.
 */
import { SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import { own } from '../../shared/kit/own.ts';
import type { Rect } from '../../shared/types/world.ts';
import { findPortalRoute, MAPS, WORLD_LINKS } from '../../shared/world/world.ts';
import { markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';
import { matchesLocalizedText } from '../language/i18n.ts';
import { areaCard } from './area-card.ts';
import { mountBoard } from './atlas-board.ts';
import { endWithPage, type MountWorldAtlas } from './atlas-mount.ts';
import { nameAreas, nameCity } from './atlas-names.ts';
import { areaAround, atlasAreaKind, type AtlasNode, buildAtlasNetwork } from './atlas-network.ts';
import { metropolitanAtlasNode } from './atlas-presentation.ts';
import { mountAtlasWindow, windowPage } from './atlas-window.ts';
import { BANGKOK_REGIONS } from './bangkok-atlas-data.ts';
import { dungeonEntries, showDungeonChoice } from './dungeon-atlas.ts';
import { atlasPage, BOARD, cityMap, HUB_ART, onBoard, raiseTowns } from './world-atlas-page.ts';

/** The world map: the painted city, a pin for every area, and the selected area's card. */

const STEP = 1.25;
const CLOSE = 0.8;
/**
 * Below this zoom the board gets the overview class, and a map on a page names only its chief
 * areas.
 */
const FAR = 0.65;

const DUNGEON = 'เงาซากุระ';
const DUNGEON_PLACE = 'เงาซากุระ · คลองเตย';

/** Areas that are named even if the map is too small for all names. */
const MAJOR = ['shelter', 'hospital', 'port', 'nonthaburi', 'flowerGarden'];

/** Draws the atlas: in the game's drawer it fills the window, elsewhere it is part of a page. */
export const mountWorldAtlas: MountWorldAtlas = (
  el,
  getState,
  send,
  closeMap,
  onDetail,
  initial,
  { dungeons = false, wiki = false } = {},
) => {
  const { nodes: all, edges } = buildAtlasNetwork(BANGKOK_REGIONS, MAPS, WORLD_LINKS);
  // Areas that aren't open get no pin and can't be selected, as `areas` is built from this list.
  const nodes = all.filter(({ open }) => open).map(metropolitanAtlasNode);
  const areas = new Map(nodes.map((node) => [node.id, node]));
  const towns = nodes.filter(({ id }) => own(HUB_ART, id));
  // The fallback is the map on which `dungeonEntries` looks for the entrance.
  const dungeonMap = dungeonEntries()[0]?.mapId ?? 'khlongtoei';
  const playerMap = (): string => getState()?.self.mapId ?? 'shelter';
  const currentArea = (): string => areaAround(playerMap(), new Set(areas.keys()));
  let selected = initial && areas.has(initial) ? initial : currentArea();
  let wanted = 'all';
  // The last view reported by the board. It is undefined until the first report, and until then
  // `placeNames` does nothing.
  let seen: { zoom: number; view: Rect; whole: boolean } | undefined;

  // Decides between the two layouts for the whole life of the map, so `el` has to be in its final
  // place before mounting.
  const framed = !!el.closest('.drawer');
  const root = document.createElement('div');
  root.className = dungeons ? 'story-atlas story-dungeon-mode' : 'story-atlas';
  root.innerHTML = (framed ? windowPage(cityMap({ nodes, edges })) : atlasPage({ nodes, edges }, dungeons)).text;
  el.replaceChildren(root);
  const part = <T extends Element = HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const pins = new Map(
    [...root.querySelectorAll<HTMLButtonElement>('.story-pin')].map((pin) => [pin.dataset.pin!, pin]),
  );
  const city = { board: part('.story-board'), nodes, edges, pins };
  const card = part('.story-place');
  const search = part<HTMLInputElement>('input');

  if (framed) raiseTowns(pins);
  // Runs before the first `select`, which checks whether a pin already has a label of its own.
  if (dungeons) showOnlyDungeon();
  // The title is a function, so that the popups can ask for the area selected at that moment.
  const popups = mountAtlasWindow(el, root, () => (dungeons ? SAMURAI.name : areas.get(selected)!.title));
  const board = mountBoard({
    viewport: part('.story-viewport'),
    size: BOARD,
    onMove(zoom, view, smallest) {
      seen = { zoom, view, whole: zoom <= smallest };
      city.board.classList.toggle('story-overview', zoom < FAR);
      placeNames();
    },
  });

  function showOnlyDungeon(): void {
    for (const [id, pin] of pins) {
      if (id === dungeonMap) {
        pin.classList.add('dungeon');
        // Must go, because `aria-labelledby` takes precedence over the `aria-label` set next.
        pin.removeAttribute('aria-labelledby');
        pin.setAttribute('aria-label', 'ดันเจี้ยนเงาซากุระ · คลองเตย');
        pin.querySelector('.story-label')!.textContent = DUNGEON;
      } else {
        // Pins of other areas stay visible for orientation but can't be pressed. The player's own
        // is disabled too, yet it doesn't get the `dungeon-context` class.
        pin.disabled = true;
        pin.classList.toggle('dungeon-context', id !== currentArea());
      }
    }
  }

  function placeNames(): void {
    if (!seen) return;
    const { zoom, view, whole } = seen;
    const current = currentArea();
    // The player's area comes first, so that it gets the best place for its name.
    const ownFirst = (areas: readonly AtlasNode[]): AtlasNode[] =>
      areas.toSorted((a, b) => Number(b.id === current) - Number(a.id === current));
    if (framed) {
      // The whole city shows only the towns' names; zooming in shows the others.
      const others = whole || dungeons ? [] : nodes.filter((node) => !towns.includes(node));
      return nameCity(city, { towns, others: ownFirst(others), current: areas.get(current)! }, zoom, view);
    }
    // At zoom 0.5 this gives at most seven names: the five major areas, the player's and the
    // selected one. The set drops duplicates.
    const major = new Set(dungeons ? [dungeonMap, current] : [...MAJOR, current, selected]);
    // From zoom 0.65 on, every area is named, except in dungeon mode, which keeps to the dungeon's
    // map and the player's area.
    const named = nodes.filter(({ id }) => major.has(id) || (!dungeons && zoom >= FAR));
    nameAreas(city, ownFirst(named), zoom);
  }

  // Makes an area the selected one without moving the board. In dungeon mode the id is ignored and
  // the dungeon's map stays selected.
  function select(id: string): void {
    selected = dungeons ? dungeonMap : id;
    const route = findPortalRoute(playerMap(), selected);
    const current = currentArea();
    for (const [area, pin] of pins) {
      pin.classList.toggle('selected', area === selected);
      pin.setAttribute('aria-pressed', String(area === selected));
      pin.classList.toggle('current', area === current);
      // Leaves a pin that has its own label alone, as otherwise the dungeon's pin would be
      // announced by its area's name again. For the player's area, the note about being here is
      // read after the name.
      if (!pin.ariaLabel)
        pin.setAttribute('aria-labelledby', area === current ? `pin-${area} here-${area}` : `pin-${area}`);
      if (area === current) pin.setAttribute('aria-current', 'location');
      else pin.removeAttribute('aria-current');
    }
    const passed = new Set(route.map(({ worldLink }) => worldLink));
    // One drawn road can stand for several links, and it lights up if the route uses any of them.
    // Each edge needs its element in the page, since `part` gives null for a missing one and the
    // toggle would fail.
    for (const { id: edge, routeIds } of edges)
      part(`[data-road="${edge}"]`).classList.toggle(
        'active',
        routeIds.some((link) => passed.has(link)),
      );
    if (dungeons) showDungeonChoice(card, { send, close: closeMap });
    else card.innerHTML = areaCard({ area: areas.get(selected)!, areas, edges, current, route, wiki }).text;
    // The selected area may only now have gained the right to a name, so names are placed again
    // although the board hasn't moved.
    placeNames();
    popups.refresh();
  }

  // Applies the search text and the filter together, then shows the result twice: as a list of
  // buttons and by muting the pins that don't match. Dungeon mode admits only the dungeon's map,
  // which can be found by the dungeon's name as well as by its area's title, and leaves the
  // player's pin unmuted.
  function listResults(): void {
    const matches = nodes.filter(({ id, title }) => {
      if (dungeons && id !== dungeonMap) return false;
      const named = matchesLocalizedText(search.value, title, dungeons ? DUNGEON : '');
      return named && (wanted === 'all' || atlasAreaKind(MAPS[id]) === wanted);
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

  // The pressed pin is already in view, so the board stays where it is.
  press(root, '[data-pin]', (pin) => {
    select(pin.dataset.pin!);
    popups.open(pin);
  });
  press(root, '[data-result]', (result) => {
    select(result.dataset.result!);
    // Uses `selected` instead of the button's id, because `select` may have put the dungeon's map
    // in its place.
    goTo(selected);
    popups.open(pins.get(selected)!);
  });
  press(root, '[data-area]', ({ dataset }) => {
    select(dataset.area!);
    goTo(selected);
  });
  press(root, '[data-detail]', () => onDetail(selected));
  press(root, '[data-travel]', () => {
    // Checked again at the press, since the player may have moved after the card was drawn.
    if (!findPortalRoute(playerMap(), selected).length) return;
    popups.dismiss();
    closeMap();
    void send('travel', { destination: selected });
  });
  press(root, '[data-tool]', ({ dataset: { tool } }) => {
    if (tool === 'in') board.zoomBy(STEP);
    else if (tool === 'out') board.zoomBy(1 / STEP);
    else if (tool === 'fit') board.fit();
    else {
      // Any other tool leads to the player's area. In dungeon mode the board still moves there,
      // while the selection stays on the dungeon.
      select(currentArea());
      goTo(currentArea());
    }
  });
  press(root, '[data-filter]', (chosen) => {
    for (const filter of root.querySelectorAll('[data-filter]'))
      filter.setAttribute('aria-pressed', String(filter === chosen));
    wanted = chosen.dataset.filter!;
    listResults();
  });
  // Not every layout has to contain a select box; where there is one, it sets the same filter as
  // the buttons.
  root.querySelector('select')?.addEventListener('change', ({ currentTarget }) => {
    wanted = (currentTarget as HTMLSelectElement).value;
    listResults();
  });
  search.addEventListener('input', listResults);

  // Fills the card and marks the pins before the list is built. Both need the page, the popups and
  // the board, so they come after all of these.
  select(selected);
  listResults();
  if (popups.compact()) goTo(dungeons ? dungeonMap : currentArea());
  // Popups and board are released together when the page ends.
  endWithPage(root, () => {
    popups.dispose();
    board.dispose();
  });
};
