/** File name of a version's installer, on the site and in the player's downloads. */
export const installerName = (version: string, system: NodeJS.Platform = process.platform): string =>
  system === 'win32' ? `Vesperun-PC-${version}-Setup.exe` : `Vesperun-Linux-${version}-Setup.sh`;
