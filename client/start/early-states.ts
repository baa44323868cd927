/** The stream of game states, opened by the page's head before the game can listen. */
export interface EarlyStates {
  clientId: string;
  stream: EventSource;
  /** What it has told so far. */
  heard: string[];
}

const page = globalThis as { earlyStates?: EarlyStates };

/** If no game has taken the stream by then, none will. */
const UNHEARD_MS = 10_000;

export const streamAddress = (clientId: string): string =>
  `/api/events?delta=1${clientId && `&client=${encodeURIComponent(clientId)}`}`;

export function openEarlyStates(): void {
  const clientId = crypto.randomUUID();
  const early: EarlyStates = { clientId, stream: new EventSource(streamAddress(clientId)), heard: [] };
  const drop = (): void => {
    if (page.earlyStates !== early) return;
    delete page.earlyStates;
    early.stream.close();
  };
  early.stream.onmessage = ({ data }) => early.heard.push(data);
  early.stream.onerror = drop;
  setTimeout(drop, UNHEARD_MS);
  page.earlyStates = early;
}

/** Returns the stream to its first caller only. */
export function takeEarlyStates(): EarlyStates | undefined {
  const { earlyStates } = page;
  delete page.earlyStates;
  return earlyStates;
}
