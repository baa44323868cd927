// Runs one of the project's tools: `node tools/run.js build` is tools/build.ts.
// Plain JavaScript, because it also has to work before anything is installed.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));
process.chdir(root);

const [name = '', ...args] = process.argv.slice(2);
const tool = join(root, 'tools', `${name}.ts`);

if (Number(process.versions.node.split('.')[0]) < 20) {
  fail(`Vesperun needs Node.js 20 or newer; this is ${process.version}.`);
}
if (!/^[a-z]+$/.test(name) || !existsSync(tool)) fail(`There is no tool "${name}" in tools/.`);

const missing = missingPackages();
if (missing.length) {
  console.log(`Installing packages with "npm ci" (${missing.length} missing, such as ${missing[0]}) …`);
  const install = spawnSync('npm', ['ci'], { stdio: 'inherit', shell: process.platform === 'win32' });
  if (install.status !== 0) fail('The packages could not be installed; see the lines above.');
}

const { register } = await import('tsx/esm/api');
register();
process.argv = [process.argv[0], tool, ...args];
try {
  await import(pathToFileURL(tool).href);
} catch (error) {
  // Whoever once worked as another account, such as root, left files that this one can't use.
  if (error?.code !== 'EACCES' || !error.path) throw error;
  fail(`This account may not use ${error.path}. Make it the owner of that folder, or go on as the account that is.`);
}

/** Packages of the lock file that are missing in node_modules, or have another version there. */
function missingPackages() {
  const wanted = packagesOf('package-lock.json');
  const installed = packagesOf('node_modules/.package-lock.json');
  return Object.entries(wanted)
    .filter(([path, { version, optional }]) => path && !optional && installed[path]?.version !== version)
    .map(([path]) => path.slice(path.lastIndexOf('node_modules/') + 'node_modules/'.length));
}

function packagesOf(lockFile) {
  const path = join(root, lockFile);
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')).packages : {};
}

function fail(sentence) {
  console.error(sentence);
  process.exit(1);
}
