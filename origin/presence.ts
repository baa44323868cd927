/** How often a page speaks that doesn't say so, as those of earlier releases. */
const USUAL_MS = 5000;
/** So late may its word be on a slow line, also after its stream has broken. Then it shows nobody the city, until it speaks again. */
const LATE_MS = 2000;
/** And after so long without a word its player has left. */
const LEASE_MS = 20_000;

interface Page {
  playerId: string;
  heardAt: number;
  /** How often it speaks. */
  every: number;
  /** When it is taken to be gone. */
  silentAt: number;
}

/** Which pages keep which players in the city. Only what a page says itself shows that it is there, not what it is told. */
export class Presence {
  private readonly pages = new Map<string, Page>();
  /** Those that have said goodbye, and until when their players are in the city. */
  private readonly left = new Map<string, { playerId: string; until: number }>();

  /** It asks for the city, maybe again. */
  welcome(pageId: string): void {
    this.left.delete(pageId);
  }

  /** Renews a page's lease; says whether the earlier one had run out. A page may say how often it speaks. */
  renew(pageId: string, playerId: string, now: number, often = USUAL_MS): { expired: boolean } {
    // What was under way when it said goodbye brings nobody back; a page that is there after all asks for the city.
    if (this.left.has(pageId)) return { expired: true };
    const page = this.pages.get(pageId);
    const every = Math.min(often, page?.every ?? USUAL_MS);
    this.pages.set(pageId, { playerId, heardAt: now, every, silentAt: now + every + LATE_MS });
    return { expired: !page || now - page.heardAt >= LEASE_MS };
  }

  /**
   * Commands don't name their page: it is none that fell silent while another speaks. Says whether there is one, for
   * nobody acts who has said goodbye.
   */
  hear(playerId: string, now: number): boolean {
    const theirs = [...this.pages].filter(([, page]) => page.playerId === playerId);
    const speaking = theirs.filter(([, { silentAt }]) => now < silentAt);
    for (const [pageId] of speaking.length ? speaking : theirs) this.renew(pageId, playerId, now);
    return theirs.length > 0;
  }

  /** Its stream has broken. */
  lose(pageId: string, now: number): void {
    const page = this.pages.get(pageId);
    if (page) page.silentAt = Math.min(page.silentAt, now + LATE_MS);
  }

  /** A page that is loaded anew says goodbye as well: its player is waited for like one whose line has broken. */
  leave(pageId: string, now: number): void {
    const page = this.pages.get(pageId);
    if (page) this.left.set(pageId, { playerId: page.playerId, until: now + LEASE_MS });
    this.pages.delete(pageId);
  }

  /** Gives up all pages of these players. */
  expel(playerIds: readonly string[]): void {
    for (const pages of [this.pages, this.left])
      for (const [pageId, { playerId }] of pages) if (playerIds.includes(playerId)) pages.delete(pageId);
  }

  /** The players who are in the city, each with whether one of their pages is there to show it. */
  present(now: number): Map<string, boolean> {
    const present = new Map<string, boolean>();
    for (const [pageId, { playerId, heardAt, silentAt }] of this.pages) {
      if (now - heardAt >= LEASE_MS) this.pages.delete(pageId);
      else present.set(playerId, present.get(playerId) || now < silentAt);
    }
    for (const [pageId, { playerId, until }] of this.left) {
      if (now >= until) this.left.delete(pageId);
      else if (!present.has(playerId)) present.set(playerId, false);
    }
    return present;
  }

  /** The clock has been set: nobody has been silent for longer than before. */
  jump(ms: number): void {
    for (const page of this.pages.values()) {
      page.heardAt += ms;
      page.silentAt += ms;
    }
    for (const player of this.left.values()) player.until += ms;
  }
}
