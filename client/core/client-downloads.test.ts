/*
 * Checks which browsers are offered an installer, and which one, with both feeds served from a map
 * instead of the network.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { installerFor } from './client-downloads.ts';

const WINDOWS = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0';
/**
 * `installerFor` expects JSON wrapped in base64 inside more JSON, so the fake feed is packed the
 * same way.
 */
const feed = (url: string): string => JSON.stringify({ payload: btoa(JSON.stringify({ installer: { url } })) });

// Android has "Linux" without "X11;", and CrOS has "X11;" without "Linux", so neither matches a
// feed. The second row matches the Windows feed, so only the platform check can turn it away.
test.each([
  [WINDOWS, '/windows.exe'],
  [`${WINDOWS} VesperunPC/0.8.0`, undefined],
  ['Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0', '/linux.sh'],
  ['Mozilla/5.0 (X11; Ubuntu; Linux x86_64; rv:140.0) Gecko/20100101 Firefox/140.0', '/linux.sh'],
  ['Mozilla/5.0 (X11; CrOS x86_64 14541.0.0) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0', undefined],
  ['Mozilla/5.0 (Linux; Android 15; Pixel 9) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0', undefined],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Safari/605.1', undefined],
])('%s is offered %s', async (userAgent, installer) => {
  const feeds = new Map([
    ['/pc/channel.json', feed('/windows.exe')],
    ['/pc/channel-linux.json', feed('/linux.sh')],
  ]);
  vi.stubGlobal('fetch', async (address: string) => new Response(feeds.get(address)));
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(await installerFor(userAgent)).toBe(installer);
  // The stub now answers with an empty body, which fails to parse.
  feeds.clear();
  expect(await installerFor(userAgent)).toBeUndefined();
});
