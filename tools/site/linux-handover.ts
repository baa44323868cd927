/** What every program for Windows says to a system that is older than it. */
const DOS_MESSAGE = 'This program cannot be run in DOS mode.';
/** Its checksum leaves these out. */
const HEADER_BYTES = 512;

interface LinuxFeed {
  /** Its whole address. */
  feed: string;
  publicKey: string;
}

/**
 * Programs that were installed on Linux before it had a feed of its own take the installer for Windows for theirs. The
 * system doesn't know what it is and hands it to the shell. So a line of shell stands where nobody reads, and leads to
 * a few more behind the end: they run the installer that Linux's feed names, or else start the program again.
 */
export function handOverOnLinux(installer: Buffer, linux: LinuxFeed): Buffer {
  const at = installer.subarray(0, HEADER_BYTES).indexOf(DOS_MESSAGE);
  const room = installer.readUInt32LE(0x3c) - at;
  const line = `\ntail -c +${installer.length + 1} "$0"|sh -s "$@";exit\n`;
  if (at < 0 || line.length > room) throw new Error('The installer for Windows has no room for a line of shell.');
  const header = Buffer.from(installer.subarray(0, HEADER_BYTES));
  // A first line that ends at once tells every shell that this is text. Windows doesn't read that byte.
  header[2] = 0x0a;
  header.fill(0, at, at + room).write(line, at);
  return Buffer.concat([header, installer.subarray(HEADER_BYTES), Buffer.from(scriptFor(linux))]);
}

const scriptFor = ({ feed, publicKey }: LinuxFeed): string => `file=$(mktemp)
if node --input-type=module -e '
  import { createHash, verify } from "node:crypto";
  import { writeFileSync } from "node:fs";
  const feed = ${JSON.stringify(feed)};
  const { payload, signature } = await (await fetch(feed)).json();
  const release = Buffer.from(payload, "base64");
  if (!verify(null, release, ${JSON.stringify(publicKey)}, Buffer.from(signature, "base64"))) process.exit(1);
  const { url, sha256 } = JSON.parse(release).installer;
  const installer = Buffer.from(await (await fetch(new URL(url, feed))).arrayBuffer());
  if (createHash("sha256").update(installer).digest("hex") !== sha256) process.exit(1);
  writeFileSync(process.argv[1], installer);
' "$file"; then
  sh "$file" "$@" </dev/null
else
  setsid node "\${XDG_DATA_HOME:-$HOME/.local/share}/vesperun/current/main.js" --updated >/dev/null 2>&1 </dev/null &
fi
rm -f "$file"
exit
`;
