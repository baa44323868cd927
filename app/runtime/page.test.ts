/*
 * Checks which events settle `Page.load`. The stub answers the navigation with the id `asked`, so
 * only an end recorded for that document, or a crash, may finish the load.
 */
import { setImmediate as turn } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { Page } from './page.ts';
import type { BrowserEvent, BrowserPipe } from './pipe.ts';
import { Signal } from './signal.ts';

/**
 * With an `unreachableUrl`, `Page` reports the arrival first and then the failure, so the failure
 * counts for this document.
 */
const come = (loaderId: string, unreachableUrl?: string): BrowserEvent => ({
  method: 'Page.frameNavigated',
  params: { frame: { loaderId, unreachableUrl } },
});
const LOADED = { method: 'Page.loadEventFired', params: {} };
const CRASHED = { method: 'Inspector.targetCrashed', params: {} };

// An end counts for all documents that arrived since the last one: after `asked` and `next`, one
// load event settles both.
test.each([
  ['the late end of the document before', [LOADED], 'waiting'],
  ['the late failure of the document before', [come('old', 'x'), LOADED], 'waiting'],
  ['its own end after that', [come('old', 'x'), LOADED, come('asked'), LOADED], 'loaded'],
  ['the end of what it went on to', [come('asked'), come('next'), LOADED], 'loaded'],
  ['its own failure', [come('asked', 'x'), LOADED], 'Page failed to load'],
  ['a crash before it has come', [CRASHED], 'Page closed'],
])('a load that hears %s', async (_, news, outcome) => {
  const events = new Signal<BrowserEvent>();
  const pipe = { events, closed: new Signal(), send: async () => ({ loaderId: 'asked' }) };
  const page = new Page(pipe as unknown as BrowserPipe, 'session', 'target');
  const loading = page.load('file:///home').then(
    () => 'loaded',
    (error: Error) => error.message,
  );
  // These come before `load` has seen the reply to its navigation, so it has to remember ends for
  // ids it doesn't know yet.
  for (const event of news) events.emit({ ...event, sessionId: 'session' });
  // The immediate fires after all pending promise steps, so a load that can settle wins the race.
  expect(await Promise.race([loading, turn('waiting')])).toBe(outcome);
});
