import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { cp, mkdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { build } from 'esbuild';
import { removalMacro } from '../../../app/lib/uninstall/removal-macro.ts';
import { hasProgram, installPackages } from '../../packages.ts';
import { dropOld, sha256 } from '../channel.ts';
import { filesIn } from '../files.ts';
import { installerIdentity } from '../program-identity.ts';
import { iconFile, makeExecutable } from './executable.ts';
import { nodeForWindows } from './node.ts';

const run = promisify(execFile);

const SOURCES = 'tools/site/windows';
const WORK = 'build/windows';

/**
 * Makes the installer for Windows, or returns a sentence if it can't. Packing takes up to a minute, so it is repeated
 * only if the program has changed. The game's code in it may be older; the page then downloads the new files.
 */
export async function makeWindowsInstaller(folder: string, version: string): Promise<Buffer | undefined> {
  const sources = await Promise.all(filesIn('.', SOURCES).map((file) => readFile(file)));
  const identity = sha256([await installerIdentity(folder), ...sources.map(sha256)].join());
  const installers = join(WORK, 'installers');
  const installer = join(installers, `${identity}.exe`);
  if (!existsSync(installer)) {
    const node = await findTools();
    if (!node) return undefined;
    console.log(`Packing Vesperun ${version} for Windows …`);
    await mkdir(installers, { recursive: true });
    await pack(folder, version, node, installer);
  }
  await dropOld(installers, [`${identity}.exe`]);
  return readFile(installer);
}

async function findTools(): Promise<string | undefined> {
  const hasNsis = (): boolean => hasProgram('makensis', '-VERSION');
  if (!hasNsis()) installPackages(['nsis']);
  if (!hasNsis()) {
    console.log('The installer for Windows is left out: it is made with NSIS ("sudo apt install nsis").');
    return undefined;
  }
  try {
    return await nodeForWindows(WORK);
  } catch (error) {
    const [reason] = (error as Error).message.split('\n');
    console.log(`The installer for Windows is left out, for want of its Node.js: ${reason}`);
    return undefined;
  }
}

async function pack(program: string, version: string, node: string, installer: string): Promise<void> {
  const folder = join(WORK, 'package');
  await layPackage(program, node, folder);
  const files = filesIn(folder, '.');
  const sizes = await Promise.all(files.map(async (file) => (await stat(join(folder, file))).size));
  const [icon, owned, output] = [join(WORK, 'vesperun.ico'), join(WORK, 'owned.nsh'), `${installer}.part`];
  await writeFile(icon, iconFile());
  await writeFile(owned, removalMacro(files));
  const facts = {
    VERSION: version,
    PACKAGE: folder,
    KILOBYTES: Math.ceil(sizes.reduce((sum, size) => sum + size) / 1024),
    ICON: icon,
    OWNED: owned,
    OUTPUT: output,
  };
  const defines = Object.entries(facts).map(([name, fact]) => `-D${name}=${fact}`);
  await run('makensis', ['-V2', '-NOCD', '-INPUTCHARSET', 'UTF8', ...defines, join(SOURCES, 'setup.nsi')]);
  await rename(output, installer);
}

/** Writes the program in the form that players install: the executable, and the code in a pack. */
async function layPackage(program: string, node: string, folder: string): Promise<void> {
  await rm(folder, { recursive: true, force: true });
  await cp(program, folder, { recursive: true });
  await rm(join(folder, 'main.js'));
  await build({
    entryPoints: [join(program, 'main.js')],
    outfile: join(folder, 'resources/app.pack'),
    platform: 'node',
    format: 'cjs',
    target: 'node22',
    logLevel: 'warning',
    // The main module is packed, so the program has to be told where it would be.
    define: { 'import.meta.url': 'PROGRAM' },
    banner: { js: "const PROGRAM = require('node:url').pathToFileURL(`${__dirname}/../main.js`).href;" },
  });
  await writeFile(join(folder, 'Vesperun.exe'), makeExecutable(await readFile(node)));
}
