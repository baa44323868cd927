/*
 * Answers requests that arrive as JSON text with an id and a name. Each answer repeats the id, so
 * the page can match it to its request, and carries either a value or an error message.
 */
import type { AppWindow, HomeMessage } from '../../runtime/window.ts';

interface BridgeOptions {
  window: AppWindow;
  launcherURL: string;
  status(): unknown;
  openGame(): Promise<void>;
}

/** Answers requests of the launcher's page; those of other pages are ignored. */
export function serveLauncher({ window, launcherURL, status, openGame }: BridgeOptions): void {
  // The comparison is exact, so even the launcher's address with a query added doesn't pass.
  const trustedIPC = ({ mainFrame, url }: HomeMessage): boolean => mainFrame && url === launcherURL;

  async function perform(name: unknown): Promise<unknown> {
    if (name === 'status') return status();
    if (name !== 'play') throw new Error('Unknown launcher action');
    // The answer waits until opening has ended; a failure there becomes the error of this request.
    await openGame();
    return { ok: true };
  }

  window.messages.listen(async (message) => {
    const { id, name } = JSON.parse(message.text) as { id: string; name: unknown };
    try {
      if (!trustedIPC(message)) throw new Error('Unauthorized launcher request');
      window.tell('pc:action', { id, value: await perform(name) });
    } catch (error) {
      window.tell('pc:action', { id, error: (error as Error).message });
    }
  });
}
