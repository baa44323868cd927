/** Shows the progress on the loading screen; an empty message hides it. */
export function showSceneStatus(
  message: string,
  place: string | undefined,
  error: unknown,
  retry: (() => void) | undefined,
): void {
  const overlay = document.getElementById('loading');
  if (!overlay) return;
  overlay.dataset.loadingMode = 'scene';
  overlay.setAttribute('aria-live', 'polite');
  overlay.classList.toggle('hidden', !message);
  // The error look needs a message and a way to retry; an error alone doesn't set it.
  overlay.toggleAttribute('data-error', Boolean(message && retry));
  if (message) {
    // The reason is cut to 240 characters and shown only beside a retry button. For an error
    // "timeout" the detail line ends in " · timeout".
    const reason = retry && error ? ` · ${(error instanceof Error ? error.message : String(error)).slice(0, 240)}` : '';
    write(overlay, 'p', message);
    write(overlay, '.loading-detail', (place ?? 'กำลังเตรียมพื้นที่') + reason);
  }
  showRetry(overlay, retry);
}

const write = (overlay: HTMLElement, part: string, text: string): void => {
  const element = overlay.querySelector(part);
  if (element) element.textContent = text;
};

/** Shows the retry button, and removes the start-up's own, which has another function. */
function showRetry(overlay: HTMLElement, retry: (() => void) | undefined): void {
  for (const other of overlay.querySelectorAll('button:not([data-scene-retry])')) other.remove();
  let button = overlay.querySelector<HTMLButtonElement>('[data-scene-retry]');
  if (!button && retry) {
    button = document.createElement('button');
    button.className = 'service-primary';
    // The value may be empty, as the selectors only ask whether the attribute exists. It lets
    // later calls find this button again instead of adding another.
    button.dataset.sceneRetry = '';
    button.textContent = 'ลองโหลดอีกครั้ง';
    overlay.querySelector('.loading-card')?.append(button);
  }
  if (!button) return;
  button.hidden = !retry;
  // Assigning `onclick` replaces the handler of the previous call, so a click never runs an
  // outdated retry as well.
  button.onclick = retry ?? null;
}
