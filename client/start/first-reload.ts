const RELOADED = 'vsp-update-reload';

/** Allows one automatic reload per worker and tab, to avoid endless reloads. */
export function firstReload(worker = ''): boolean {
  try {
    if (sessionStorage.getItem(RELOADED) === worker) return false;
    sessionStorage.setItem(RELOADED, worker);
    return true;
  } catch {
    return false;
  }
}
