/**
 * Times a small request every five seconds and writes the result into a label, but only while the
 * caller reports a connection through `updateConnection`. A new probe starts only when the one
 * before has ended or was dropped. Losing the connection or disposing aborts the probe under way,
 * and a failed one leaves a dash instead of a number.
 */
const EVERY = 5_000;
const TIMEOUT = 3_000;

export interface PingOptions {
  fetchPing?: (url: string, init: RequestInit) => Promise<Response>;
  clock?: () => number;
  repeat?: (work: () => void, every: number) => unknown;
  cancelRepeat?: (timer: any) => void;
  enabled?: () => boolean;
  hidden?: () => boolean;
}

export interface ServerPing {
  updateConnection(ok: boolean): void;
  dispose(): void;
}

/** Shows how long a request to the server takes, measured apart from snapshots and frames. */
export function mountServerPing(
  label: HTMLElement,
  {
    fetchPing = (url, init) => fetch(url, init),
    clock = () => performance.now(),
    repeat = (work, every) => setInterval(work, every),
    cancelRepeat = (timer) => clearInterval(timer),
    enabled = () => globalThis.matchMedia?.('(min-width: 761px)').matches ?? true,
    hidden = () => document.hidden,
  }: PingOptions = {},
): ServerPing {
  let connected = false;
  let stopped = false;
  // Raised by each drop, so that a probe from before a lost connection can't write its text after
  // a quick reconnect.
  let generation = 0;
  let request: AbortController | undefined;

  label.closest('.connection')?.classList.add('server-ping');
  const timer = repeat(() => void probe(), EVERY);

  async function probe(): Promise<void> {
    if (stopped || !connected || !enabled() || hidden() || request) return;
    const mine = generation;
    const asked = new AbortController();
    request = asked;
    // Shorter than a round, so a request that hangs has given up before the next one is due.
    const timeout = setTimeout(() => asked.abort(), TIMEOUT);
    const start = clock();
    let text = 'ปิง — ms';
    try {
      const reply = await fetchPing('/api/ping', { cache: 'no-store', signal: asked.signal });
      if (!reply.ok) throw new Error('Ping failed');
      if ((await reply.json())?.ok !== true) throw new Error('Invalid ping');
      text = `ปิง ${Math.max(0, Math.round(clock() - start))} ms`;
    } catch {
      // The label shows the failure, and the next round tries again.
    } finally {
      clearTimeout(timeout);
      // After a drop a newer probe may already hold this place, and it must stay abortable.
      if (request === asked) request = undefined;
    }
    if (!stopped && connected && mine === generation && enabled()) label.textContent = text;
  }

  function drop(): void {
    generation++;
    request?.abort();
    request = undefined;
  }

  return {
    updateConnection(ok) {
      if (!ok) {
        connected = false;
        drop();
        label.textContent = 'กำลังเชื่อมต่อใหม่';
      } else if (!connected) {
        connected = true;
        // Where pings are off, this text stays, since `probe` returns at once.
        label.textContent = enabled() ? 'กำลังวัดปิง…' : 'สัญญาณปกติ';
        void probe();
      }
    },
    dispose() {
      stopped = true;
      drop();
      cancelRepeat(timer);
    },
  };
}
