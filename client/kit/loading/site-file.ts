/**
 * The address of a file with the digest that the document has for it, so that browsers don't use a cached file of an
 * earlier release.
 */
export function siteFile(address: string): string {
  const named = document.querySelector<HTMLMetaElement>('meta[name="game-files"]')?.content.split(' ') ?? [];
  return named.find((each) => each.startsWith(`${address}?`)) ?? address;
}
