/** Commands that a page may send before it shows the place: chat, the introduction, and releasing the keys. */
const SAID_WHILE_LOADING: ReadonlySet<string> = new Set([
  'chat',
  'chatDetail',
  'friendChat',
  'introComplete',
  'introRecover',
]);

/** Any other command means that the player sees the place. */
export const saidWhileLoading = (type: string, { action, x, y }: Readonly<Record<string, unknown>>): boolean =>
  SAID_WHILE_LOADING.has(type) || (type === 'group' && action === 'chat') || (type === 'keys' && x === 0 && y === 0);
