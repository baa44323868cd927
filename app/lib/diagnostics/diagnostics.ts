/*
 * Checks the running program from its launcher to its game view and leaves a JSON report. The
 * launcher is probed first, at several window sizes and, outside live runs, with made-up releases.
 * Then the game is opened, its isolation and cached engine are examined, and the chosen variant
 * runs last. A failed condition throws through demand and ends the check, so later steps can rely
 * on earlier ones. runUnattended turns that error into a report whose ok is false.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Session } from '../../runtime/session.ts';
import type { AppWindow, View } from '../../runtime/window.ts';
import {
  checkArtwork,
  checkEngine,
  checkModules,
  probeLauncher,
  probeSignIn,
  type SignInProbe,
} from './diagnostics-page.ts';
import { demand, inPage, runVariant, type Variant } from './diagnostics-variants.ts';
import type { Game } from '../window/game.ts';
import type { Services } from '../services.ts';
import type { ReleaseSettings, RunRecord } from '../settings/settings.ts';

export interface DiagnosticsOptions extends Services {
  settings: ReleaseSettings;
  config: RunRecord;
  version: string;
  session: Session;
  window: AppWindow;
  game: Game;
}

const SIZES = [
  [800, 600],
  [960, 700],
  [1240, 820],
  [1440, 900],
] as const;
/**
 * Calls made at the same time in one round. There are two rounds, so the report says 80.
 */
const OPEN_CALLS = 40;
/**
 * With 500 ms between tries, 360 of them wait for three minutes, plus the time that the answers
 * take.
 */
const SIGN_IN_TRIES = 360;

/** Runs the program's check of itself and writes a report; returns whether all was well. */
export async function runUnattended(options: DiagnosticsOptions): Promise<boolean> {
  const { config } = options;
  const write = (found: object): Promise<void> => writeFile(config.result, JSON.stringify(found, null, 2));
  // The folder must exist before either report is written, the one for a failure included.
  await mkdir(dirname(config.result), { recursive: true });
  if (config.diagnostics) console.log(`PC_DIAGNOSTICS ${config.result}`);
  try {
    await write(await check(options));
    return true;
  } catch (error) {
    await write({ ok: false, error: (error as Error).stack });
    return false;
  }
}

async function check(options: DiagnosticsOptions): Promise<object> {
  const { config, settings, version, session, window, game, versions, cache, engine } = options;
  const variant = variantOf(config);
  const errors: string[] = [];
  // Errors are collected from here on and all of them are reported, but only a live run fails
  // because of them.
  window.page.errors.listen((error) => errors.push(error));

  // Text can change its size when a font arrives, so the layout is measured after the fonts have
  // loaded. The empty callback keeps the set of fonts from becoming the script's result.
  await window.page.run('document.fonts.ready.then(() => {})');
  const { bridge: connected, overflow, buttons, node } = await inPage(window.page, probeLauncher);
  demand(connected, 'The launcher has no bridge');
  demand(!node, 'The launcher reaches the host');
  demand(!overflow, 'The launcher is wider than its window');
  demand(
    buttons.every(({ visible }) => visible),
    'Launcher buttons must remain visible',
  );
  const launcherViews = await checkSizes(window);
  // This test puts invented releases into the shared version state, which a live run leaves alone.
  const versionUI = config.live ? [] : await checkVersionDisplay(options);
  await wait(150);
  await writeFile(config.screenshot, await window.page.screenshot());
  demand((await session.countWindows()) === 1, 'There must be one window');

  if (variant === 'native') await session.visit(config.setupURL!);
  const view = await openTogether(game, session);
  // The second round must give the very same view object, which shows that opening an open game
  // reuses it.
  demand((await openTogether(game, session)) === view, 'The game opened twice');
  const bridge = await checkIsolation(view, config.origin);

  const signIn = variant === 'live' ? await waitForSignIn(view) : undefined;
  // The cache is examined after the seeding has ended, since objects still on their way would be
  // reported as missing.
  const seed = await game.seeding;
  // An empty list is refused too. Otherwise checkEngine would return 0 for it, and 0 would equal
  // the expected length.
  demand(engine?.objects.length, 'There is no engine snapshot');
  const verified = await inPage(
    view,
    checkEngine,
    engine.objects.map(({ hash }) => hash),
  );
  demand(verified === engine.objects.length, 'The engine snapshot is incomplete');

  if (config.assetProbe || variant === 'live') {
    const proof = await inPage(view, checkArtwork, settings.artProbe!, '/sprite-loader.js');
    // The evidence is written before the verdict, so it is there to read when the artwork fails.
    await writeFile(`${config.result}.asset.json`, JSON.stringify({ proof, cache: cache.snapshot() }, null, 2));
    demand(proof.sprite.ok, JSON.stringify(proof));
  }
  // This depends on the live setting and not on the variant: a native or renderer run that is also
  // live gets it too.
  const latestCompatibility = config.live ? await compatibility(view) : null;
  const integration = await runVariant(variant, { ...options, view, signIn });
  demand(!config.live || !errors.length, errors.join('\n'));
  return {
    ok: true,
    version,
    ui: { bridge: connected, overflow, buttons, node },
    icons: [],
    launcherViews,
    artProof: null,
    singleWindow: true,
    concurrentOpenCalls: 2 * OPEN_CALLS,
    bridge,
    integration,
    bundledEngine: { objects: verified, bytes: engine.bytes, seed },
    patchPopup: false,
    versionUI,
    versionState: versions.state,
    latestCompatibility,
    cache: cache.snapshot(),
    errors,
    authenticatedPlayerActions: false,
    fixture: variant !== 'live',
  };
}

/**
 * The first match wins: a run with both nativeGame and live set is "native". Without any of the
 * three it is a "fixture" run.
 */
function variantOf({ nativeGame, renderer, live }: RunRecord): Variant {
  if (nativeGame) return 'native';
  if (renderer) return 'renderer';
  return live ? 'live' : 'fixture';
}

/**
 * Sets each size in turn and probes the launcher there. At 800 × 600, for instance, the play
 * button's bottom edge may be at 600 at most.
 */
async function checkSizes(window: AppWindow): Promise<object[]> {
  const views = [];
  for (const [width, height] of SIZES) {
    await window.setContentSize({ width, height });
    // Gives the page time to lay itself out again; a probe made at once could measure the size
    // before.
    await wait(100);
    const { overflow, buttons, images, play, manualUpdate } = await inPage(window.page, probeLauncher);
    demand(!overflow && buttons.length === 1 && !manualUpdate, `The launcher is not laid out at ${width} × ${height}`);
    demand(images.every(Boolean), 'A picture of the launcher is missing');
    demand(play.bottom <= height, 'Launcher buttons must remain visible');
    views.push({ width, height, overflow, buttons: buttons.length, images: images.length, play, manualUpdate });
  }
  // The check's own screenshot is taken after this, so it shows the launcher at 1240 × 820.
  await window.setContentSize({ width: 1240, height: 820 });
  return views;
}

/**
 * Feeds three releases to the launcher and compares its play button with what each should cause:
 * disabled for a minimum of 9.0.0, disabled during maintenance, enabled when neither applies. The
 * state from before is emitted again at the end.
 */
async function checkVersionDisplay({ versions, version, window }: DiagnosticsOptions): Promise<object[]> {
  // Taken before the first assess, so that the real state can be put back.
  const { state } = versions;
  const cases = [
    { latest: '9.0.0', minimum: '9.0.0', maintenance: false, disabled: true },
    { latest: version, minimum: '0.0.1', maintenance: true, disabled: true },
    { latest: version, minimum: '0.0.1', maintenance: false, disabled: false },
  ];
  const shown = [];
  // The expected result is split off, so it isn't passed on as part of the release.
  for (const { disabled: expected, ...release } of cases) {
    versions.assess({ ...release, expiresAt: Date.now() + 60_000, notes: [] });
    await wait(20);
    const { disabled, buttons } = await inPage(window.page, probeLauncher);
    demand(disabled === expected && buttons.length === 1, `The launcher misreads ${JSON.stringify(release)}`);
    shown.push({ disabled, buttons: buttons.length });
  }
  const { status, ...rest } = state;
  versions.emit(status, rest);
  return shown;
}

/**
 * Starts all the calls before waiting for any, so that they overlap. However many there are, one
 * live view and one window must come of them.
 */
async function openTogether(game: Game, session: Session): Promise<View> {
  await Promise.all(Array.from({ length: OPEN_CALLS }, () => game.open()));
  const { view } = game;
  demand(view?.alive, 'There is no game view');
  demand((await session.countWindows()) === 1, 'There must be one window');
  return view;
}

async function checkIsolation(view: View, origin: string): Promise<object> {
  const page = await view.run<{ node: boolean; bridge: boolean; origin: string; renderer: string }>(`({
    node: typeof require !== 'undefined' || typeof process !== 'undefined',
    bridge: ['vesperunPC', 'vesperunPort', 'vesperunControls'].some((name) => name in globalThis),
    origin: location.origin,
    renderer: new URL(location.href).searchParams.get('renderer'),
  })`);
  // The renderer has a condition of its own below and is left out of the object that goes into the
  // report.
  const { renderer, ...bridge } = page;
  demand(
    !page.node && !page.bridge && page.origin === origin,
    `The game view is not isolated: ${JSON.stringify(page)}`,
  );
  demand(renderer === 'pixi-full', `The game view runs the renderer "${renderer}"`);
  return bridge;
}

async function waitForSignIn(view: View): Promise<SignInProbe> {
  // Keeps the latest answer, so that the final error can show what the page looked like when time
  // ran out.
  let probe: SignInProbe | undefined;
  for (let tries = 0; tries < SIGN_IN_TRIES; tries++) {
    // A page that is being replaced doesn't answer.
    probe = await inPage(view, probeSignIn).catch(() => undefined);
    if (probe?.ready) return probe;
    await wait(500);
  }
  throw new Error(JSON.stringify(probe));
}

async function compatibility(view: View): Promise<object> {
  const found = await inPage(view, checkModules);
  const { budgets, ...rest } = found;
  // Joining compares number and order at once: a missing or swapped tier gives another text.
  const sound =
    budgets.join() === 'small,medium,large' &&
    !rest.desktopDefault &&
    !rest.explicitOff &&
    rest.explicitOn &&
    rest.scope === 'always' &&
    rest.always &&
    !rest.disabled &&
    rest.motionImported &&
    rest.streamImported;
  demand(sound, `The game's modules behave otherwise: ${JSON.stringify(found)}`);
  return found;
}
