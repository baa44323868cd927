/** A page speaks every five seconds. One that hasn't for so long shows nobody the city, until it speaks again. */
const SILENCE_MS = 7000;
/** And after so long without a word its player has left. */
const LEASE_MS = 20_000;
/** One whose stream breaks asks in another way at once, though a slow line takes its time. */
const RETRY_MS = 2000;

interface Page {
  playerId: string;
  heardAt: number;
  /** When it is taken to be gone. */
  silentAt: number;
}

/** Which pages keep which players in the city. Only what a page says itself shows that it is there, not what it is told. */
export class Presence {
  private readonly pages = new Map<string, Page>();
  /** Until when those are in the city whose page has said goodbye. */
  private readonly parting = new Map<string, number>();

  /** Renews a page's lease; says whether the earlier one had run out. */
  renew(pageId: string, playerId: string, now: number): { expired: boolean } {
    const page = this.pages.get(pageId);
    this.pages.set(pageId, { playerId, heardAt: now, silentAt: now + SILENCE_MS });
    return { expired: !page || now - page.heardAt >= LEASE_MS };
  }

  /** Commands don't name their page: whoever acts has one, and it is none that fell silent while another speaks. */
  hear(playerId: string, now: number): void {
    const theirs = [...this.pages].filter(([, page]) => page.playerId === playerId);
    const speaking = theirs.filter(([, { silentAt }]) => now < silentAt);
    for (const [pageId] of speaking.length ? speaking : theirs) this.renew(pageId, playerId, now);
  }

  /** Its stream has broken. */
  lose(pageId: string, now: number): void {
    const page = this.pages.get(pageId);
    if (page) page.silentAt = Math.min(page.silentAt, now + RETRY_MS);
  }

  /** A page that is loaded anew says goodbye as well: its player is waited for like one whose line has broken. */
  leave(pageId: string, now: number): void {
    const page = this.pages.get(pageId);
    if (page) this.parting.set(page.playerId, now + LEASE_MS);
    this.pages.delete(pageId);
  }

  /** Gives up all pages of these players. */
  expel(playerIds: readonly string[]): void {
    for (const [pageId, { playerId }] of this.pages) if (playerIds.includes(playerId)) this.pages.delete(pageId);
    for (const playerId of playerIds) this.parting.delete(playerId);
  }

  /** The players who are in the city, each with whether one of their pages is there to show it. */
  present(now: number): Map<string, boolean> {
    const present = new Map<string, boolean>();
    for (const [pageId, { playerId, heardAt, silentAt }] of this.pages) {
      if (now - heardAt >= LEASE_MS) this.pages.delete(pageId);
      else present.set(playerId, present.get(playerId) || now < silentAt);
    }
    for (const [playerId, until] of this.parting) {
      if (now >= until) this.parting.delete(playerId);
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
    for (const [playerId, until] of this.parting) this.parting.set(playerId, until + ms);
  }
}
