/** Addresses that come from outside are used only where they can do no harm. */

/** A picture: of this site, or drawn into the address itself. */
export function safePicture(address: unknown): string {
  if (typeof address !== 'string') return '';
  if (/^data:image\/(png|jpeg|webp|gif);base64,[A-Za-z0-9+/=]+$/.test(address)) return address;
  return /^\/(?![/\\])/.test(address) ? address : '';
}

/** A link: an address on the web, or nothing. */
export function safeLink(address: unknown): string {
  try {
    const url = new URL(String(address), 'https://invalid.invalid');
    return /^https?:$/.test(url.protocol) && url.hostname !== 'invalid.invalid' ? url.href : '';
  } catch {
    return '';
  }
}
