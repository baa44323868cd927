/**
 * Hosts of this site. A release sets them here, and its public address in `shared/site.ts`; the local game needs none.
 */
export const SITE_HOSTS: readonly string[] = [];

/** Where players reach the team, if there is such a place. */
export const SUPPORT_CHANNEL: string = '';

/** Address of the administrators' workspace; a full address if it is on another host. */
export const WORKSPACE: string = '/admin';
