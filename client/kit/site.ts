/**
 * Addresses that belong to this site. A release sets them, and the one that players pass on in `shared/site.ts`; the
 * local game has none but its own.
 */
export const SITE_HOSTS: readonly string[] = [];

/** Where players reach the team, if there is such a place. */
export const SUPPORT_CHANNEL: string = '';

/** The workspace of those who run the game; a release whose public site is elsewhere names it whole. */
export const WORKSPACE: string = '/admin';
