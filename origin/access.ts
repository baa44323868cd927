/** Who may play now: everybody, those on a list, or only the administrators, who look after the closed city. */
export const ACCESS = ['open', 'whitelist', 'maintenance'] as const;

export interface Entrance {
  access: (typeof ACCESS)[number];
  /** Accounts on the list, by username. */
  whitelist: readonly string[];
}

/** Whether an account is on a list of usernames; capitals make no difference. */
export function isListed(list: readonly string[], username: string | undefined): boolean {
  const wanted = username?.toLowerCase();
  return list.some((name) => name.trim().toLowerCase() === wanted);
}

export const isOpenTo = ({ access, whitelist }: Entrance, username: string | undefined): boolean =>
  access === 'open' || (access === 'whitelist' && isListed(whitelist, username));
