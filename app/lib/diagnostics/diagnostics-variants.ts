/*
 * Runs the last step of a check against the open game view, in the way that its variant asks for.
 * Functions from diagnostics-page.ts travel through inPage as text, and their results are judged
 * here in Node with demand, whose error ends the whole check. Three of the variants save a
 * screenshot after their conditions or readings have succeeded. The object that a variant returns
 * becomes the integration part of the report.
 */
import { writeFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import type { View } from '../../runtime/window.ts';
import type { DiagnosticsOptions } from './diagnostics.ts';
import { drawFixtures, readActivePatch, readKept, talkToFixture, type SignInProbe } from './diagnostics-page.ts';

/** What the last step of a check covers. */
export type Variant = 'live' | 'fixture' | 'renderer' | 'native';

type VariantOptions = DiagnosticsOptions & { view: View; signIn: SignInProbe | undefined };

/**
 * Besides throwing, this tells the compiler that the condition holds from here on, so callers can
 * use a value after it without testing for null again.
 */
export function demand(condition: unknown, reason: string): asserts condition {
  if (!condition) throw new Error(reason);
}

/** Runs a function in the page; returns its result. */
export function inPage<Args extends unknown[], T>(
  page: { run<R>(script: string): Promise<R> },
  question: (...args: Args) => T,
  ...args: Args
): Promise<Awaited<T>> {
  // The function's own source is sent with its arguments as JSON, for example (async function
  // drawFixtures(path) {...})("/renderer.js"). Variables around the function don't come along, and
  // an argument that JSON can't express, such as undefined, would leave a gap in the call.
  return page.run(`(${question})(${args.map((arg) => JSON.stringify(arg)).join()})`);
}

export const runVariant = (variant: Variant, options: VariantOptions): Promise<object> => variants[variant](options);

const variants: Record<Variant, (options: VariantOptions) => Promise<object>> = {
  async live({ view, signIn, config }) {
    const activeGamePatch = await inPage(view, readActivePatch);
    await writeFile(config.gameScreenshot, await view.page.screenshot());
    return { ...signIn, activeGamePatch };
  },

  async renderer({ view, config }) {
    const drawn = await inPage(view, drawFixtures, '/renderer.js');
    // The test for three scenes below is needed as well, because every() is true for an empty
    // list.
    const sound = drawn.scenes.every(({ ready, width, hits }) => ready && width > 0 && hits > 0);
    demand(drawn.scenes.length === 3 && sound, JSON.stringify(drawn));
    await writeFile(config.gameScreenshot, await view.page.screenshot());
    return drawn;
  },

  async fixture({ view, config, session }) {
    const { origin, asset = '', assetSize = 0 } = config;
    await inPage(view, talkToFixture, asset, assetSize);
    // The order is the test: talkToFixture leaves a cache entry, the workers are removed, and only
    // then does readKept look for what is left.
    await session.removeWorkers(origin);
    const { cookie, cached } = await inPage(view, readKept);
    demand(cookie && cached === 'keep', 'Removing the workers took more with it');
    return { workerMigrationPreservesCookiesAndCachedObjects: true };
  },

  async native({ view, config }) {
    // Waits until an expression, given as text, is true in the page. It asks about every 100 ms,
    // for three minutes unless told otherwise.
    const until = async (condition: string, ms = 180_000): Promise<void> => {
      const end = Date.now() + ms;
      while (!(await view.run<boolean>(`Boolean(${condition})`))) {
        demand(Date.now() < end, `Native client timeout: ${condition}`);
        await wait(100);
      }
    };
    const click = async (selector: string): Promise<void> => {
      // Quoting the selector as JSON keeps its own quotes and brackets from ending the script's
      // string.
      const element = `document.querySelector(${JSON.stringify(selector)})`;
      // This waits for a match, not for visibility. A selector with :enabled therefore also waits
      // until the button can be used.
      await until(element);
      await view.run(`${element}.click()`);
    };
    const press = async (key: string, code: string): Promise<void> => {
      for (const type of ['keyDown', 'keyUp']) await view.page.send('Input.dispatchKeyEvent', { type, key, code });
    };
    await click('.entry-character[data-character]');
    await click('.entry-start:enabled');
    await until(
      "globalThis.pixiPreviewRenderer?.sceneReady && pixiPreviewRenderer.canvas.dataset.renderer === 'pixi-scene'",
    );
    await press('c', 'KeyC');
    // The layer must be open before Escape is sent, or the key would arrive with nothing to close.
    await until("document.querySelector('.survivor-upgrade-layer')?.checkVisibility()", 15_000);
    await press('Escape', 'Escape');
    await click('.audio-launcher');
    await until("document.querySelector('.audio-dialog')?.open", 15_000);
    await press('Escape', 'Escape');
    // The parentheses make the braces an object; without them a script would read them as a block.
    const found = await view.run<{ backend: string; platform: string; bridge: boolean; node: boolean }>(`({
      backend: pixiPreviewRenderer.canvas.dataset.renderer,
      platform: pixiPreviewRenderer.state.self.clientPlatform,
      query: location.search,
      stats: true,
      hardware: navigator.hardwareConcurrency,
      bridge: typeof vesperunPC !== 'undefined',
      node: typeof require !== 'undefined' || typeof process !== 'undefined',
    })`);
    const sound = found.backend === 'pixi-scene' && found.platform === 'pc' && !found.bridge && !found.node;
    demand(sound, JSON.stringify(found));
    await writeFile(config.gameScreenshot, await view.page.screenshot());
    return found;
  },
};
