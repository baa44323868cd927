import type { Send } from '../../shared/types/commands.ts';

/** How an atlas of the world comes onto a page, and how it goes again. */

export interface WorldAtlasOptions {
  /** Shows only the way to the dungeon. */
  dungeons?: boolean;
  /** Nobody walks here: the page only tells about the world. */
  wiki?: boolean;
}

export type MountWorldAtlas = (
  el: HTMLElement,
  getState: () => { self: { mapId: string } } | undefined,
  send: Send,
  /** Closes the map around the atlas. */
  close: () => void,
  /** Shows one area from above. */
  onDetail: (mapId: string) => void,
  /** Chosen first, if it is on the atlas. */
  initial?: string,
  options?: WorldAtlasOptions,
) => void;

/** An atlas ends when its page shows something else; nobody has to tell it. */
export function endWithPage(root: HTMLElement, end: () => void): void {
  const watch = new MutationObserver(() => {
    if (root.isConnected) return;
    watch.disconnect();
    end();
  });
  const host = root.parentElement!;
  for (const place of [host, host.parentElement]) if (place) watch.observe(place, { childList: true });
}
