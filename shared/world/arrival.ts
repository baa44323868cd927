/** What a page may say before it shows the place: words to others, its way through the introduction, and that no key is held. */
const SAID_WHILE_LOADING: ReadonlySet<string> = new Set([
  'chat',
  'chatDetail',
  'friendChat',
  'introComplete',
  'introRecover',
]);

/** Whoever says anything else sees where they are. */
export const saidWhileLoading = (type: string, { action, x, y }: Readonly<Record<string, unknown>>): boolean =>
  SAID_WHILE_LOADING.has(type) || (type === 'group' && action === 'chat') || (type === 'keys' && x === 0 && y === 0);
