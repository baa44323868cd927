/** How long a page counts as present without a word from it. */
const LEASE_MS = 20_000;

/** Which pages keep which players in the city. */
export class Presence {
  private readonly leases = new Map<string, { playerId: string; until: number }>();

  /** Renews a page's lease; says whether the earlier one had run out. */
  renew(pageId: string, playerId: string, now: number): { expired: boolean } {
    const lease = this.leases.get(pageId);
    this.leases.set(pageId, { playerId, until: now + LEASE_MS });
    this.leases.delete(playerId);
    return { expired: !lease || lease.until <= now };
  }

  /** Says who has no other page left. */
  leave(pageId: string): string | undefined {
    const playerId = this.leases.get(pageId)?.playerId;
    this.leases.delete(pageId);
    return [...this.leases.values()].some((lease) => lease.playerId === playerId) ? undefined : playerId;
  }

  /** Keeps a player in the city whose pages have all gone: a lease from then on, unless one comes back. */
  hold(playerId: string, from: number): void {
    this.leases.set(playerId, { playerId, until: from + LEASE_MS });
  }

  /** Gives up all pages of these players. */
  expel(playerIds: readonly string[]): void {
    for (const [pageId, { playerId }] of this.leases) if (playerIds.includes(playerId)) this.leave(pageId);
  }

  /** The players that somebody is still playing. */
  present(now: number): Set<string> {
    for (const [pageId, { until }] of this.leases) if (until <= now) this.leases.delete(pageId);
    return new Set([...this.leases.values()].map(({ playerId }) => playerId));
  }
}
