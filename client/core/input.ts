import { mountShortcutHints, readShortcuts, SHORTCUT_BUTTONS, type ShortcutAction } from './game-shortcuts.ts';
import { bindPinchZoom, wheelZoomFactor } from './pinch-zoom.ts';
import { mountTouchControls } from './touch-controls.ts';
import type { Point } from '../../shared/types/world.ts';
import { getMap } from '../../shared/world/world.ts';
import { isStray } from '../kit/pressing/aim.ts';
import { dropSteering } from './commands.ts';
import { compactLayout } from './drawer.ts';
import type { Game } from './game.ts';
import { writePreference } from '../kit/local-preferences.ts';
import type { HitArea } from '../renderer/surface.ts';
import { nearestPerson, nearestThing } from './nearby.ts';
import type { PanelTable } from './panels.ts';
import { type Widgets, tellPresent } from './widgets.ts';

/** Keys, fingers, mouse and wheel: how the player moves through the city and touches what is in it. */

const HELD_REFRESH = 1_000;
const CLICK_SLOP = 12;
/** Pixels by which a thumb may miss the attack button, which is round. */
const RIM = 10;
const ZOOM_SAVED_AFTER = 180;

const DIALOGS = `.auto-settings-dialog[open], .audio-dialog[open], .game-admin[open], .stats-dialog[open],
  .pet-collection-dialog[open], .topup-overlay[open], .desktop-game-menu[open], .touch-landscape-menu-open,
  .survivor-upgrade-layer:not(.hidden)`;
const EDITABLE = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])';
const OWN_ENTER = '.chat-menu, .friend-conversation, .group-chat-form';
/**
 * Elements that get Enter and Space while the player tabs. The drawer has the focus when its focused button is gone;
 * the key then does nothing rather than something in the game.
 */
const PRESSED_BY_KEY = 'button, a[href], summary, [role="button"], .drawer';
/**
 * The game itself puts the focus on these, as on the next answer in a talk. None of them costs anything that the player
 * hasn't agreed to: they also have the focus after a click, when Enter is for the chat elsewhere.
 */
const FOCUSED_BY_GAME = '[data-enter]';

const PANEL_KEYS = new Set<ShortcutAction>(['stats', 'bag', 'map', 'pets', 'journal']);
const ALWAYS = new Set<ShortcutAction>(['medicine', 'serum', 'energy']);

export interface Input {
  /** Sends the held direction when it changed; with `refresh` also when it did not. */
  movement(refresh?: boolean): void;
  interactTarget(id: string, selectLoot?: boolean): void;
  /** Brings the zoom within the limits of the player's map. */
  fitZoom(): void;
  /** Stops the player for a skill; keys still held are ignored until released. */
  stopSurvivorMovement(): void;
}

const sign = (value: number): number => Math.sign(value);
const composing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229;
/** Both Enter keys, the number pad's too. */
const isEnter = ({ code }: KeyboardEvent): boolean => code === 'Enter' || code === 'NumpadEnter';
const typing = (): boolean => !!document.activeElement?.closest(EDITABLE);

export function createInput(game: Game, panels: PanelTable): Input {
  const { steering, widgets, renderer } = game;
  const world = document.querySelector<HTMLCanvasElement>('#world')!;
  const welcome = document.querySelector<HTMLElement>('#welcome')!;
  const hint = document.querySelector<HTMLElement>('#interaction-hint')!;
  const attack = document.querySelector<HTMLElement>('#attack-button')!;
  const notice = document.querySelector<HTMLElement>('#death-overlay')!;
  let zoomTimer: ReturnType<typeof setTimeout> | undefined;

  /** The skill for which the player is picking a point on the ground. */
  function aim(): Widgets['groundTargeting'] | undefined {
    const targeting = widgets.groundTargeting;
    return targeting?.active ? targeting : undefined;
  }
  const entering = (): boolean => !welcome.classList.contains('hidden') || !!widgets.cutscene?.active;
  /** Nobody walks behind the notice of their death: a light could take them out of town. */
  const isLying = (): boolean => !notice.classList.contains('hidden');

  /** The player takes over while nothing can be sent: without this a trip would go on once the connection is back. */
  function steerOffline(): void {
    if (!game.connected) tellPresent(game, 'mapTravel', (travel) => travel.cancel());
  }

  function movement(refresh = false): void {
    if (!game.state) return;
    const bindings = readShortcuts();
    const held = (action: ShortcutAction): number => (steering.keys.has(bindings[action]) ? 1 : 0);
    const horizontal = sign(steering.touch.x + held('right') - held('left'));
    const vertical = sign(steering.touch.y + held('down') - held('up'));
    const still = !horizontal && !vertical;
    if (!still && game.panel === 'world') steerOffline();
    // A stop is always sent, or the character would walk on.
    if (!still && (!renderer.sceneReady || !game.connected || game.panel !== 'world' || isLying())) return;
    const direction = `${horizontal},${vertical}`;
    if (direction === steering.last && (!refresh || still)) return;
    if (still && steering.last === '') return;
    clearTimeout(steering.refresh);
    steering.last = direction;
    steering.releasedOffline = still && !game.connected;
    // The map is drawn diagonally, so screen directions are combinations of the map's axes.
    void game.send('keys', { x: (horizontal + vertical) / 2, y: (vertical - horizontal) / 2 }, true);
    if (!still) steering.refresh = setTimeout(() => movement(true), HELD_REFRESH);
  }

  function stopSurvivorMovement(): void {
    for (const code of steering.keys) steering.ignored.add(code);
    tellPresent(game, 'touchStick', (stick) => stick.stop());
    dropSteering(game);
    void game.send('keys', { x: 0, y: 0 }, true);
  }

  function interactTarget(id: string, selectLoot = true): void {
    const drop = game.state?.drops.some((pile) => pile.id === id);
    if (drop) game.openPanel('world');
    void game.send(drop && selectLoot ? 'lootOpen' : 'interact', { target: id });
  }

  // Keys

  /** After Tab, Enter and Space press the focused button until another game key is used. */
  let tabbing = false;
  const pressesButton = (event: KeyboardEvent): boolean =>
    (isEnter(event) || event.code === 'Space') &&
    !!document.activeElement?.matches(tabbing ? PRESSED_BY_KEY : FOCUSED_BY_GAME);
  window.addEventListener('pointerdown', () => (tabbing = false), true);
  window.addEventListener(
    'keydown',
    ({ code }) => (tabbing = code === 'Tab' || (tabbing && !/^(Key|Digit)/.test(code))),
    true,
  );

  function keyDown(event: KeyboardEvent): void {
    const escape = event.code === 'Escape';
    const aiming = aim();
    if (escape && aiming) {
      event.preventDefault();
      return aiming.cancel();
    }
    if (document.querySelector(DIALOGS) || event.defaultPrevented || composing(event) || entering()) return;
    if (pressesButton(event)) return;
    if (typing() || event.ctrlKey || event.altKey || event.metaKey || document.querySelector('dialog[open]')) return;
    const bindings = readShortcuts();
    const action = (Object.keys(bindings) as ShortcutAction[]).find((name) => bindings[name] === event.code);
    if (action === 'up' || action === 'down' || action === 'left' || action === 'right') return walk(event);
    // What lies behind the notice of one's death can't be pressed by key either.
    if (action && isLying()) return event.preventDefault();
    if (action && PANEL_KEYS.has(action)) {
      event.preventDefault();
      if (!event.repeat) togglePanel(action);
    } else if (action && SHORTCUT_BUTTONS[action]) {
      if (game.panel !== 'world' && !ALWAYS.has(action)) return;
      event.preventDefault();
      if (!event.repeat) buttonOf(SHORTCUT_BUTTONS[action])?.click();
    } else if (escape) leave();
  }

  /** The skills have no buttons before the journal has come, which draws them. */
  function buttonOf(id: string): HTMLElement | null {
    if (!document.getElementById(id)) game.bring('survivorSheet');
    return document.getElementById(id);
  }

  function walk(event: KeyboardEvent): void {
    event.preventDefault();
    if (steering.ignored.has(event.code)) return;
    if (panels[game.panel]?.casual) game.openPanel('world');
    steering.press = undefined;
    steering.keys.add(event.code);
    movement();
  }

  function togglePanel(action: ShortcutAction): void {
    if (action === 'pets') game.bring('petCollection')?.open();
    else game.openPanel(game.panel === action ? 'world' : action);
  }

  function leave(): void {
    if (widgets.survivorSheet?.isOpen()) return;
    if (game.panel !== 'world') game.openPanel('world');
    else if (!widgets.chat?.close()) void game.send('target', { target: undefined });
  }

  function releaseAll(): void {
    steering.ignored.clear();
    steering.keys.clear();
    movement();
  }

  window.addEventListener('keydown', keyDown);
  const letGo = ({ code }: KeyboardEvent): void => {
    steering.ignored.delete(code);
    if (steering.keys.delete(code)) movement();
  };
  // Also in windows that keep their keys from the game: they may have opened while the player walked.
  window.addEventListener('keyup', letGo, true);
  window.addEventListener('game-shortcuts-change', releaseAll);
  window.addEventListener('blur', releaseAll);
  // While the browser's menu is open, nobody hears that a key is let go.
  window.addEventListener('contextmenu', (event) => {
    if (!event.defaultPrevented) releaseAll();
  });
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) return;
    steering.keys.clear();
    movement();
  });

  // Enter belongs to the chat, also after a click on a menu button, but not while a window lies over the game.
  window.addEventListener(
    'keydown',
    (event) => {
      if (!isEnter(event) || event.defaultPrevented || composing(event) || !widgets.chat) return;
      if (entering() || widgets.survivorSheet?.isOpen() || document.querySelector('dialog[open]')) return;
      const focused = document.activeElement as HTMLElement | null;
      if (focused?.closest(OWN_ENTER) || typing() || pressesButton(event)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (event.repeat) return;
      focused?.blur();
      if (compactLayout() && game.panel !== 'world') game.openPanel('world');
      widgets.chat.focus();
    },
    true,
  );

  // Fingers

  const stick = mountTouchControls({
    shell: document.querySelector<HTMLElement>('#game-shell')!,
    canUse: () =>
      !!game.state &&
      game.connected &&
      renderer.sceneReady &&
      game.panel === 'world' &&
      !entering() &&
      !isLying() &&
      !game.state.self.introPending &&
      !game.state.self.introQuestLock &&
      !document.querySelector(DIALOGS),
    onDirection(x, y) {
      steering.touch = { x, y };
      movement();
    },
    // A player who aims a skill may do so with the finger that steered.
    onTap: (event) => (aim() ? aim()!.choose(worldPoint(event)) : pressHint(event)),
  });
  widgets.touchStick = stick;

  // Presses on the world

  const within = (event: MouseEvent): Point => {
    const { left, top } = world.getBoundingClientRect();
    return { x: event.clientX - left, y: event.clientY - top };
  };

  function worldPoint(event: MouseEvent): Point {
    const { x, y } = within(event);
    return renderer.unproject(x, y);
  }

  const steersByThumb = (): boolean => !!steering.touch.x || !!steering.touch.y;

  function pressed(event: PointerEvent): void {
    const start = steering.press;
    if (start?.pointer !== event.pointerId) return;
    steering.press = undefined;
    if (steering.keys.size || !game.state || game.panel !== 'world') return;
    steerOffline();
    if (!game.connected || !renderer.sceneReady) return;
    if (Math.hypot(event.clientX - start.x, event.clientY - start.y) > CLICK_SLOP) return;
    const aiming = aim();
    if (aiming) return aiming.choose(worldPoint(event));
    const { x, y } = within(event);
    if (start.strikes) return attack.click();
    if (start.steered || steersByThumb()) return strikeNext(renderer.hit(x, y));
    if (pressHint(event)) return;
    const named = renderer.hitName(x, y);
    if (named) return pressName(named.id);
    const area = renderer.hit(x, y);
    if (!area) return void game.send('move', { ...worldPoint(event) });
    if (area.type === 'target') void game.send('target', { target: area.id });
    else if (area.type === 'survivor-work') game.bring('survivorSheet')?.open('mission');
    else if (area.type === 'survivor-device')
      void game.send('survivorRole', { action: 'useObject', objectId: area.id });
    else interactTarget(area.id);
  }

  /** Whether a press lies on a part of the HUD, or so many pixels beside it. An open chat hides some of them. */
  function isOn(part: HTMLElement, { clientX: x, clientY: y }: PointerEvent, beside = 0): boolean {
    const { left, top, right, bottom } = part.getBoundingClientRect();
    const hit = x > left - beside && x < right + beside && y > top - beside && y < bottom + beside;
    return hit && getComputedStyle(part).visibility !== 'hidden';
  }

  /** The line about what is near lets presses through, as a thumb may steer there. A tap on it is one on its button. */
  function pressHint(event: PointerEvent): boolean {
    const hit = isOn(hint, event);
    if (hit) document.querySelector<HTMLElement>('#nearby-button')!.click();
    return hit;
  }

  /** Whoever steers with the other finger chooses whom to strike, and walks on. */
  function strikeNext(area: HitArea | undefined): void {
    if (area?.type !== 'target') return;
    void game.send('target', { target: area.id });
    movement(true);
  }

  /** A name answers as the one who bears it. */
  function pressName(id: string): void {
    const { self, fight77, players, enemies } = game.state!;
    const bears = (one: { id: string }): boolean => one.id === id;
    const opponent = self.canal77?.participant && fight77?.fighters?.some(bears);
    if (id === self.id) game.bring('survivorSheet')?.open('character');
    else if (opponent || enemies.some(bears)) void game.send('target', { target: id });
    else if (players.some(bears)) game.bring('playerEquipment')?.open(id);
    else interactTarget(id);
  }

  /** Whether the last press began while a panel hid the buttons, which it then closes. */
  let closesPanel = false;
  window.addEventListener('pointerdown', () => (closesPanel = game.panel !== 'world'), true);

  world.addEventListener('pointerdown', (event) => {
    const { clientX: x, clientY: y, pointerId: pointer } = event;
    // A press that began on the loading screen wasn't meant for the ground behind it.
    const isMeant = renderer.sceneReady && !isStray(event);
    // Just beside the attack button a tap is one on it: it would lead the player out of the fight.
    const strikes = event.pointerType === 'touch' && !closesPanel && isOn(attack, event, RIM);
    steering.press = isMeant ? { x, y, pointer, steered: steersByThumb(), strikes } : undefined;
  });
  world.addEventListener('pointercancel', () => (steering.press = undefined));
  world.addEventListener('pointermove', (event) => {
    aim()?.preview(worldPoint(event));
  });
  world.addEventListener('pointerup', pressed);

  document.querySelector('#nearby-button')?.addEventListener('click', () => {
    const thing = game.state && (nearestThing(game.state) ?? nearestPerson(game.state, renderer.inView()));
    if (thing) interactTarget(thing.id, false);
    else game.toast('เดินเข้าใกล้วัตถุ ผู้รอดชีวิต หรือลังสัมภาระก่อน');
  });

  // Zoom

  /** Rooms may be seen from farther away than streets, and from nearer. */
  function zoomWithin(zoom: number): number {
    const [least, most] = getMap(game.state?.self.mapId).indoor ? [0.25, 4] : [0.65, 3.3];
    return Math.max(least, Math.min(most, zoom));
  }

  function zoomWorld(factor: number): void {
    if (!Number.isFinite(factor) || factor <= 0) return;
    const zoom = zoomWithin(renderer.zoom * factor);
    if (zoom === renderer.zoom) return;
    renderer.zoom = zoom;
    // A room with a view of its own gives the zoom from outside back.
    if (renderer.outsideZoom !== undefined) return;
    clearTimeout(zoomTimer);
    zoomTimer = setTimeout(() => writePreference('world-zoom', zoom), ZOOM_SAVED_AFTER);
  }

  function fitZoom(): void {
    if (renderer.outsideZoom !== undefined) renderer.outsideZoom = zoomWithin(renderer.outsideZoom);
    zoomWorld(1);
  }

  const beginPinch = (): void => {
    steering.press = undefined;
    stick.letGo();
  };
  bindPinchZoom(world, zoomWorld, beginPinch, stick);
  world.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      zoomWorld(wheelZoomFactor(event));
    },
    { passive: false },
  );

  mountShortcutHints();
  return { movement, interactTarget, fitZoom, stopSurvivorMovement };
}
