export const UNREACHABLE = 'เชื่อมต่อไม่สำเร็จ';

/** Posts JSON and gives the reply; a refusal is thrown in the server's own words. */
export async function api<T = any>(path: string, data: unknown = {}): Promise<T> {
  const reply = await fetch(path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(data),
  });
  // A gateway's own error page isn't JSON.
  const body = await reply.json().catch(() => undefined);
  if (!reply.ok || body === undefined) throw new Error(body?.error || UNREACHABLE);
  return body;
}

export type Api = typeof api;

/** Browsers' own messages for a failed request; they are always in English. */
const UNANSWERED = /^(Failed to fetch|Load failed|NetworkError)/;

export function messageOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error === 'string' ? error : '';
  return error.name === 'TimeoutError' || UNANSWERED.test(error.message) ? UNREACHABLE : error.message;
}
