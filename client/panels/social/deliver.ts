import type { CommandResult } from '../../../shared/types/commands.ts';

/** An unsent message with its id, which stays the same when it is sent again. */
export interface Draft {
  text: string;
  requestId?: string;
}

/** Changes the text, which makes it a new message. */
export function edit(draft: Draft, text: string): void {
  if (text !== draft.text) delete draft.requestId;
  draft.text = text;
}

/** Extra milliseconds on top of the server's waiting time. */
const MARGIN = 25;

interface Delivery {
  send(): Promise<CommandResult | undefined>;
  /** Whether player and recipients are still the same. */
  current(): boolean;
  /** Called with the waiting time demanded by the server, and with 0 afterwards. */
  onWait?(ms: number): void;
  onResume?(): void;
}

/**
 * Sends a message at most three times: again without an answer, and once more after a waiting time demanded by the
 * server. Without any answer it returns nothing, as the message is not tried again by itself.
 */
export async function deliver({ send, current, onWait, onResume }: Delivery): Promise<CommandResult | undefined> {
  let result = await send();
  if ((!result || result.unanswered) && current()) result = await send();
  const wait = result?.retryAfterMs ?? 0;
  if (wait > 0 && current()) {
    onWait?.(wait);
    await new Promise((resolve) => setTimeout(resolve, wait + MARGIN));
    onResume?.();
    if (current()) result = await send();
  }
  return result?.unanswered ? undefined : result;
}
