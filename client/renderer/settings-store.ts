/*
 * Reads and writes the render settings over HTTP. Neither direction rejects when the request
 * fails: loading falls back to the defaults, and saving resolves to false.
 */
import { takeFirst } from '../start/asked-first.ts';
import { defaultRenderSettings, normalizeRenderSettings } from './render-settings.ts';
import type { RenderSettings } from './render-settings.ts';

const ADDRESS = '/api/render-settings';

/** Loads the account's settings, or those of this device if there are none. */
export async function fetchRenderSettings(): Promise<RenderSettings> {
  try {
    // An answer already requested during the start is used first; only without one is the server
    // asked here.
    const stored = (await takeFirst<{ default?: boolean }>(ADDRESS)) ?? (await ask());
    return stored && stored.default !== true ? normalizeRenderSettings(stored) : defaultRenderSettings();
  } catch {
    return defaultRenderSettings();
  }
}

/**
 * An error status gives `undefined`, which the caller turns into the defaults.
 */
async function ask(): Promise<{ default?: boolean } | undefined> {
  const response = await fetch(ADDRESS);
  return response.ok ? await response.json() : undefined;
}

export async function saveRenderSettings({ fps, quality }: RenderSettings): Promise<boolean> {
  const body = JSON.stringify({ fps, quality });
  const request = fetch(ADDRESS, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body });
  return request.then(
    ({ ok }) => ok,
    () => false,
  );
}
