/*
 * Builds the whole site into `build/site` and can be called again cheaply, since bundler contexts,
 * fonts and the last good game scripts stay in the object. Start scripts, styles and content
 * scripts come first, because the game's chunks contain the digests of those files. Pages are
 * filled in after that, and all files are written before a signed revision names them. Old chunks
 * are dropped only after that revision is published. An esbuild error in the game's scripts is
 * printed and the previous scripts are used again, while other failures reject the build.
 */
import { existsSync, readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { basename, join, relative } from 'node:path';
import { formatMessages, type BuildFailure } from 'esbuild';
import { channelKey, dropOld, publishRevision, renewChannel, writeSnapshot } from './channel.ts';
import { renewRelease } from './desktop.ts';
import { nameByDigest, NO_DIGEST } from './digests.ts';
import { FONTS, PAGE_WORKERS, STYLES } from './entries.ts';
import { filesIn, replaceFile } from './files.ts';
import { readPages } from './pages.ts';
import { Bundler, type Scripts, type SiteFiles } from './scripts.ts';

/** The built site; keeps what it needs for fast rebuilds. */
export class Site {
  readonly root: string;
  readonly folder: string;
  private readonly bundler: Bundler;
  private readonly key: ReturnType<typeof channelKey>;
  private fonts: SiteFiles | undefined;
  /**
   * Starts empty, so pages and start scripts are still written when the very first game build
   * fails.
   */
  private game: Scripts = { files: new Map(), game: new Set(), opening: [] };

  constructor(root: string) {
    this.root = root;
    this.folder = join(root, 'build/site');
    this.bundler = new Bundler(root);
    this.key = channelKey(join(root, 'keys'));
  }

  /** Builds everything except the art; returns whether all succeeded. What failed keeps its last good version. */
  async build(): Promise<boolean> {
    const pages = readPages(this.root);
    const pageScripts = Object.assign({}, ...pages.map((page) => page.scripts)) as Record<string, string>;
    const pageStyles = Object.assign({}, ...pages.map((page) => page.styles)) as Record<string, string>;

    // Read once per object: a font package installed later is noticed only by a new `Site`.
    const fonts = (this.fonts ??= await this.readFonts());
    const before = Promise.all([
      this.bundler.startScripts(this.key.publicKey),
      this.bundler.styles({ ...STYLES, ...pageStyles }),
      this.bundler.contentScripts(),
    ]);
    // The game's bundling awaits this promise inside its plugin, so both run at once and only the
    // digests have to wait.
    const named = before.then((built) => this.named(...built, fonts));
    // It may fail before the game's scripts ask for it, which would end the program. `before` tells of it anyway.
    named.catch(() => undefined);
    const [[start, styles, content], game] = await Promise.all([
      before,
      this.bundler.gameScripts(pageScripts, named).catch(reportFailure),
    ]);
    if (game) this.game = game;

    // These addresses carry the digest placeholder, so the pages must be filled before `named`
    // runs over them below.
    const byName = Object.keys({ ...STYLES, ...PAGE_WORKERS }).map((address) => `${address}?v=${NO_DIGEST}`);
    const facts = { modules: this.game.opening.join(' '), files: byName.join(' ') };
    const fill = (html: string): string =>
      Object.entries(facts).reduce((filled, [name, fact]) => filled.replaceAll(`@${name}@`, fact), html);
    const documents: SiteFiles = new Map([
      ...pages.map(({ address, html }): [string, Buffer] => [address, Buffer.from(fill(html))]),
      ...this.readDrawings(),
    ]);
    const site = this.named(start, styles, content, fonts, this.game.files, documents);
    await this.write(site);

    // Pages and drawings are written to the folder but stay out of the revision.
    const files: SiteFiles = new Map([...site].filter(([address]) => !documents.has(address)));
    const all: SiteFiles = new Map([...files, ...(await this.readCatalogues())]);
    // Content scripts, fonts and catalogues don't count as required unless the game's own set has
    // them.
    const required = (address: string): boolean =>
      this.game.game.has(address) || start.has(address) || styles.has(address);
    const revision = await publishRevision(this.folder, all, required, this.key);
    // Names from other folders are in this list too, but only those of chunks matter here.
    await dropOld(
      join(this.folder, 'chunks'),
      [...files.keys()].map((address) => basename(address)),
    );
    await writeSnapshot(join(this.root, 'build/engine-live-v1'), all, revision);
    // False means that the rest was written and published with the earlier game scripts.
    return Boolean(game);
  }

  async renewChannel(): Promise<void> {
    await renewChannel(this.folder, this.key);
    await renewRelease(this.folder, join(this.root, 'keys'));
  }

  close(): Promise<void> {
    return this.bundler.dispose();
  }

  /**
   * Where two maps share an address, the later one wins.
   */
  private named(...built: SiteFiles[]): SiteFiles {
    return nameByDigest(new Map(built.flatMap((files) => [...files])), this.folder);
  }

  private async write(files: SiteFiles): Promise<void> {
    await Promise.all([...files].map(([address, bytes]) => replaceFile(join(this.folder, address), bytes)));
  }

  /** SVG pictures from the sources, which are copied as they are. */
  private readDrawings(): [string, Buffer][] {
    // `pages/img/a.svg` gets the address `/img/a.svg`.
    const files = filesIn(this.root, 'pages').filter((file) => file.endsWith('.svg'));
    return files.map((file) => [`/${relative('pages', file)}`, readFileSync(join(this.root, file))]);
  }

  /** Lists of the art. They are part of the revision, as they must match the code that reads them. */
  private async readCatalogues(): Promise<SiteFiles> {
    // Read from the built folder, not the sources, as `build` doesn't make the art.
    const lists = filesIn(this.folder, 'assets').filter((file) => file.endsWith('.json'));
    return new Map(
      await Promise.all(
        lists.map(async (file) => [`/${file}`, await readFile(join(this.folder, file))] as [string, Uint8Array]),
      ),
    );
  }

  private async readFonts(): Promise<SiteFiles> {
    const fonts: SiteFiles = new Map();
    for (const [address, file] of Object.entries(FONTS)) {
      const path = join(this.root, 'node_modules', file);
      if (existsSync(path)) fonts.set(address, readFileSync(path));
      else console.log(`  ${address} is left out: the package with ${file} is not installed.`);
    }
    return fonts;
  }
}

/**
 * Its `undefined` is what makes `build` keep the old scripts; errors that esbuild didn't report
 * are thrown on.
 */
async function reportFailure(failure: BuildFailure | Error): Promise<undefined> {
  if (!('errors' in failure)) throw failure;
  const color = process.stdout.isTTY;
  for (const text of await formatMessages(failure.errors, { kind: 'error', color })) console.log(text);
}
