/** What the installer of a version is called on the site, and where browsers put it. */
export const installerName = (version: string, system: NodeJS.Platform = process.platform): string =>
  system === 'win32' ? `Vesperun-PC-${version}-Setup.exe` : `Vesperun-Linux-${version}-Setup.sh`;
