/*
 * Fills one root element with either the world atlas or the detailed canvas map of a single area.
 * The button handlers are attached to the root when it is mounted, and afterwards only the content
 * below it is swapped; each swap first cleans up the view before it. The selected area and the
 * player's area are separate: when they are equal, clicks walk or interact, otherwise they start a
 * journey along portals. The panel object at the end connects this to the game and redraws the
 * canvas from new state.
 */
import type { Send } from '../../shared/types/commands.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapRecord, Point, WorldObject } from '../../shared/types/world.ts';
import { blocked, EDGE_NAMES, findPortalRoute, getMap, MAPS } from '../../shared/world/world.ts';
import type { Game } from '../core/game.ts';
import type { Panel } from '../core/panels.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';
import { drawAtlas, geometry, isGate, onMap, placesOf, placeSymbol } from './atlas-drawing.ts';
import { levelLabel } from './bangkok-atlas-data.ts';
import { mountWorldAtlas } from './illustrated-world-atlas.ts';
import { bindMapCamera, canvasPoint, type MapCameraHandle, type MapCanvas } from './map-camera.ts';

/** The map panel: the world, or one map in detail with its places and the route there. */

const PRECISION = 22;
/**
 * The two factors are reciprocal, 1.25 × 0.8 = 1. They reach the camera as text in `data-zoom`.
 */
const ZOOM_IN = 1.25;
const ZOOM_OUT = 0.8;

/** The first portal on the route between two maps. */
export const nextGate = (from: string, to: string): WorldObject | undefined => findPortalRoute(from, to)[0];

const levels = ({ levelRange }: MapRecord): string => (levelRange ? `PvE · Lv. ${levelLabel(levelRange)}` : 'PvE');

/**
 * An indoor map is listed only while the player is in it, so its note needs no comparison with
 * `current`.
 */
function regionNote(map: MapRecord, current: string): string {
  if (map.indoor) return 'คุณอยู่ภายในอาคาร';
  const kind = map.zone === 'safe' ? 'เมืองปลอดภัย' : levels(map);
  return map.id === current ? `${kind} · คุณอยู่ที่นี่` : kind;
}

/**
 * The edge is tested first, so a portal on the border names its side. Other portals are doors of a
 * building or gates to another area, and the remaining places show their own action.
 */
function placeNote({ kind, interior, edge, action }: WorldObject): string {
  if (edge) return `Portal ขอบ${EDGE_NAMES[edge]}`;
  if (kind !== 'portal') return action;
  return interior ? 'เข้า / ออกอาคาร' : 'ประตูไปอีกพื้นที่';
}

/**
 * All outdoor maps, then the player's own map if it is indoors. An id that `MAPS` lacks adds
 * nothing.
 */
function regions(current: string): MapRecord[] {
  const outdoors = Object.values(MAPS).filter(({ indoor }) => !indoor);
  const here = Object.hasOwn(MAPS, current) ? MAPS[current]! : undefined;
  return here?.indoor ? [...outdoors, here] : outdoors;
}

/**
 * `showArea` also finds the selected region by `aria-pressed` in order to scroll to it.
 */
const regionButton = (map: MapRecord, current: string, selected: string): Markup => markup`
  <button type="button" data-region="${map.id}" aria-pressed="${String(map.id === selected)}">
    <strong>${map.label}</strong><small>${regionNote(map, current)}</small></button>`;

const placeButton = (place: WorldObject): Markup => markup`
  <button type="button" data-place="${place.id}">
    <i class="atlas-mark${isGate(place) ? ' gate' : ''}" aria-hidden="true">${placeSymbol(place)}</i>
    <strong>${place.label}</strong><small>${placeNote(place)}</small></button>`;

type View = 'world' | 'dungeons' | 'area';

const VIEWS: Readonly<Record<View, string>> = { world: 'แผนที่โลก', dungeons: 'ดันเจี้ยน', area: 'ภายในพื้นที่' };

/**
 * The world views pass only two names, so the area tab appears just in the detailed view, where it
 * is already pressed and pressing it does nothing.
 */
const tabs = (open: View, ...names: View[]): Markup => markup`
  <nav class="tabs atlas-views" aria-label="ประเภทแผนที่">${names.map(
    (name) =>
      markup`<button type="button" data-view="${name}" aria-pressed="${String(name === open)}">${VIEWS[name]}</button>`,
  )}</nav>`;

/**
 * `data-map-id` on the canvas tells the panel's `live` which map to redraw. The route button needs
 * a gate, so it is left out when the player is already there or no route exists.
 */
const view = (map: MapRecord, current: string, gate: WorldObject | undefined): Markup => markup`
  <header class="atlas-head"><small class="eyebrow" translate="no">BANGKOK / FIELD ATLAS</small>
    <h2>แผนที่ผู้รอดชีวิต</h2><span class="badge atlas-live">● ตำแหน่งสด</span></header>
  ${tabs('area', 'world', 'dungeons', 'area')}
  <p class="muted">Portal ระหว่างพื้นที่อยู่ที่ขอบแผนที่</p>
  <div class="atlas">
    <section class="atlas-regions"><h3>พื้นที่สำรวจ</h3>
      <div class="atlas-list">${regions(current).map((region) => regionButton(region, current, map.id))}</div>
      <small class="muted">เปิดแผนที่โลกเพื่อดูบล็อกที่ติดกัน · เดินเข้า Portal แสงที่ขอบเพื่อข้ามพื้นที่</small></section>
    <section class="atlas-main">
      <div class="atlas-zone"><strong>${map.label}</strong>
        <span class="badge ${map.zone}">${map.zone === 'safe' ? 'SAFE ZONE' : levels(map)}</span></div>
      <div class="atlas-zoom"><button type="button" data-zoom="${ZOOM_IN}" aria-label="ซูมเข้า">＋</button>
        <button type="button" data-zoom="${ZOOM_OUT}" aria-label="ซูมออก">−</button>
        <button type="button" data-fit>พอดีพื้นที่</button>
        <small>ลากเพื่อเลื่อน · ล้อเมาส์/จีบนิ้วเพื่อซูม · แตะเพื่อเดิน</small></div>
      <canvas id="large-map" width="720" height="560" data-map-id="${map.id}"
        aria-label="${map.label} แตะจุดสถานที่เพื่อเดินไป"></canvas>
      <p class="atlas-legend"><span class="you">● คุณ</span><span class="others">● ผู้เล่น</span>
        <span class="enemies">● ศัตรู</span><span class="places">▣ สถานที่</span><span class="gates">↗ ประตู</span></p>
      <p class="atlas-instruction" aria-live="polite"></p>
      ${gate && markup`<button type="button" class="button" data-route>นำทาง: ${gate.label} →</button>`}
    </section>
    <section class="atlas-places"><h3>สถานที่และทางออก</h3>
      <div class="atlas-list">${placesOf(map.id).map(placeButton)}</div></section>
  </div>`;

/** Functions that clean up the detailed map of each element; the world map does that itself. */
const shown = new WeakMap<HTMLElement, () => void>();

/**
 * Works with either view or with none: without an entry there is no detailed map to clean up.
 * Deleting the entry keeps the same cleanup from running twice.
 */
function leave(root: HTMLElement): void {
  shown.get(root)?.();
  shown.delete(root);
  root.querySelector('.story-atlas')?.remove();
}

export function mountAtlas(
  root: HTMLElement,
  getState: () => StateSnapshot | undefined,
  send: Send,
  close: () => void,
): void {
  // Read anew at each use, because the player can change maps while the panel is open. Before the
  // first snapshot it is the shelter.
  const playerMap = (): string => getState()?.self.mapId ?? 'shelter';
  let selected = playerMap();
  let camera: MapCameraHandle | undefined;

  function showWorld(dungeons: boolean): void {
    leave(root);
    // `showArea` is passed as the callback for details, so picking an area there swaps the view in
    // the same root. `selected` survives the switch and becomes the area selected at first.
    mountWorldAtlas(root, getState, send, close, showArea, selected, { dungeons });
    root.insertAdjacentHTML('afterbegin', tabs(dungeons ? 'dungeons' : 'world', 'world', 'dungeons').text);
  }

  function showArea(mapId: string): void {
    leave(root);
    selected = mapId;
    const map = getMap(mapId);
    root.innerHTML = view(map, playerMap(), nextGate(playerMap(), mapId)).text;
    // Scroll to the selected region in the list.
    root.querySelector('[data-region][aria-pressed="true"]')?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    // `scrollIntoView` can also scroll the containers around the list, so the panel is put back to
    // its top afterwards.
    root.parentElement?.scrollTo(0, 0);
    const canvas = root.querySelector<MapCanvas>('#large-map')!;
    // Fetches the state on each call, so a redraw by the camera shows the current positions.
    const draw = (): void => drawAtlas(canvas, getState(), mapId, true);
    draw();
    camera = bindMapCamera(canvas, draw, (point) => click(canvas, map, point));
    // `leave` calls this function without its object, so `dispose` must not depend on `this`.
    shown.set(root, camera.dispose);
    instruct(canvas, map);
  }

  // The distance is scaled before it is compared, so the radius doesn't grow with the zoom. At a
  // scale of 2, a place 10 units away counts (20 < 22) and one 11 units away doesn't (22). If
  // several are in reach, the first in the list wins, not the nearest.
  const placeAt = (canvas: MapCanvas, map: MapRecord, point: Point): WorldObject | undefined => {
    const projection = geometry(canvas, map);
    const { x, y } = onMap(projection, point);
    return placesOf(map.id).find((place) => Math.hypot(place.x - x, place.y - y) * projection.scale < PRECISION);
  };

  /** Writes the line below the map that explains clicking. */
  function instruct(canvas: MapCanvas, map: MapRecord): void {
    const line = root.querySelector('.atlas-instruction')!;
    const tell = (place?: WorldObject): void => {
      const here = map.id === playerMap();
      const text = place
        ? here
          ? `${place.label} · คลิกเพื่อเดินไปหา`
          : `${place.label} · คลิกเพื่อเลือกเส้นทาง`
        : here
          ? 'ชี้หมุดเพื่อดูชื่อ · คลิกหมุดเพื่อเดินไปหา · คลิกถนนเพื่อเดิน'
          : 'ชี้หมุดเพื่อดูชื่อ · เลือกเส้นทางผ่านประตู';
      // The line is a live region and the pointer moves often, so the text is written only when it
      // differs.
      if (line.textContent !== text) line.textContent = text;
    };
    // These listeners belong to the canvas and go with it when the view is replaced.
    canvas.addEventListener('pointermove', (event) => tell(placeAt(canvas, map, canvasPoint(canvas, event))));
    canvas.addEventListener('pointerleave', () => tell());
    tell();
  }

  function click(canvas: MapCanvas, map: MapRecord, point: Point): void {
    // A click on the map of another area does nothing; the journey there starts from the buttons.
    if (map.id !== playerMap()) return;
    const place = placeAt(canvas, map, point);
    // A pin wins over the ground below it. A click on blocked ground leaves the map open, since
    // `close` comes after that test.
    if (place) return go(place.id);
    const { x, y } = onMap(geometry(canvas, map), point);
    if (blocked(x, y, map.id)) return;
    close();
    void send('move', { x, y });
  }

  /** Walks to a place of the selected map, or to the map itself. */
  function go(target?: string): void {
    const remote = selected !== playerMap();
    // A remote map needs a route but no target: the route button sends just the destination. On
    // the player's own map it's the other way round, and without a target there is nothing to do.
    if (remote ? !nextGate(playerMap(), selected) : !target) return;
    close();
    void (remote ? send('travel', { destination: selected, target }) : send('interact', { target }));
  }

  press(root, '[data-view]', ({ dataset }) => dataset.view !== 'area' && showWorld(dataset.view === 'dungeons'));
  press(root, '[data-region]', ({ dataset }) => showArea(dataset.region!));
  press(root, '[data-place]', ({ dataset }) => go(dataset.place));
  // Wrapped so that the pressed button isn't passed to `go` as its target.
  press(root, '[data-route]', () => go());
  press(root, '[data-zoom]', ({ dataset }) => camera?.zoom(Number(dataset.zoom)));
  press(root, '[data-fit]', () => camera?.reset());
  // `opening` is declared further down, which works because this runs only when a panel is
  // mounted, after the module has loaded.
  showWorld(opening === 'dungeons');
}

/** The view shown first. */
let opening: View = 'world';

/**
 * The view is chosen only for the duration of `openPanel`, so the panel has to be rendered within
 * that call. Later openings start with the world again.
 */
export function openDungeonMap(game: Game): void {
  opening = 'dungeons';
  game.openPanel('map');
  opening = 'world';
}

export const ATLAS: Panel = {
  remembered: true,
  sheet: 'atlas-drawer',
  signature: ({ self }) => self.mapId,
  render: (root, game) =>
    mountAtlas(
      root,
      () => game.state,
      game.send,
      () => game.openPanel('world'),
    ),
  // The selected map is known only inside `mountAtlas`, so its id is read from the canvas. Without
  // that canvas nothing is drawn here.
  live(root, { state }) {
    const canvas = root.querySelector<MapCanvas>('#large-map');
    if (canvas) drawAtlas(canvas, state, canvas.dataset.mapId, true);
  },
  leave,
};
