/** Who may play now: everybody, those on a list, or only the administrators, who look after the closed city. */
export const ACCESS = ['open', 'whitelist', 'maintenance'] as const;

export interface Entrance {
  access: (typeof ACCESS)[number];
  /** Accounts on the list, by username. */
  whitelist: readonly string[];
}

export const isOpenTo = ({ access, whitelist }: Entrance, username: string | undefined): boolean =>
  access === 'open' || (access === 'whitelist' && username !== undefined && whitelist.includes(username));
