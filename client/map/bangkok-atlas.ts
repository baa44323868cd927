/*
 * Mounts the encyclopedia's atlas in an element and keeps it in step with what is selected. The
 * page is written once; afterwards `select` updates classes, roads and the card, while the board
 * reports each move so that names can be placed anew. The player's map is read from the state
 * whenever it is needed, with the first town as a fallback. In dungeon mode the same page shows
 * only maps with a dungeon entrance, and the selection stays on the first of them.
 */
import type { Point } from '../../shared/types/world.ts';
import { findPortalRoute, MAPS } from '../../shared/world/world.ts';
import { press } from '../kit/pressing/press.ts';
import { LARGEST, mountBoard } from './atlas-board.ts';
import { endWithPage, type MountWorldAtlas } from './atlas-mount.ts';
import { moveNames, signOver } from './atlas-names.ts';
import { areaAround } from './atlas-network.ts';
import { placeCrowdedLabels } from './atlas-presentation.ts';
import { ATLAS_SIZE, atlasPoint, BANGKOK_REGIONS } from './bangkok-atlas-data.ts';
import { bangkokPage, regionCard, regionLinks } from './bangkok-atlas-page.ts';
import { dungeonEntries, showDungeonChoice } from './dungeon-atlas.ts';

/** The atlas of the encyclopedia with all regions and the routes between them. */

const START = 'shelter';
const NARROW = 500;
const FAR = 0.2;

/**
 * The page reads zone and levels from `MAPS` without a fallback, so regions without a map are left
 * out.
 */
const regionIds = (): string[] => Object.keys(BANGKOK_REGIONS).filter((id) => Object.hasOwn(MAPS, id));

export const mountWorldAtlas: MountWorldAtlas = (
  el,
  getState,
  send,
  close,
  onDetail,
  initial,
  { wiki = false, dungeons = false } = {},
) => {
  // Two entrances on one map would otherwise give two pins with the same id, and `pins` could hold
  // only one of them.
  const ids = dungeons ? [...new Set(dungeonEntries().map(({ mapId }) => mapId))] : regionIds();
  // Contains all regions even in dungeon mode, so the player's region may be one that has no pin.
  const regions = new Set(regionIds());
  const playerMap = (): string => getState()?.self.mapId ?? START;
  const currentRegion = (): string => areaAround(playerMap(), regions);
  let selected = START;

  const root = document.createElement('div');
  root.className = 'bangkok-atlas';
  root.innerHTML = bangkokPage(ids, { wiki, dungeons }).text;
  el.replaceChildren(root);
  const part = <T extends Element = HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const pins = new Map([...root.querySelectorAll<HTMLElement>('.story-pin')].map((pin) => [pin.dataset.region!, pin]));
  // Relies on the page's order: first the button for zooming in, then the one for zooming out.
  const [closer, farther] = root.querySelectorAll<HTMLButtonElement>('[data-zoom]');
  const viewport = part('.story-viewport');
  // Measured after the page is inserted, as a detached element has a width of 0. It isn't measured
  // again when the window changes.
  const narrow = viewport.clientWidth < NARROW;

  const board = mountBoard({
    viewport,
    size: ATLAS_SIZE,
    onMove(zoom, _view, smallest) {
      part('output').textContent = `${Math.round(zoom * 100)}%`;
      placeNames(zoom);
      closer!.disabled = zoom >= LARGEST;
      // The small margin keeps a rounding error from leaving the button enabled at the smallest
      // zoom.
      farther!.disabled = zoom <= smallest + 0.001;
    },
  });

  /** Places names beside their pins, even when the pins are close together. */
  function placeNames(zoom: number): void {
    // Set before the labels are measured, since the class can change their size.
    part('.story-board').classList.toggle('story-overview', zoom < FAR);
    // Positions grow with the zoom while label sizes are taken as measured. At zoom 0.2, a place
    // 1800 pixels from the left lies at 360.
    const shown = (id: string): Point => ({ x: atlasPoint(id).x * zoom, y: atlasPoint(id).y * zoom });
    const names = ids.map((id) => {
      const { offsetWidth: width, offsetHeight: height } = pins.get(id)!.querySelector<HTMLElement>('.story-label')!;
      return { id, ...shown(id), width, height };
    });
    const roads = dungeons ? [] : regionLinks(ids).map(({ a, b }) => ({ a: shown(a), b: shown(b) }));
    const taken = wiki ? names : [...names, ...signOver(shown(currentRegion()))];
    moveNames(part('.story-board'), pins, placeCrowdedLabels(names, taken, zoom < FAR ? 26 : 36, roads), zoom);
  }

  function select(id: string): void {
    // Dungeon mode ignores the given id, so at least one entrance is needed there.
    selected = dungeons ? ids[0]! : id;
    const current = currentRegion();
    for (const button of root.querySelectorAll<HTMLElement>('.story-pin, .bangkok-list button')) {
      // Pins carry `data-region` and list buttons `data-show`; this lets one loop mark both. Only
      // pins can also be marked as the player's position.
      const region = button.dataset.region ?? button.dataset.show;
      button.classList.toggle('selected', region === selected);
      button.setAttribute('aria-pressed', String(region === selected));
      if (button.dataset.region) button.classList.toggle('current', !wiki && region === current);
    }
    const card = part('.bangkok-card');
    if (dungeons) return showDungeonChoice(card, { send, close });
    const route = findPortalRoute(playerMap(), selected);
    const passed = new Set(route.map(({ worldLink }) => worldLink));
    for (const road of root.querySelectorAll<SVGElement>('.story-road'))
      road.classList.toggle('active', passed.has(road.dataset.link));
    card.innerHTML = regionCard(selected, playerMap(), route, wiki).text;
  }

  const focus = (id: string): void => board.focus(atlasPoint(id), narrow ? 0.57 : 0.43);

  function show(id: string): void {
    select(id);
    focus(id);
  }

  // Handlers sit on the root because the card's buttons are replaced with each selection. Pins and
  // the card's neighbours select without moving the map; the list and the locate button also move
  // it.
  press(root, '[data-region]', ({ dataset }) => select(dataset.region!));
  press(root, '[data-show]', ({ dataset }) => show(dataset.show!));
  press(root, '[data-locate]', () => show(currentRegion()));
  press(root, '[data-open]', ({ dataset }) => onDetail(dataset.open!));
  press(root, '[data-zoom]', ({ dataset }) => board.zoomBy(Number(dataset.zoom)));
  press(root, '[data-fit]', () => board.fit());
  press(root, '[data-travel]', () => {
    // The route is looked up again, as the player may have moved since the card was drawn. Without
    // one, the map stays open and nothing is sent.
    if (!findPortalRoute(playerMap(), selected).length) return;
    close();
    void send('travel', { destination: selected });
  });
  // Error events of images don't bubble, so the listener has to be on the image itself.
  part<HTMLImageElement>('.story-painting').addEventListener('error', () => {
    part('.bangkok-note').textContent = 'ยังโหลดภาพแผนที่ไม่ได้ กรุณาเปิดหน้าใหม่อีกครั้ง';
  });

  // An unknown initial region falls back to the player's.
  select(initial && regions.has(initial) ? initial : currentRegion());
  if (narrow) focus(dungeons ? selected : currentRegion());
  endWithPage(root, board.dispose);
};
