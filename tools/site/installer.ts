import { readFile } from 'node:fs/promises';
import { filesIn } from './files.ts';

/** Everything in an installer begins at a multiple of this, as it does in a tar archive. */
const BLOCK = 512;
/** Room for the script before the archive. */
const SCRIPT_BYTES = 8 * BLOCK;

/**
 * The installer for Linux: a shell script with an archive behind it. It lays each release into a folder of its own and
 * switches to it in one step, so that a release is there whole or not at all. Whatever goes wrong, the player gets the
 * one that stands.
 */
const SCRIPT = `#!/bin/sh
# Installs Vesperun @VERSION@ for the current user and opens it. It needs Node.js and Chromium.
set -e
home="\${XDG_DATA_HOME:-$HOME/.local/share}/vesperun"
updated=
for argument in "$@"; do
  if [ "$argument" = --updated ]; then updated=--updated; fi
done
play() {
  if [ -e "$home/current/main.js" ]; then
    setsid node "$home/current/main.js" $updated >/dev/null 2>&1 </dev/null &
  fi
}
trap play EXIT
mkdir -p "$home"
fresh=$(mktemp -d "$home/release-@VERSION@.XXXXXX")
trap 'rm -rf "$fresh"; play' EXIT
tail -c +@ARCHIVE@ "$0" | tar -x -C "$fresh"
sync -f "$fresh"
ln -s "\${fresh##*/}" "$fresh.link"
mv -T "$fresh.link" "$home/current"
trap play EXIT
for old in "$home"/release-*; do
  [ "$old" = "$fresh" ] || rm -rf "$old"
done
entries="\${XDG_DATA_HOME:-$HOME/.local/share}/applications"
mkdir -p "$entries"
cat > "$entries/vesperun.desktop" <<END
[Desktop Entry]
Type=Application
Name=Vesperun
Categories=Game;
Exec="$(command -v node)" "$home/current/main.js"
Icon=$home/current/resources/ui-icons-v1/brand.png
END
exit 0
`;

export async function makeInstaller(folder: string, version: string): Promise<Buffer> {
  const script = SCRIPT.replaceAll('@VERSION@', version).replace('@ARCHIVE@', String(SCRIPT_BYTES + 1));
  const head = Buffer.alloc(SCRIPT_BYTES, '\n');
  if (head.write(script) !== Buffer.byteLength(script)) throw new Error("The installer's script has grown too long.");
  const parts: Buffer[] = [head];
  for (const file of filesIn(folder, '.')) {
    const bytes = await readFile(`${folder}/${file}`);
    parts.push(tarHeader(file, bytes.length), bytes, Buffer.alloc(-bytes.length & (BLOCK - 1)));
  }
  return Buffer.concat([...parts, Buffer.alloc(2 * BLOCK)]);
}

/** No dates and no owners: the same program makes the same installer. */
function tarHeader(name: string, size: number): Buffer {
  const header = Buffer.alloc(BLOCK);
  const octal = (value: number, length: number): string => `${value.toString(8).padStart(length - 1, '0')}\0`;
  // A long path is split at a folder.
  const at = name.length > 100 ? name.lastIndexOf('/', 154) : -1;
  header.write(name.slice(at + 1), 0);
  header.write(octal(0o644, 8), 100);
  header.write(octal(0, 8) + octal(0, 8), 108);
  header.write(octal(size, 12) + octal(0, 12), 124);
  header.write('        0', 148);
  header.write('ustar\u000000', 257);
  if (at > 0) header.write(name.slice(0, at), 345);
  const sum = header.reduce((total, byte) => total + byte, 0);
  header.write(`${octal(sum, 7)} `, 148);
  return header;
}
