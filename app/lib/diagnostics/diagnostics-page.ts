/** Functions that run in a page. They are sent as text and can't use anything outside themselves. */

export interface SignInProbe {
  /**
   * True when the password field is shown, #welcome lacks the class "hidden" and no gate is
   * visible, all at the same moment.
   */
  ready: boolean;
  overflow: boolean;
  /**
   * These three texts are trimmed and cut to 500 characters, and are empty when the element is
   * absent. They are read whether or not the element is shown, so a text here doesn't prove that
   * anyone could see it.
   */
  gate: string;
  welcome: string;
  loading: string;
}

/**
 * Takes one snapshot of the launcher without waiting, so the caller has to let the layout settle
 * first. A button counts as visible when its bottom edge is within the window's height: in a
 * window 600 high, a bottom of 590 passes and 601 doesn't.
 */
export function probeLauncher() {
  const buttons = [...document.querySelectorAll('button')];
  // The assertion has no effect at run time: on a page without #play, the next line throws and the
  // whole probe fails.
  const play = document.querySelector<HTMLButtonElement>('#play')!;
  const { x, y, width, height, bottom } = play.getBoundingClientRect();
  return {
    bridge: typeof (globalThis as { vesperunPC?: object }).vesperunPC === 'object',
    node: 'require' in globalThis || 'process' in globalThis,
    overflow: document.documentElement.scrollWidth > innerWidth,
    buttons: buttons.map((button) => ({
      id: button.id,
      visible: button.getBoundingClientRect().bottom <= innerHeight,
    })),
    images: [...document.images].map((image) => image.complete && image.naturalWidth > 0),
    play: { x, y, width, height, bottom },
    disabled: play.disabled,
    manualUpdate: document.querySelector('#game-patch') !== null,
  };
}

/**
 * Describes the sign-in page as it is now, for a caller that asks again until ready is true.
 * Missing elements give false or an empty text instead of an error, because the page may still be
 * loading.
 */
export function probeSignIn(): SignInProbe {
  // The option makes an element with visibility: hidden count as not shown too. A missing element
  // gives undefined, which the comparison turns into false.
  const isShown = (element: Element | null): boolean => element?.checkVisibility({ visibilityProperty: true }) === true;
  const textOf = (selector: string): string =>
    document.querySelector(selector)?.textContent?.trim().slice(0, 500) ?? '';
  const welcome = document.querySelector('#welcome');
  // The field is sought inside #welcome, so a true result also proves that #welcome exists. The
  // assertion in ready depends on that, and on form being tested first.
  const form = isShown(welcome?.querySelector('input[type="password"]') ?? null);
  // One visible gate among several is enough to hold back ready, while the text reported is that
  // of the first gate in the document.
  const gate = [...document.querySelectorAll('.game-patch-gate')].some(isShown);
  return {
    ready: form && !welcome!.classList.contains('hidden') && !gate,
    overflow: document.documentElement.scrollWidth > innerWidth,
    gate: textOf('.game-patch-gate'),
    welcome: textOf('#welcome'),
    loading: textOf('#loading'),
  };
}

/** Checks that all these files are in the page's cache and undamaged; returns their number. */
export async function checkEngine(digests: readonly string[]): Promise<number> {
  // Opening a cache that doesn't exist creates an empty one, so a page that was never seeded fails
  // below with the error for a missing object.
  const cache = await caches.open('vsp-game-patch-objects-v1');
  for (const digest of digests) {
    const held = await cache.match(`${location.origin}/__vsp_patch__/objects/${digest}`);
    if (!held) throw new Error('Missing bundled engine object');
    // The bytes are hashed again, since the digest in the address only says what the entry should
    // contain.
    const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await held.arrayBuffer()));
    // Each byte must give two digits: 10 becomes "0a", and without the padding it would be "a" and
    // the text too short to match. The result is in lower case, so the digests passed in must be
    // as well.
    const found = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
    if (found !== digest) throw new Error('Corrupt bundled engine object');
  }
  return digests.length;
}

/**
 * Loads one picture in two ways, through the game's sprite loader and by a plain fetch. A
 * rejection by either is returned as data, which lets the caller save the evidence before it
 * decides whether to fail.
 */
export async function checkArtwork(frame: { path: string; sha256: string }, loader: string) {
  // Waits for an active worker, which doesn't mean that the worker controls this page. That is why
  // controlled is reported separately.
  await navigator.serviceWorker.ready;
  const { createSpriteLoader } = await import(loader);
  const sprite = await createSpriteLoader()({ ...frame, skipAtlas: true }).then(
    ({ width, height }: ImageBitmap) => ({ ok: true, width, height }),
    (error: Error) => ({ ok: false, error: error.message, cause: String(error.cause) }),
  );
  // An HTTP error such as 404 isn't a rejection: it shows up as the status. The error branch is
  // for requests that got no reply.
  const fetched = await fetch(`${frame.path}?sha256=${frame.sha256}`).then(
    async (reply) => ({
      status: reply.status,
      type: reply.headers.get('content-type'),
      bytes: (await reply.arrayBuffer()).byteLength,
    }),
    (error: Error) => ({ error: error.message }),
  );
  return { controlled: navigator.serviceWorker.controller !== null, sprite, fetch: fetched };
}

/** Whether the game's modules still have the functions that this program uses. */
export async function checkModules() {
  // With a path known only at run time, the compiler gives the modules no types. The casts below
  // are therefore not checks; a renamed function shows up as undefined or as an error here.
  const load = (path: string) => import(path);
  const { resourceBudget } = await load('/resource-budget.js');
  const { CombatPowerBudget, readCombatPower, readPowerScope } = await load('/power-saving.js');
  const { LocalMotion } = await load('/local-motion.js');
  const { connectState } = await load('/state-stream.js');
  // Stands in for the browser's storage and gives the same value for any key; null means that
  // nothing was stored.
  const stored = (value: string | null) => ({ getItem: () => value });
  const view = {
    sceneReady: true,
    combatPowerEnabled: true,
    powerScope: 'always',
    state: { time: 0, self: { mapId: 'shelter', x: 1, y: 1 } },
  };
  // These are raw findings, which compatibility() judges. For example, the memory sizes 2, 4 and 8
  // have to give "small", "medium" and "large" in that order.
  return {
    budgets: [2, 4, 8].map((deviceMemory) => resourceBudget({ deviceMemory }).tier as string),
    desktopDefault: readCombatPower(stored(null)) as boolean,
    explicitOff: readCombatPower(stored('off')) as boolean,
    explicitOn: readCombatPower(stored('on')) as boolean,
    scope: readPowerScope(stored(null)) as string,
    always: new CombatPowerBudget().active(view, 0) as boolean,
    disabled: new CombatPowerBudget().active({ ...view, combatPowerEnabled: false }, 0) as boolean,
    motionImported: String(LocalMotion).startsWith('class'),
    streamImported: typeof connectState === 'function',
  };
}

/** The revision of the game's code that the page's service worker uses. */
export async function readActivePatch(): Promise<{ version: string; manifestSha256: string }> {
  // The entry is wrapped several times: its JSON holds the envelope as a text, that text is JSON
  // with a base64 payload, and the decoded payload is JSON again.
  const cache = await caches.open('vsp-game-patch-meta-v1');
  const held = await cache.match(`${location.origin}/__vsp_patch__/active`);
  if (!held) throw new Error('No admitted game revision');
  const { envelope } = (await held.json()) as { envelope: string };
  const payload = atob((JSON.parse(envelope) as { payload: string }).payload);
  const { version, manifest } = JSON.parse(payload) as { version: string; manifest: { sha256: string } };
  return { version, manifestSha256: manifest.sha256 };
}

/** Set in the page before these functions run. */
declare const fixtureStates: { self: { mapId: string } }[];

/** Draws the states of a fixture with the game's own renderer, one after the other. */
export async function drawFixtures(path: string) {
  const { Renderer } = await import(path);
  const canvas = document.querySelector<HTMLCanvasElement>('#scene')!;
  // This fixes the size of the canvas on the page. The width and height reported for each scene
  // are those of its drawing buffer, which is a separate measure.
  canvas.style.cssText = 'width:1440px;height:900px';
  const minimap = Object.assign(document.createElement('canvas'), { width: 200, height: 100 });
  const renderer = new Renderer(canvas, minimap);
  const began = performance.now();
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
  await renderer.load();
  renderer.stopFrames();
  renderer.neighborPreviewEnabled = false;
  const scenes = [];
  for (const state of fixtureStates) {
    const { mapId } = state.self;
    const since = performance.now();
    renderer.setState(state);
    // Being ready doesn't tell which map is ready, so the map's id must match too. The wait asks
    // every 25 ms, stops at once on a reported failure and gives up after 60 seconds for each
    // scene.
    while (!renderer.sceneReady || renderer.world?.id !== mapId) {
      if (renderer.sceneFailure) throw new Error(JSON.stringify(renderer.sceneFailure));
      if (performance.now() - since > 60_000) throw new Error('Scene timeout');
      await pause(25);
    }
    if (renderer.world.id !== mapId) throw new Error('Wrong rendered map');
    renderer.nextFrame = undefined;
    renderer.animate(performance.now());
    // This pause is part of the scene's ms, so even a scene that is ready at once reports about
    // 450.
    await pause(450);
    scenes.push({
      mapId,
      renderedMap: renderer.world.id as string,
      ready: renderer.sceneReady as boolean,
      ms: performance.now() - since,
      width: canvas.width,
      height: canvas.height,
      hits: renderer.hitAreas.length as number,
    });
  }
  renderer.viewportObserver?.disconnect();
  return { scenes, totalMs: performance.now() - began };
}

/** Tries everything that a page needs from a server: worker, account, command, stream and artwork. */
export async function talkToFixture(asset: string, assetSize: number): Promise<void> {
  const expect = (found: unknown, wanted: unknown): void => {
    if (found !== wanted) throw new Error(`Expected ${String(wanted)}, found ${String(found)}`);
  };
  const text = (path: string, init?: RequestInit): Promise<string> => fetch(path, init).then((reply) => reply.text());
  // Losing the race doesn't stop the task, it only stops the waiting. Whatever the task holds open
  // must be closed by the caller, as is done for the event stream.
  const within = <T>(ms: number, reason: string, task: Promise<T>): Promise<T> =>
    Promise.race([task, new Promise<never>((_, reject) => setTimeout(() => reject(new Error(reason)), ms))]);

  const worker = navigator.serviceWorker;
  // The listener is added before the registration, or a worker that takes control quickly could do
  // so unnoticed and the wait would time out.
  const claimed = new Promise((resolve) => worker.addEventListener('controllerchange', resolve, { once: true }));
  await worker.register('/game-patch-worker.js', { scope: '/', type: 'module' });
  // A page that already has a controller may never see a change of it, so in that case an active
  // worker is enough.
  await within(5000, 'Fixture worker claim timeout', worker.controller ? worker.ready : claimed);

  expect(await text('/api/test-login', { method: 'POST', body: 'fixture-only' }), 'ok');
  expect(await text('/api/test-me'), 'fixture-account');
  const command = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: '{"fixture":true}' };
  expect(await text('/api/test-command', command), 'committed');
  const events = new EventSource('/api/test-events');
  // The first event decides, and later ones have no effect on the settled promise. An EventSource
  // reconnects by itself, so it is closed below after success, error and timeout alike.
  const first = new Promise((resolve, reject) => {
    events.onmessage = ({ data }) => resolve(data);
    events.onerror = () => reject(new Error('SSE failed'));
  });
  expect(await within(10_000, 'SSE timeout', first).finally(() => events.close()), 'fixture-state');
  for (let round = 0; round < 2; round++) {
    expect((await fetch(asset).then((reply) => reply.arrayBuffer())).byteLength, assetSize);
  }
  expect((await fetch(`/assets/bad.png?sha256=${'0'.repeat(64)}`)).status, 502);
  // Leaves an entry that readKept looks for once the workers have been removed.
  await (await caches.open('vsp-worker-migration-fixture')).put('/keep-fixture', new Response('keep'));
}

/**
 * Reports a lost entry as undefined instead of throwing, which leaves the verdict to the caller.
 */
export async function readKept(): Promise<{ cookie: boolean; cached: string | undefined }> {
  const held = await (await caches.open('vsp-worker-migration-fixture')).match('/keep-fixture');
  return { cookie: document.cookie.includes('fixture_session=one'), cached: await held?.text() };
}
