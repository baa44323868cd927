/*
 * Puts the program together: it opens the browser session, creates the services, sets the rules
 * for downloads and requests, and then opens the window with the game and the launcher's page. The
 * rules and callbacks are made before the window and the game exist, so they read the shared
 * variables window and game when called and cope with undefined. An unattended run performs its
 * checks and quits with their result; otherwise the client is prepared in the background. Every
 * way of closing leads to quit, which does its work once.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { artworkScheme } from './lib/artwork/artwork-scheme.ts';
import { runUnattended } from './lib/diagnostics/diagnostics.ts';
import type { LauncherEvent } from './lib/kit/events.ts';
import { fixtureRules, probeAssets } from './lib/diagnostics/fixtures.ts';
import { Game } from './lib/window/game.ts';
import { imageDownloads } from './lib/window/image-downloads.ts';
import { serveLauncher } from './lib/window/launcher-bridge.ts';
import { menus } from './lib/window/menus.ts';
import { pageRules } from './lib/window/page-rules.ts';
import { googleAuthReturn } from './lib/settings/policy.ts';
import { createServices, type Services } from './lib/services.ts';
import type { Start } from './lib/settings/settings.ts';
import { ensureWorkerPolicy } from './lib/engine/worker-cache-policy.ts';
import { defaultUserAgent } from './runtime/chromium.ts';
import { saveAs } from './runtime/save-dialog.ts';
import { Session } from './runtime/session.ts';
import { downloadsFolder, openExternally, registerProtocol, startDetached } from './runtime/system.ts';
import type { AppWindow } from './runtime/window.ts';

interface ProgramOptions extends Start {
  /** The program's folder. */
  folder: string;
  userData: string;
  version: string;
  productName: string;
  packaged: boolean;
  /** Called when the window is there, with what a second start needs from then on. */
  opened?(startedAgain: Program['startedAgain']): void;
  /** Ends the process. */
  exit(code: number): void;
}

export interface Program {
  window: AppWindow;
  game: Game;
  services: Services;
  /** Handles the arguments of a second start: shows this window, or takes over a sign-in. */
  startedAgain(args: readonly string[]): void;
  quit(): Promise<void>;
}

const INSTALLER_ARGUMENTS = ['/S', '/currentuser', '--updated', '--force-run'];

/** Opens the program's window, and closes the program with it. */
export async function runProgram(options: ProgramOptions): Promise<Program> {
  const { settings, origin, entry, renderer, updated, folder, userData, version, packaged, run, exit } = options;
  const launcherURL = pathToFileURL(join(folder, 'launcher/index.html')).href;
  const downloads = downloadsFolder();
  let window: AppWindow | undefined;
  let game: Game | undefined;
  let quitting: Promise<void> | undefined;
  // Events reported before the window is assigned are dropped; the page can ask for the current
  // state through the status request.
  const report = (event: LauncherEvent): void => window?.tell('pc:status', event);

  const session = await openSession(options);
  await ensureWorkerPolicy({ session, origin, userData });
  const services = await createServices({
    start: options,
    version,
    resources: join(folder, 'resources'),
    userData,
    downloads,
    fetch: session.fetch,
    report,
    async install(file) {
      await startDetached(file, INSTALLER_ARGUMENTS);
      // Not awaited, so install returns once the installer has been started, while the program
      // closes on its own.
      void quit();
    },
  });
  const { versions, prepareClient, cache, packs, updater } = services;

  await session.denyPermissions();
  // Read at each download, so it gives the game's address at that moment; without a game view it
  // is empty.
  const source = (): string => game?.view?.url ?? '';
  await session.ruleDownloads(
    join(userData, 'saved-images'),
    imageDownloads({ origin, folder: downloads, source, saveAs: savePicture }),
  );
  const rules = pageRules({
    origin,
    renderer,
    launcherURL,
    inviteHosts: settings.inviteHosts,
    // The game's view, not the Game object, decides: the object exists from the start, the view
    // only while the game is open.
    playing: () => window?.view !== undefined,
    openExternally,
  });
  const schemes = new Map([['vsp-asset:', artworkScheme(cache)]]);
  await session.intercept(fixtureRules({ ...rules, schemes }, run));

  const shown = await session.openWindow({
    home: launcherURL,
    size: { width: 1240, height: 820 },
    smallest: { width: 800, height: 600 },
    menus: menus({
      play,
      toggleFullScreen: () => void shown.toggleFullScreen().catch(() => {}),
      quit: () => void quit(),
    }),
    bridge: await readFile(join(folder, 'launcher/bridge.js'), 'utf8'),
    development: !packaged,
  });
  // From here on report, playing and the notices reach the window.
  window = shown;
  shown.opening.listen(rules.openWindow);
  shown.closed.listen(() => void quit());
  // Each signal is handled once, so a second Ctrl+C during a slow shutdown normally ends the
  // process at once.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void quit());
  const opened = new Game({ ...services, window: shown, origin, entry, report, unattended: run !== undefined });
  game = opened;
  // Called before the launcher's page has loaded, so a second start can already bring this window
  // to the front.
  options.opened?.(startedAgain);
  serveLauncher({
    window: shown,
    launcherURL,
    openGame: opened.open,
    // Built anew for each request. The snapshot is spread after the version fields, so a field of
    // the same name in it would win.
    status: () => ({
      version,
      versionState: versions.state,
      ...cache.snapshot(),
      packs: packs.summary(),
      downloading: packs.active !== undefined,
      playing: opened.view !== undefined,
    }),
  });

  if (run) await probeAssets(session, shown.page, origin, run);
  try {
    await shown.goHome();
  } catch (error) {
    // Closing the window while it opens isn't an error.
    if (!quitting || !session.pipe.open) throw error;
    // When exit ends the process, as the one from main.ts does, nothing below this line runs.
    await quitting;
  }
  await versions.init();
  if (run) {
    const passed = await runUnattended({
      ...services,
      settings,
      config: run,
      version,
      session,
      window: shown,
      game: opened,
    });
    // The checks' result becomes the exit code, 0 for passed and 1 for failed, unless quitting had
    // begun before.
    await quit(passed ? 0 : 1);
  } else void prepare();

  return {
    window: shown,
    game: opened,
    services,
    quit,
    startedAgain,
  };

  function startedAgain(args: readonly string[]): void {
    window?.focus().catch(() => {});
    // Other arguments of the second start are skipped. The game checks the address again and drops
    // it when no view is open.
    for (const arg of args) if (googleAuthReturn(arg)) game?.returnGoogle(arg);
  }

  async function savePicture(...picture: Parameters<typeof saveAs>): Promise<void> {
    try {
      const unasked = await saveAs(...picture);
      if (unasked) window?.notify(`บันทึกภาพไว้ที่ · Saved as\n${unasked}`);
    } catch (error) {
      window?.notify('บันทึกภาพไม่สำเร็จ · The picture could not be saved');
      // The player has been told, but the error goes on, so that the caller doesn't take the
      // picture for saved.
      throw error;
    }
  }

  async function prepare(): Promise<void> {
    try {
      // When prepareClient returns false, neither launch-ready nor launch-error is reported; only
      // a thrown error counts as a failure.
      if (!(await prepareClient())) return;
    } catch {
      return report({ type: 'launch-error' });
    }
    report({ type: 'launch-ready' });
    // After an update the game opens by itself; otherwise the player starts it.
    if (updated) play();
  }

  function play(): void {
    // Without a game this does nothing. Repeated calls while the game is opening share one
    // attempt, because open keeps its promise.
    game?.open().catch(() => report({ type: 'connection-error' }));
  }

  /** Unfinished downloads stay on disk; the next start continues them. */
  function quit(code = 0): Promise<void> {
    // The first call decides the exit code: after quit(0), a later quit(1) gets the same promise
    // and the process still ends with 0.
    quitting ??= (async () => {
      // A pause that fails doesn't keep the program from closing, because allSettled waits for
      // both and never rejects.
      await Promise.allSettled([packs.pause(), updater.pause()]);
      // Waits for cache writes that are under way before the session closes and exit cuts
      // everything off.
      await cache.commits;
      await session.close();
      exit(code);
    })();
    return quitting;
  }
}

async function openSession(options: ProgramOptions): Promise<Session> {
  const { settings, userData, version, productName, packaged, run } = options;
  // The protocol is registered only for an installed program with a player present. The user agent
  // announces sign-in support only if that succeeded, so the page can tell whether a result could
  // come back.
  const signsIn = packaged && !run && (await registerProtocol('vesperun', productName));
  // Removes a VesperunPC part that is already there, so that the one added below stands in the
  // user agent once.
  const plainAgent = (await defaultUserAgent(settings.browser)).replace(/ VesperunPC\/\S*/gi, '');
  return Session.open({
    browser: settings.browser,
    folder: join(userData, 'Partitions'),
    profile: 'vesperun-game',
    userAgent: `${plainAgent} VesperunPC/${version}${signsIn ? ' VesperunGoogleAuth/1' : ''}`,
    hidden: run !== undefined,
    hardwareAcceleration: !run || run.hardwareAcceleration === true,
    watchWorkers: run?.assetProbe === true,
  });
}
