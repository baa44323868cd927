/** How often a page gives a sign of life unless it says otherwise; pages of earlier releases don't. */
const USUAL_MS = 5000;
/** How late a sign of life may be, also after the stream broke; then the page counts as gone until the next one. */
const LATE_MS = 2000;
/** After this long without a sign of life the player leaves the city. */
const LEASE_MS = 20_000;

interface Page {
  playerId: string;
  heardAt: number;
  /** Milliseconds between the page's signs of life. */
  every: number;
  /** When the page counts as gone. */
  silentAt: number;
}

/** Which pages keep which players in the city. Only what a page sends proves that it is open, not what it is sent. */
export class Presence {
  private readonly pages = new Map<string, Page>();
  /** Pages that have said goodbye, and until when their players stay in the city. */
  private readonly left = new Map<string, { playerId: string; until: number }>();

  /** The page asks for the city: an earlier goodbye is void. */
  welcome(pageId: string): void {
    this.left.delete(pageId);
  }

  /** Records a sign of life; says whether the page had been given up. `often` is how often it will send one. */
  renew(pageId: string, playerId: string, now: number, often = USUAL_MS): { expired: boolean } {
    // A request sent before the goodbye may arrive after it and must not bring the player back; an open page calls
    // `welcome`.
    if (this.left.has(pageId)) return { expired: true };
    const page = this.pages.get(pageId);
    const every = Math.min(often, page?.every ?? USUAL_MS);
    this.pages.set(pageId, { playerId, heardAt: now, every, silentAt: now + every + LATE_MS });
    return { expired: !page || now - page.heardAt >= LEASE_MS };
  }

  /**
   * Records a command as a sign of life. Commands don't name their page, so it counts for the pages that aren't silent,
   * or for all if all are. Returns false if the player has no page: nobody acts after saying goodbye.
   */
  hear(playerId: string, now: number): boolean {
    const theirs = [...this.pages].filter(([, page]) => page.playerId === playerId);
    const speaking = theirs.filter(([, { silentAt }]) => now < silentAt);
    for (const [pageId] of speaking.length ? speaking : theirs) this.renew(pageId, playerId, now);
    return theirs.length > 0;
  }

  has(pageId: string): boolean {
    return this.pages.has(pageId);
  }

  /** Whether the page has given its last sign of life in time. */
  speaks(pageId: string, now: number): boolean {
    const page = this.pages.get(pageId);
    return !!page && now < page.silentAt;
  }

  /** The page's stream has broken. */
  lose(pageId: string, now: number): void {
    const page = this.pages.get(pageId);
    if (page) page.silentAt = Math.min(page.silentAt, now + LATE_MS);
  }

  /** The page has said goodbye. As it does so when reloaded, too, its player stays for a while. */
  leave(pageId: string, now: number): void {
    const page = this.pages.get(pageId);
    if (page) this.left.set(pageId, { playerId: page.playerId, until: now + LEASE_MS });
    this.pages.delete(pageId);
  }

  /** Forgets all pages of these players. */
  expel(playerIds: readonly string[]): void {
    for (const pages of [this.pages, this.left])
      for (const [pageId, { playerId }] of pages) if (playerIds.includes(playerId)) pages.delete(pageId);
  }

  /** The players in the city, each with whether one of their pages shows it to them. */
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

  /** The clock has been set: moments move along, so that no page seems silent for longer than it was. */
  jump(ms: number): void {
    for (const page of this.pages.values()) {
      page.heardAt += ms;
      page.silentAt += ms;
    }
    for (const player of this.left.values()) player.until += ms;
  }
}
