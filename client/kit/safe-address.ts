/** Addresses that come from outside are used only where they can do no harm. */

/** Accepts pictures of this site and data URLs. */
export function safePicture(address: unknown): string {
  if (typeof address !== 'string') return '';
  if (/^data:image\/(png|jpeg|webp|gif);base64,[A-Za-z0-9+/=]+$/.test(address)) return address;
  return /^\/(?![/\\])/.test(address) ? address : '';
}

/** Accepts web addresses; others become an empty text. */
export function safeLink(address: unknown): string {
  try {
    const url = new URL(String(address), 'https://invalid.invalid');
    return /^https?:$/.test(url.protocol) && url.hostname !== 'invalid.invalid' ? url.href : '';
  } catch {
    return '';
  }
}
