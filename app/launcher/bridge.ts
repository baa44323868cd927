/** What the launcher's page can ask of the program. */
export interface LauncherBridge {
  action(name: string, value?: unknown): Promise<unknown>;
  onStatus(callback: unknown): void;
}

declare global {
  interface Window {
    /** Sends messages to the program. The bridge removes it before the page's own scripts run. */
    vesperunPort?: (text: string) => void;
  }
}

interface Answer {
  id: string;
  value?: unknown;
  error?: string;
}

const port = window.vesperunPort;
delete window.vesperunPort;

const waiting = new Map<string, (answer: Answer) => void>();
let lastId = 0;

const detailOf = (event: Event): unknown => (event as CustomEvent).detail;

addEventListener('pc:action', (event) => {
  const answer = detailOf(event) as Answer;
  waiting.get(answer.id)?.(answer);
  waiting.delete(answer.id);
});

const vesperunPC: LauncherBridge = Object.freeze({
  action(name: string, value?: unknown): Promise<unknown> {
    if (name !== 'status' && name !== 'play') return Promise.reject(new Error('Unknown action'));
    return new Promise((resolve, reject) => {
      lastId += 1;
      // The page is reloaded after each game; the id keeps it from taking answers to earlier requests.
      const id = `${performance.timeOrigin}/${lastId}`;
      waiting.set(id, (answer) => {
        if (answer.error === undefined) resolve(answer.value);
        else reject(new Error(answer.error));
      });
      port!(JSON.stringify({ id, name, value: typeof value === 'string' ? value : undefined }));
    });
  },
  onStatus(callback: unknown): void {
    if (typeof callback === 'function') addEventListener('pc:status', (event) => callback(detailOf(event)));
  },
});

if (port) Object.defineProperty(globalThis, 'vesperunPC', { value: vesperunPC });
