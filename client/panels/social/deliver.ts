import type { CommandResult } from '../../../shared/types/commands.ts';

/** An unsent text, and the name by which the server will know it however often it is sent. */
export interface Draft {
  text: string;
  requestId?: string;
}

/** Another text is another message. */
export function edit(draft: Draft, text: string): void {
  if (text !== draft.text) delete draft.requestId;
  draft.text = text;
}

/** What the server asks to wait, and a little for its clock. */
const MARGIN = 25;

interface Delivery {
  send(): Promise<CommandResult | undefined>;
  /** Whether it is still the same player who speaks to the same people. */
  current(): boolean;
  /** Tells for how long the server asked to wait, and when that is over. */
  onWait?(ms: number): void;
  onResume?(): void;
}

/** Sends one message at most three times: again when nothing came back, and once more after the wait that was asked for. */
export async function deliver({ send, current, onWait, onResume }: Delivery): Promise<CommandResult | undefined> {
  let result = await send();
  if (!result && current()) result = await send();
  const wait = result?.retryAfterMs ?? 0;
  if (wait > 0 && current()) {
    onWait?.(wait);
    await new Promise((resolve) => setTimeout(resolve, wait + MARGIN));
    onResume?.();
    if (current()) result = await send();
  }
  return result;
}
