import type { NewsItem } from '../../../../shared/types/news.ts';

/** Whether there are news that this device hasn't shown. */

const KEY = 'vesperun-read-town-news-v1';
const KEPT = 200;
const PAUSE = 60_000;

type Entries = readonly Pick<NewsItem, 'id'>[];

let latest: readonly unknown[] = [];
/** Cached, as it is needed in every frame; updated when another window changes it. */
let read: unknown[] | undefined;
let askedAt = 0;
let asking = false;

function readStored(): unknown[] {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(KEY) ?? '[]');
    return Array.isArray(stored) ? stored : [];
  } catch {
    return [];
  }
}

function readIds(): unknown[] {
  if (!read) {
    read = readStored();
    addEventListener('storage', ({ key }) => {
      if (key === KEY) read = readStored();
    });
  }
  return read;
}

/** Called in every frame that shows the reporter. */
export const newsAlertActive = (): boolean => latest.some((id) => !readIds().includes(id));

export function markTownNewsRead(entries: Entries): void {
  latest = entries.map(({ id }) => id);
  const known = readIds();
  const fresh = latest.filter((id) => !known.includes(id));
  if (!fresh.length) return;
  read = [...known, ...fresh].slice(-KEPT);
  try {
    localStorage.setItem(KEY, JSON.stringify(read));
  } catch {
    // Without storage the sign appears again on the next visit.
  }
}

/** Requests the news, at most once a minute. */
export async function refreshTownNewsAlert(): Promise<void> {
  if (asking || Date.now() - askedAt < PAUSE) return;
  askedAt = Date.now();
  asking = true;
  try {
    const reply = await fetch('/api/journalist/news', { cache: 'no-store' });
    const { news } = (await reply.json()) as { news?: Entries };
    if (reply.ok && Array.isArray(news)) latest = news.map(({ id }) => id);
  } catch {
    // Keep the previous result.
  } finally {
    asking = false;
  }
}
