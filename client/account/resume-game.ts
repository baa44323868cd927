/** Whether the signed-in account still plays this character. No other one is chosen instead. */
export async function canResumeGame(playerId: string | undefined, ask: typeof fetch = fetch): Promise<boolean> {
  if (!playerId) return false;
  const reply = await ask('/api/me', { cache: 'no-store', signal: AbortSignal.timeout(4_000) });
  if (reply.status === 401 || reply.status === 403) return false;
  if (!reply.ok) throw new Error('Game session temporarily unavailable');
  const id = (await reply.json())?.self?.id;
  if (!id) throw new Error('Game session unavailable');
  return id === playerId;
}
