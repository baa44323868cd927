/*
 * Builds the page once around a single game record, then loads the graphics and leads the player
 * through sign-in into the game. `startGame` creates the input, widgets, drawer and updates, which
 * reach each other through that record, and starts `boot` last. Signing in calls `enter`, which
 * opens the state feed; the feed applies each state and leads back to sign-in when access is lost.
 * Returning to the character choice closes the feed and takes the same way in again.
 */
import { authentication } from './account/authentication.ts';
import { messageOf } from './core/api.ts';
import type { PreviewPainter } from './account/player-base-picker.ts';
import { canResumeGame } from './account/resume-game.ts';
import { askWhoPlays } from './account/who-plays.ts';
import { mountGameAdmin, showAccessDenied } from './admin/admin-ui.ts';
import { mountLanguageUI } from './language/language-ui.ts';
import { rememberFirstSheets } from './renderer/images/first-sheets.ts';
import { addPainters, type Painter } from './renderer/painters.ts';
import type { Direction } from './renderer/directions.ts';
import { Renderer } from './renderer/renderer.ts';
import { loadMapScene } from './renderer/scene-catalog.ts';
import { preparePlace } from './renderer/scene/prepare.ts';
import { pause } from './renderer/scene/retries.ts';
import type { CharacterView } from './renderer/surface.ts';
import { keepAim } from './kit/pressing/aim.ts';
import {
  keepMenuFromFingers,
  keepSlidersFromScrolls,
  keepThingsInPlace,
  keepTypedNumbers,
} from './kit/pressing/browser-habits.ts';
import { whenIdle } from './kit/loading/idle.ts';
import { readPreference } from './kit/local-preferences.ts';
import { loadingProgress } from './start/loading-progress.ts';
import { closeByBack } from './core/back-button.ts';
import { withCharacterReturnFade } from './core/character-return-fade.ts';
import { offerDownloads } from './core/client-downloads.ts';
import { dropSteering, send, sendCommand } from './core/commands.ts';
import { createDrawer } from './core/drawer.ts';
import { type Game, newSteering } from './core/game.ts';
import { dismissDeath, writeClock } from './core/hud-texts.ts';
import { HudBindings } from './core/hud-work.ts';
import { createInput } from './core/input.ts';
import { followLostPicture } from './core/lost-picture.ts';
import { fetchMissingPictures } from './core/missing-pictures.ts';
import type { PanelTable, WindowTable } from './core/panels.ts';
import { mountServerPing } from './core/server-ping.ts';
import { createWidgets, type MountedName, type WidgetMounts, tellPresent } from './core/widgets.ts';
import { connectState } from './core/state-stream.ts';
import { toast } from './core/toast.ts';
import { createUpdates, LAST_PLACE } from './core/update.ts';

export interface Features {
  panels: PanelTable;
  windows: WindowTable;
  widgets: WidgetMounts;
  /** Of the widgets, those that belong to the first look at the city, or would later push its buttons about. */
  seenFirst: readonly MountedName[];
  painters: readonly Painter[];
}

/** After this time the page shows by itself that it has no connection. */
const LONGEST_ENTRY = 3000;

/** So long the widgets that come later wait for presses to end, all in all. */
const LONGEST_PRESSES = 1000;

/**
 * The `!` only quiets the type checker: a selector that matches nothing gives null, and its first
 * use throws.
 */
const element = <T extends HTMLElement = HTMLElement>(selector: string): T => document.querySelector<T>(selector)!;

/** Builds the page once, then lets the player in. */
export function startGame({ panels, windows, widgets, seenFirst, painters }: Features): void {
  // Until now nobody could see it, and laying it out would only have held up the check of the code.
  element('#game-shell').hidden = false;
  // Before anything can be pressed: a panel opened by a key takes the focus, a double press counts as one.
  keepAim();
  keepThingsInPlace();
  keepMenuFromFingers();
  keepTypedNumbers();
  keepSlidersFromScrolls();
  closeByBack();
  mountLanguageUI();
  void offerDownloads();
  addPainters(...painters);
  // These arrow functions name constants declared further down. Calling one before its constant is
  // set throws a ReferenceError, so nothing created in between may use them right away.
  const game = createGame({
    bring: (name) => coming.bring(name),
    openPanel: (name, options) => drawer.open(name, options),
    applyState: (state) => updates.state(state),
    stopMoving: () => input.stopSurvivorMovement(),
    returnToCharacters,
  });
  const input = createInput(game, panels);
  const coming = createWidgets(game, widgets);
  // Mounted at once; the others wait until the renderer reports its first picture and the page is
  // idle.
  for (const name of seenFirst) coming.bring(name);
  void game.renderer.seen.then(rememberFirstSheets);
  void game.renderer.seen.then(() => whenIdle(coming.others(), LONGEST_PRESSES));
  const drawer = createDrawer(game, panels, windows);
  const updates = createUpdates(game, drawer, input);
  bindHudButtons(game);
  // Passed as a function, so that it reads the connection as it is at the time and not as it was
  // at the start.
  fetchMissingPictures(() => game.connected);
  followLostPicture(game);
  writeClock(game);
  setInterval(() => {
    writeClock(game);
    // The clock widget may not be mounted yet when the first ticks come.
    game.widgets.worldClock?.tick();
  }, 1000);

  const welcome = element('#welcome');
  const loading = element('#loading');

  const previews: PreviewPainter = {
    // Resolves to nothing while the renderer has no avatar painter.
    preview: async (canvas, character, direction) =>
      game.renderer.avatar?.preview?.(canvas, character as CharacterView, direction as Direction),
  };

  // Lets `onState` settle the promise from outside. It settles once, so only entries before the
  // first state wait for it; later ones pass at once.
  let tellKnown = (): void => {};
  const known = new Promise<void>((resolve) => (tellKnown = resolve));

  /** Enters the game: starts the feed and waits for the graphics settings, and for the city rather than its empty frame. */
  const enter = async (): Promise<void> => {
    // Started before the feed and awaited after it, so the two load side by side.
    const settings = game.renderer.loadRenderSettings();
    startEvents();
    // The time limit covers the wait for the first state alone. The settings are awaited however
    // long they take.
    await Promise.all([settings, Promise.race([known, pause(LONGEST_ENTRY)])]);
  };

  const signIn = (options?: Parameters<typeof authentication>[3]): Promise<void> =>
    authentication(welcome, previews, enter, options);

  // Runs at every entry, and again if the return to the characters fails.
  function startEvents(): void {
    void mountGameAdmin({
      getState: () => game.state,
      // The admin window takes over the controls, so walking and automatic attacks are stopped
      // first.
      beforeOpen() {
        game.standStill();
        void game.send('autoAttack', { enabled: false }, true);
      },
    });
    // Closes the feed of an earlier entry, or two of them would deliver states to the same game.
    game.feed?.();
    game.feed = connectState({
      onState(state) {
        // The state is applied before the waiting entry is told, so the game already has it when
        // `enter` goes on.
        updates.state(state);
        tellKnown();
      },
      onConnection: updates.connection,
      autoAsked: () => !!game.widgets.autoAttack?.waiting(),
      onForbidden(reason, code) {
        // Too many open pages leads back to the character choice; any other refusal ends at the
        // notice, without a new sign-in.
        if (code !== 'TOO_MANY_PAGES') return showAccessDenied();
        dropDeeds();
        void signIn({ forceSelection: true, reason });
      },
      recoverUnauthorized: () => canResumeGame(game.state?.self.id),
      onUnauthorized(body) {
        const { error: reason } = (body ?? {}) as { error?: string };
        dropDeeds();
        // Asks to go on with the same character, unlike the case above, which makes the player
        // choose again.
        void signIn({ resumePlayerId: game.state?.self.id, reason });
      },
    });
  }

  // Runs at the start and again on each press of the retry button, so it first clears the marks of
  // a failed attempt.
  async function boot(): Promise<void> {
    document.documentElement.dataset.gameBootStarted = '1';
    loading.dataset.loadingMode = 'startup';
    delete loading.dataset.error;
    loading.querySelector('[data-startup-retry]')?.remove();
    const retry = loading.querySelector<HTMLElement>('[data-boot-retry]');
    if (retry) retry.hidden = true;
    const headline = loading.querySelector('p')!;
    const detail = element('.loading-detail');
    void askWhoPlays();
    const place = readPreference<string>(LAST_PLACE);
    // What fails here is fetched again when the map is entered.
    const orLater = (): void => {};
    // Not awaited: the last map loads alongside the renderer, and its failure must not stop the
    // start.
    if (place) loadMapScene(place).catch(orLater);
    try {
      await game.renderer.loadWithRetry((message: string, more = '') => {
        // After a failure, late progress messages would overwrite the error text. The mark counts
        // by being present, hence the test against `undefined`.
        if (loading.dataset.error !== undefined) return;
        headline.textContent = message;
        detail.textContent = more;
      });
      // Waits for the renderer to be loaded, but sign-in doesn't wait for it.
      if (place) preparePlace(game.renderer, place).catch(orLater);
      loading.classList.add('hidden');
      // Inside the `try`, so a failed sign-in also brings the loading card back with its retry
      // button.
      await signIn();
    } catch (error) {
      console.error(error);
      loadingProgress.fail(error, 'เตรียมเกมไม่สำเร็จ');
      loading.classList.remove('hidden');
      loading.dataset.error = '';
      headline.textContent = 'เตรียมเกมไม่สำเร็จ';
      // Falls back to the plain text of the error, cut to 220 characters.
      const reason = (messageOf(error) || String(error)).slice(0, 220);
      detail.textContent = `ตรวจสอบอินเทอร์เน็ตแล้วกดลองอีกครั้ง · ${reason}`;
      showRetry();
    }
  }

  function showRetry(): void {
    // The button is created once and reused. Its listener is added only then, so one press starts
    // one attempt.
    let retry = loading.querySelector<HTMLButtonElement>('[data-boot-retry]');
    if (!retry) {
      retry = document.createElement('button');
      retry.type = 'button';
      retry.dataset.bootRetry = '';
      retry.className = 'service-primary';
      retry.textContent = 'ลองโหลดอีกครั้ง';
      retry.addEventListener('click', () => void boot());
      loading.querySelector('.loading-card')!.append(retry);
    }
    retry.hidden = false;
  }

  /** Ends what would go on by itself: whoever enters next on this page may be somebody else. */
  function dropDeeds(): void {
    dropSteering(game);
    tellPresent(game, 'groundTargeting', (targeting) => targeting.cancel());
    tellPresent(game, 'touchStick', (stick) => stick.stop());
    tellPresent(game, 'mapTravel', (travel) => travel.cancel());
    tellPresent(game, 'autoCraft', (crafting) => crafting.stop());
  }

  async function returnToCharacters(): Promise<void> {
    // The flag is set before the first wait, so a second press meanwhile does nothing. It is
    // cleared on entering or on failure.
    if (game.choosingCharacter) return;
    game.choosingCharacter = true;
    dropDeeds();
    tellPresent(game, 'survivorSheet', (sheet) => {
      sheet.close();
      sheet.reset();
    });
    try {
      await withCharacterReturnFade(async () => {
        // Taken out of the record before waiting, so `startEvents` doesn't close the same feed a
        // second time.
        const feed = game.feed;
        game.feed = undefined;
        await feed?.leave();
        updates.connection(false);
        drawer.open('world');
        // Motion belongs to the character being left and must not carry over to the next one.
        game.renderer.localMotion.model = undefined;
        game.renderer.motion.clear();
        // Doesn't use `signIn`, because the flag has to be cleared before `enter` starts the feed.
        await authentication(
          welcome,
          previews,
          async () => {
            game.choosingCharacter = false;
            await enter();
          },
          { forceSelection: true },
        );
      });
    } catch (error) {
      // Reconnects the character who was playing, then passes the error on to the caller.
      game.choosingCharacter = false;
      startEvents();
      throw error;
    }
  }

  // Comes last, when everything that `boot` and its callbacks use exists.
  void boot();
}

/** The functions in `parts` need the game record themselves, so they may be called only once everything is built. */
function createGame(
  parts: Pick<Game, 'bring' | 'openPanel' | 'applyState' | 'stopMoving' | 'returnToCharacters'>,
): Game {
  const game: Game = {
    ...parts,
    state: undefined,
    connected: false,
    choosingCharacter: false,
    steering: newSteering(),
    panel: 'world',
    renderer: new Renderer(element<HTMLCanvasElement>('#world'), element<HTMLCanvasElement>('#minimap')),
    hud: new HudBindings(document),
    widgets: {},
    feed: undefined,
    toast,
    ping: mountServerPing(element('#connection-text'), { enabled: () => true }),
    // Binds the shared functions to this record, so callers needn't pass it.
    send: (type, data, quiet, travelStep) => send(game, type, data, quiet, travelStep),
    sendCommand: (type, data, quiet) => sendCommand(game, type, data, quiet),
    // The stick and the steering are stopped before the zero direction is sent; otherwise they
    // could send movement again afterwards.
    standStill() {
      tellPresent(game, 'touchStick', (stick) => stick.stop());
      dropSteering(game);
      void game.send('keys', { x: 0, y: 0 }, true);
    },
  };
  return game;
}

/**
 * Every selector must match an element: a missing one throws and ends `startGame` before `boot`
 * runs.
 */
function bindHudButtons(game: Game): void {
  const answers: Record<string, () => unknown> = {
    '#attack-button': () => game.send('attack'),
    '#clear-target': () => game.send('target', { target: undefined }),
    '#target-equipment': () => {
      const { self, players = [] } = game.state ?? {};
      // The target can also be something other than a player, so it must be in the list of
      // players. That check also proves that `self` and its target exist for the line's
      // assertions.
      if (players.some(({ id }) => id === self?.target)) game.bring('playerEquipment')?.open(self!.target!);
    },
    '#target-trade': async () => {
      const { self, trade } = game.state ?? {};
      const { target } = self ?? {};
      // A trade already under way is simply shown. Otherwise there must be a target, and the panel
      // opens only if the invitation succeeds.
      if (trade || (target && (await game.send('tradeInvite', { target }))?.ok)) game.openPanel('trade');
    },
    '#return-town-button': () => {
      // Before the first state there is no spawn point, and the button does nothing.
      const spawn = game.state?.self.spawn;
      if (spawn) void game.send('travel', { destination: spawn.mapId, target: { x: spawn.x, y: spawn.y } });
    },
    '#stop-training': () => game.send('stopTraining'),
    '#cancel-meal': () => game.send('cancelRestaurantMeal'),
    '#death-continue': () => dismissDeath(game),
  };
  for (const [selector, answer] of Object.entries(answers))
    element(selector).addEventListener('click', () => void answer());
  element('#death-overlay').addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    // Escape closes the overlay only once the state no longer shows the player as dead; until then
    // the key is swallowed without effect.
    if (!game.state?.self.dead) dismissDeath(game);
  });
}
