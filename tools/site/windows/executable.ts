import { Data, NtExecutable, NtExecutableResource, Resource } from 'resedit';
import { png } from '../../../art/kit/png.ts';
import { brandIcon } from '../launcher-art.ts';

const ENGLISH = 1033;
const UNICODE = 1200;
const RAW_DATA = 10;
const WINDOWED = 2;

/** Names by which Node.js finds an embedded script in its own file, and the mark that says whether there is one. */
const SCRIPT_NAME = 'NODE_SEA_BLOB';
const SCRIPT_MARK = 'NODE_SEA_FUSE_fce680ab2cc467b6e072b8b5df1996b2:';
const SCRIPT_MAGIC = 0x143da20;
const WITHOUT_WARNING = 1;

/**
 * Starts the installed release, or for older installations the one in the same folder. This script must stay the same
 * in every release, so that the executable does, too.
 */
const START = `
const { existsSync, readFileSync } = require('node:fs');
const { createRequire } = require('node:module');
const { dirname, join } = require('node:path');
const home = dirname(process.execPath);
const current = join(home, 'current');
const release = existsSync(current) ? join(home, 'releases', readFileSync(current, 'utf8')) : home;
createRequire(process.execPath)(join(release, 'resources/app.pack'));
`;

/** Makes the program's executable from Node.js: without a console, with our name and icon, and with a script. */
export function makeExecutable(node: Buffer): Buffer {
  // The file's signature is dropped, as it would no longer be valid.
  const file = NtExecutable.from(node, { ignoreCert: true });
  file.newHeader.optionalHeader.subsystem = WINDOWED;
  const resources = NtExecutableResource.from(file);
  for (const { id, lang } of Resource.IconGroupEntry.fromEntries(resources.entries)) {
    Resource.IconGroupEntry.replaceIconsForResource(resources.entries, id, lang, icons());
  }
  for (const info of Resource.VersionInfo.fromEntries(resources.entries)) {
    const names = { ProductName: 'Vesperun', FileDescription: 'Vesperun', InternalName: 'Vesperun' };
    info.setStringValues({ lang: ENGLISH, codepage: UNICODE }, { ...names, OriginalFilename: 'Vesperun.exe' });
    info.outputToResourceEntries(resources.entries);
  }
  resources.replaceResourceEntry({
    type: RAW_DATA,
    id: SCRIPT_NAME,
    lang: ENGLISH,
    codepage: UNICODE,
    bin: new Uint8Array(startScript()).buffer,
  });
  resources.outputResource(file);
  const made = Buffer.from(file.generate());
  const mark = made.indexOf(`${SCRIPT_MARK}0`);
  if (mark < 0) throw new Error('This Node.js takes no script.');
  made.write('1', mark + SCRIPT_MARK.length);
  return made;
}

/** The script in the format that Node.js 22 reads. */
function startScript(): Buffer {
  const head = Buffer.alloc(9);
  head.writeUInt32LE(SCRIPT_MAGIC, 0);
  head.writeUInt32LE(WITHOUT_WARNING, 4);
  head[8] = 1;
  return Buffer.concat([head, ...['start.js', START].flatMap(sized)]);
}

function sized(text: string): Buffer[] {
  const length = Buffer.alloc(8);
  length.writeUInt32LE(Buffer.byteLength(text));
  return [length, Buffer.from(text)];
}

/** The icon for the program and its installer. */
export function iconFile(): Buffer {
  const file = new Data.IconFile();
  file.icons = icons().map((data) => ({ data }));
  return Buffer.from(file.generate());
}

const icons = (): Data.RawIconItem[] =>
  [1, 2, 3, 4, 16].map((times) => Data.RawIconItem.from(png(brandIcon(times)), 16 * times, 16 * times, 32));
