const RELOADED = 'vsp-update-reload';

/** What doesn't help must not send the page into endless reloads: one by itself, for each worker and tab. */
export function firstReload(worker = ''): boolean {
  try {
    if (sessionStorage.getItem(RELOADED) === worker) return false;
    sessionStorage.setItem(RELOADED, worker);
    return true;
  } catch {
    return false;
  }
}
