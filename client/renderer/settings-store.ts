import { defaultRenderSettings, normalizeRenderSettings } from './render-settings.ts';
import type { RenderSettings } from './render-settings.ts';

const ADDRESS = '/api/render-settings';

/** Loads the account's settings, or those of this device if there are none. */
export async function fetchRenderSettings(): Promise<RenderSettings> {
  try {
    const response = await fetch(ADDRESS);
    const stored = response.ok ? ((await response.json()) as { default?: boolean } | null) : undefined;
    return stored && stored.default !== true ? normalizeRenderSettings(stored) : defaultRenderSettings();
  } catch {
    return defaultRenderSettings();
  }
}

export async function saveRenderSettings({ fps, quality }: RenderSettings): Promise<boolean> {
  const body = JSON.stringify({ fps, quality });
  const request = fetch(ADDRESS, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body });
  return request.then(
    ({ ok }) => ok,
    () => false,
  );
}
