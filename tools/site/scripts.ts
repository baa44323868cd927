import { existsSync } from 'node:fs';
import { join, relative, resolve } from 'node:path';
import { context, type BuildContext, type BuildOptions, type Metafile, type Plugin } from 'esbuild';
import { digestOf, NO_DIGEST } from './digests.ts';
import { contentModule, coreModule } from './english.ts';
import {
  CHECKED_SCRIPTS,
  CLASSIC_SCRIPTS,
  CONTENT_SCRIPTS,
  GAME_SCRIPTS,
  PAGE_WORKERS,
  START_SCRIPTS,
} from './entries.ts';
import { workedOutTables } from './worked-out-tables.ts';

/** Built files by address. */
export type SiteFiles = Map<string, Uint8Array>;

export interface Scripts {
  files: SiteFiles;
  /** Files that the game page may load while it is in Thai. */
  game: Set<string>;
  /** Modules among them without which the page can't open. */
  opening: string[];
}

const SITE = 'site';

/** The oldest supported browsers; newer syntax and styles are converted for them. */
const BROWSERS = ['es2022', 'chrome111', 'firefox121', 'safari16.4'];

const common: BuildOptions = {
  bundle: true,
  write: false,
  metafile: true,
  minify: true,
  sourcemap: 'linked',
  target: BROWSERS,
  charset: 'utf8',
  legalComments: 'none',
  logLevel: 'silent',
  // Nothing is written there; it only keeps paths of this machine out of the source maps.
  outdir: SITE,
  loader: { '.woff2': 'file', '.png': 'file' },
  external: ['/assets/*'],
};

/** Bundles scripts and styles; later calls build only what has changed. */
export class Bundler {
  readonly root: string;
  private readonly contexts = new Map<string, BuildContext>();
  /** The files built before. It is a field because a rebuild runs the plugins of the first build. */
  private before: Promise<SiteFiles> = Promise.resolve(new Map());

  constructor(root: string) {
    this.root = root;
  }

  /** Bundles the start scripts. Addresses in them still have placeholders for digests. */
  async startScripts(publicKey: string): Promise<SiteFiles> {
    const define = { FILE_DIGEST: `"${NO_DIGEST}"`, PATCH_PUBLIC_KEY: JSON.stringify(publicKey) };
    const named = { ...START_SCRIPTS, ...GAME_SCRIPTS };
    const [modules, classics] = await Promise.all([
      this.run('start', START_SCRIPTS, {
        format: 'esm',
        define,
        plugins: [this.fixedAddresses(named), englishTables(this.root)],
      }),
      this.run('classic', CLASSIC_SCRIPTS, { format: 'iife', define, plugins: [englishTables(this.root)] }),
    ]);
    return new Map([...modules.files, ...classics.files]);
  }

  async contentScripts(): Promise<SiteFiles> {
    return (await this.run('content', CONTENT_SCRIPTS, { format: 'esm', plugins: [englishTables(this.root)] })).files;
  }

  /** Bundles the game and all pages' scripts. `before` has the files with fixed addresses that they import. */
  async gameScripts(pageScripts: Readonly<Record<string, string>>, before: Promise<SiteFiles>): Promise<Scripts> {
    this.before = before;
    const imported = { ...START_SCRIPTS, ...CONTENT_SCRIPTS };
    const digest = async (address: string): Promise<string> => digestOf((await this.before).get(address)!);
    const options: BuildOptions = {
      format: 'esm',
      splitting: true,
      chunkNames: 'chunks/[name]-[hash]',
      assetNames: 'chunks/[name]-[hash]',
      plugins: [this.fixedAddresses(imported, digest), englishTables(this.root), workedOutTables(this.root)],
    };
    const [game, workers, others] = await Promise.all([
      this.run('game', GAME_SCRIPTS, options),
      this.run('workers', PAGE_WORKERS, {
        format: 'iife',
        plugins: [this.fixedAddresses(CONTENT_SCRIPTS, digest), englishTables(this.root), workedOutTables(this.root)],
      }),
      this.run('pages', { ...CHECKED_SCRIPTS, ...pageScripts }, options),
    ]);
    return {
      files: new Map([...others.files, ...workers.files, ...game.files]),
      game: new Set([...reachable(game.metafile, '/app.js'), ...Object.keys(PAGE_WORKERS)]),
      opening: openingModules(game.metafile),
    };
  }

  async styles(styles: Readonly<Record<string, string>>): Promise<SiteFiles> {
    return (await this.run('styles', styles, {})).files;
  }

  async dispose(): Promise<void> {
    await Promise.all([...this.contexts.values()].map((built) => built.dispose()));
    this.contexts.clear();
  }

  private async run(
    group: string,
    entries: Readonly<Record<string, string>>,
    options: BuildOptions,
  ): Promise<{ files: SiteFiles; metafile: Metafile }> {
    const entryPoints = this.present(entries);
    const key = JSON.stringify([group, entryPoints, options.define]);
    let built = this.contexts.get(key);
    if (!built) {
      built = await context({ ...common, ...options, entryPoints, absWorkingDir: this.root });
      this.contexts.set(key, built);
    }
    const { outputFiles = [], metafile } = await built.rebuild();
    const files = new Map(
      outputFiles.map(({ path, contents }) => [`/${relative(join(this.root, SITE), path)}`, contents]),
    );
    return { files, metafile: metafile! };
  }

  /** Entries whose source exists, so that the site can be built while parts are missing. */
  private present(entries: Readonly<Record<string, string>>): Record<string, string> {
    const found: Record<string, string> = {};
    for (const [address, source] of Object.entries(entries)) {
      if (existsSync(join(this.root, source))) found[address.slice(1).replace(/\.\w+$/, '')] = source;
      else console.log(`  ${address} is left out: there is no ${source}.`);
    }
    return found;
  }

  /**
   * Leaves imports of scripts with a fixed address as they are, so that a page loads only one copy. Chunks need the
   * digest of these addresses at once, since their own names depend on their content.
   */
  private fixedAddresses(
    scripts: Readonly<Record<string, string>>,
    digest: (address: string) => string | Promise<string> = () => NO_DIGEST,
  ): Plugin {
    const addresses = new Map(Object.entries(scripts).map(([address, source]) => [join(this.root, source), address]));
    return {
      name: 'fixed-addresses',
      setup: ({ onResolve }) =>
        onResolve({ filter: /^\./ }, async ({ path, resolveDir, kind }) => {
          const address = kind === 'entry-point' ? undefined : addresses.get(resolve(resolveDir, path));
          if (!address) return undefined;
          return { path: `${address}?v=${await digest(address)}`, external: true };
        }),
    };
  }
}

/** Replaces the two empty English tables in the sources by the rows of all modules. */
export function englishTables(root: string, signed = false): Plugin {
  const load = (make: (root: string) => string) => () => ({
    contents: make(root),
    loader: 'ts' as const,
    resolveDir: join(root, 'client/locales'),
  });
  return {
    name: 'english-tables',
    setup: ({ onLoad }) => {
      onLoad(
        { filter: /\/client\/locales\/en-content\.ts$/ },
        load(() => contentModule(root, signed)),
      );
      onLoad({ filter: /\/client\/locales\/en-core\.ts$/ }, load(coreModule));
    },
  };
}

type Import = Metafile['outputs'][string]['imports'][number];

/** All outputs that a script imports, directly or through others, by the kinds of import that `counts` accepts. */
function reachable({ outputs }: Metafile, from: string, counts: (module: Import) => boolean = () => true): Set<string> {
  const byAddress = new Map(Object.entries(outputs).map(([path, output]) => [addressOf(path), output]));
  const found = new Set<string>();
  const follow = (address: string): void => {
    const output = byAddress.get(address);
    if (!output || found.has(address)) return;
    found.add(address);
    for (const module of output.imports) if (!module.external && counts(module)) follow(addressOf(module.path));
  };
  follow(from);
  return found;
}

/** Modules that the game's main module imports, directly or through others. */
function openingModules(metafile: Metafile): string[] {
  const main = Object.entries(metafile.outputs).find(([path]) => addressOf(path) === '/app.js')?.[1];
  const isStatic = ({ kind }: Import): boolean => kind === 'import-statement';
  const behind = main?.imports.filter((module) => !module.external && !isStatic(module)) ?? [];
  return [...new Set(behind.flatMap(({ path }) => [...reachable(metafile, addressOf(path), isStatic)]))];
}

const addressOf = (output: string): string => `/${relative(SITE, output)}`;
