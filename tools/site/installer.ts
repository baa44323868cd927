import { readFile } from 'node:fs/promises';
import { build } from 'esbuild';
import { sha256 } from './channel.ts';
import { filesIn } from './files.ts';
import { installerIdentity } from './program-identity.ts';

/** Block size of tar archives; all parts of an installer start at a multiple of it. */
const BLOCK = 512;
/** Space reserved for the script in front of the archive. */
const SCRIPT_BYTES = 32 * BLOCK;

const SOURCES = 'tools/site/linux';

/**
 * Makes the installer for Linux: a shell script followed by an archive. If `held` installs the same program, it stays:
 * patches for players start from the very file that they have. The game's code in it may be older; the page then
 * downloads the new files.
 */
export async function makeInstaller(folder: string, version: string, held?: Buffer): Promise<Buffer> {
  const { outputFiles } = await build({
    entryPoints: [`${SOURCES}/install.ts`],
    bundle: true,
    write: false,
    platform: 'node',
    format: 'esm',
    target: 'node20',
    define: { VERSION: JSON.stringify(version), ARCHIVE: String(SCRIPT_BYTES) },
  });
  const script = (await readFile(`${SOURCES}/setup.sh`, 'utf8'))
    .replace('@VERSION@', version)
    .replace('@PROGRAM@', sha256(await installerIdentity(folder)))
    .replace('@INSTALL@\n', () => outputFiles[0]!.text);
  const head = Buffer.alloc(SCRIPT_BYTES, '\n');
  if (head.write(script) !== Buffer.byteLength(script)) throw new Error("The installer's script has grown too long.");
  if (held?.subarray(0, SCRIPT_BYTES).equals(head)) return held;
  const parts: Buffer[] = [head];
  for (const file of filesIn(folder, '.')) {
    const bytes = await readFile(`${folder}/${file}`);
    parts.push(tarHeader(file, bytes.length), bytes, Buffer.alloc(-bytes.length & (BLOCK - 1)));
  }
  return Buffer.concat([...parts, Buffer.alloc(2 * BLOCK)]);
}

/** Without dates and owners, so that the same program always gives the same installer. */
function tarHeader(name: string, size: number): Buffer {
  const header = Buffer.alloc(BLOCK);
  const octal = (value: number, length: number): string => `${value.toString(8).padStart(length - 1, '0')}\0`;
  // A long path is split at a folder, as the format requires.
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
