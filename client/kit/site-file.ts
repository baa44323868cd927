/**
 * The address of a file that the page asks for by name, with the digest that its document has for it: whatever the
 * browser kept of an earlier release lies under another.
 */
export function siteFile(address: string): string {
  const named = document.querySelector<HTMLMetaElement>('meta[name="game-files"]')?.content.split(' ') ?? [];
  return named.find((each) => each.startsWith(`${address}?`)) ?? address;
}
