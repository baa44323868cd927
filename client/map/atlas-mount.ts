import type { Send } from '../../shared/types/commands.ts';

/** Types for adding an atlas to a page and removing it. */

export interface WorldAtlasOptions {
  /** Shows only the route to the dungeon. */
  dungeons?: boolean;
  /** In the encyclopedia, without buttons for walking. */
  wiki?: boolean;
}

export type MountWorldAtlas = (
  el: HTMLElement,
  getState: () => { self: { mapId: string } } | undefined,
  send: Send,
  /** Closes the map. */
  close: () => void,
  /** Shows the detailed map of an area. */
  onDetail: (mapId: string) => void,
  /** The area selected at first, if the atlas contains it. */
  initial?: string,
  options?: WorldAtlasOptions,
) => void;

/** Calls `end` when the atlas is removed from the page. */
export function endWithPage(root: HTMLElement, end: () => void): void {
  const watch = new MutationObserver(() => {
    if (root.isConnected) return;
    watch.disconnect();
    end();
  });
  const host = root.parentElement!;
  for (const place of [host, host.parentElement]) if (place) watch.observe(place, { childList: true });
}
