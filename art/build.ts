import { existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { availableParallelism, totalmem } from 'node:os';
import { basename, join, relative } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { build, type Plugin } from 'esbuild';
import { digestOf, replace, type Filed } from './kit/output.ts';
import { contradictions } from './ledger.ts';
import { draw } from './threads.ts';

const ROOT = fileURLToPath(new URL('..', import.meta.url));
const FAMILIES = join(ROOT, 'art/families');
const WORK = join(ROOT, 'build/art');

/** What one thread needs while it draws. */
const THREAD_BYTES = 450_000_000;

/** Drawn after all other families, as it packs their files by map. */
const LAST = 'packages';

export interface ArtReport {
  /** Families that were drawn again because they had changed. */
  drawn: string[];
  files: number;
  seconds: number;
}

/** The digest of a family's script, and the files that it wrote. */
interface Stamp {
  from: string;
  files: Filed[];
}

/**
 * Draws every picture and makes every sound that the game asks for. Each family is bundled into a script first, which
 * the threads run; the script's digest tells whether the family has changed since the last run.
 */
export async function buildArt(
  outputFolder: string,
  tell: (work: string, share: number) => void = () => {},
): Promise<ArtReport> {
  const started = Date.now();
  const families = familiesByName();
  const names = Object.keys(families);
  mkdirSync(WORK, { recursive: true });
  // Named after the relative path, so that a copy of the project can go on using the file.
  const stampFile = join(WORK, `${digestOf(relative(ROOT, outputFolder)).slice(0, 12)}.json`);
  const stamps: Record<string, Stamp> = existsSync(stampFile) ? JSON.parse(readFileSync(stampFile, 'utf8')) : {};
  const placeOf = (path: string): string =>
    path.startsWith('/assets/') ? join(outputFolder, path.slice('/assets/'.length)) : join(ROOT, path);
  const stands = ({ path, sha256 }: Filed): boolean =>
    existsSync(placeOf(path)) && digestOf(readFileSync(placeOf(path))) === sha256;
  const drawn: string[] = [];
  const faults: string[] = [];

  for (const stage of [names.filter((name) => name !== LAST), names.filter((name) => name === LAST)]) {
    const desk = mkdtempSync(join(WORK, 'run-'));
    try {
      const bundles = await bundle(
        stage.map((name) => families[name]!),
        desk,
      );
      const from = (name: string): string =>
        name === LAST
          ? digestOf(
              bundles[name] + names.map((other) => other !== LAST && JSON.stringify(stamps[other]?.files)).join(),
            )
          : bundles[name]!;
      const stale = stage.filter((name) => stamps[name]?.from !== from(name) || !stamps[name].files.every(stands));
      if (!stale.length) continue;
      const work = stage.includes(LAST) ? 'Packing the maps' : 'Drawing pictures and sounds';
      const results = await draw(stale, { desk, folder: outputFolder, root: ROOT }, threads(), (share) =>
        tell(work, share),
      );
      const before: Filed[] = [];
      for (const name of stale) {
        const { files, fault } = results[name]!;
        if (fault) {
          delete stamps[name];
          faults.push(`${name}: ${fault}`);
        } else {
          before.push(...(stamps[name]?.files ?? []));
          stamps[name] = { from: from(name), files };
        }
      }
      // Delete files that no family writes any more, or they would still be packed and sent to players.
      const kept = new Set(Object.values(stamps).flatMap(({ files }) => files.map(({ path }) => path)));
      for (const { path } of before) if (!kept.has(path)) rmSync(placeOf(path), { force: true });
      drawn.push(...stale);
      replace(stampFile, JSON.stringify(stamps));
    } finally {
      rmSync(desk, { recursive: true, force: true });
    }
  }
  if (faults.length) throw new Error(`Art that could not be drawn:\n${faults.join('\n')}`);
  const filed = Object.fromEntries(names.map((name) => [name, stamps[name]!.files]));
  const wrong = contradictions(filed, (path) => readFileSync(placeOf(path), 'utf8'));
  if (wrong.length) throw new Error(`Art that contradicts itself:\n${wrong.join('\n')}`);
  const files = Object.values(filed).flat().length;
  return { drawn, files, seconds: (Date.now() - started) / 1000 };
}

/** As many threads as there are processors, and as half the machine's memory holds. */
const threads = (): number => Math.max(1, Math.min(availableParallelism(), Math.floor(totalmem() / 2 / THREAD_BYTES)));

/** Paths of the families' modules by name, which is the file name without its folder. */
function familiesByName(): Record<string, string> {
  const files = readdirSync(FAMILIES, { recursive: true, encoding: 'utf8' });
  return Object.fromEntries(
    files
      .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
      .sort()
      .map((file) => [basename(file, '.ts'), join(FAMILIES, file)]),
  );
}

/** Marks all modules as free of side effects, so that a family's script contains only the code that it uses. */
const ONLY_WHAT_IS_USED: Plugin = {
  name: 'only what is used',
  setup({ onResolve, resolve }) {
    onResolve({ filter: /^\./ }, async ({ path, pluginData, ...from }) =>
      pluginData === 'resolved'
        ? undefined
        : { ...(await resolve(path, { ...from, pluginData: 'resolved' })), sideEffects: false },
    );
  },
};

/** Bundles and imports a module of this folder, each time under a new path, as Node.js caches imports by path. */
async function afresh(name: string, desk: string): Promise<Record<string, unknown>> {
  const outfile = join(desk, `${name}.mjs`);
  await build({ entryPoints: [join(ROOT, `art/${name}.ts`)], outfile, bundle: true, platform: 'node', format: 'esm' });
  return import(pathToFileURL(outfile).href);
}

/** Replaces `tables.ts` by its computed data, so that scripts don't contain the modules behind the tables. */
async function tablesAsData(desk: string): Promise<Plugin> {
  const { FORGOTTEN } = await afresh('forgotten', desk);
  if ((FORGOTTEN as string[]).length) throw new Error((FORGOTTEN as string[]).join('\n'));
  const tables = Object.entries(await afresh('tables', desk));
  const contents = tables.map(([name, table]) => `export const ${name} = ${JSON.stringify(table)};`).join('\n');
  return {
    name: 'tables as data',
    setup: ({ onLoad }) => onLoad({ filter: /[\\/]art[\\/]tables\.ts$/ }, () => ({ contents, loader: 'js' })),
  };
}

/** Bundles each family into one script in the folder `desk`, and returns the scripts' digests. */
async function bundle(files: string[], desk: string): Promise<Record<string, string>> {
  const { outputFiles } = await build({
    entryPoints: [join(ROOT, 'art/studio.ts'), ...files],
    outdir: desk,
    entryNames: '[name]',
    bundle: true,
    platform: 'node',
    format: 'esm',
    target: 'node20',
    outExtension: { '.js': '.mjs' },
    write: false,
    plugins: [await tablesAsData(desk), ONLY_WHAT_IS_USED],
  });
  for (const { path, contents } of outputFiles) writeFileSync(path, contents);
  return Object.fromEntries(outputFiles.map(({ path, contents }) => [basename(path, '.mjs'), digestOf(contents)]));
}
