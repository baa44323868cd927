import type { ActorAction } from '../../shared/types/actors.ts';

/** The frame of a boss's special attack. Frame `impact` appears when the server applies the hit. */
export function signatureFrameIndex(
  { at, strikeAt = at, until = strikeAt }: ActorAction,
  now: number,
  impact: number,
  count: number,
): number {
  const contact = Math.max(0, Math.min(count - 1, impact));
  const wound = (now - at) / Math.max(1, strikeAt - at);
  const past = (now - strikeAt) / Math.max(1, until - strikeAt);
  const index = now < strikeAt ? Math.min(contact - 1, wound * contact) : contact + past * (count - contact);
  return Math.max(0, Math.min(count - 1, Math.floor(index)));
}
