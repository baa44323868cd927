/** Posts JSON and gives the reply; a refusal is thrown in the server's own words. */
export async function api<T = any>(path: string, data: unknown = {}): Promise<T> {
  const reply = await fetch(path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(data),
  });
  // A gateway that answers in the server's place doesn't speak JSON.
  const body = await reply.json().catch(() => undefined);
  if (!reply.ok || body === undefined) throw new Error(body?.error || 'เชื่อมต่อไม่สำเร็จ');
  return body;
}

export type Api = typeof api;

export const messageOf = (error: unknown): string =>
  error instanceof Error ? error.message : typeof error === 'string' ? error : '';
