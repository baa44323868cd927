import { runInNewContext } from 'node:vm';
import { build, type Plugin } from 'esbuild';

const ASSEMBLY = './shared/world/assembly.ts';

/** The same tables, read instead of assembled. Both the page and its workers expect the module's one function. */
const reader = (tables: string): string => `
  import { collisionIn } from './collision.ts';
  export function assembleWorld() {
    const tables = JSON.parse(${JSON.stringify(tables)}).world;
    return { ...tables, collision: collisionIn(tables) };
  }`;

const PLAIN = /^\[object (Object|Array|String|Number|Boolean|Null|Undefined)\]$/;

/** Anything else than plain data would be lost without a word. */
function plain(key: string, value: unknown): unknown {
  if (!PLAIN.test(Object.prototype.toString.call(value)) || (typeof value === 'number' && !Number.isFinite(value)))
    throw new Error(`Tables that the build works out must be plain data, and "${key}" is not`);
  return value;
}

const last = new Map<string, { code: string; tables: string }>();

/** Works out what the modules say now; after an edit elsewhere, the tables of the last build are still good. */
async function tablesOf(root: string, contents: string): Promise<string> {
  const { outputFiles } = await build({
    stdin: { contents, resolveDir: root },
    bundle: true,
    write: false,
    format: 'iife',
    globalName: 'worked',
    logLevel: 'silent',
  });
  const code = outputFiles[0]!.text;
  const known = last.get(contents);
  if (known?.code === code) return known.tables;
  const tables = JSON.stringify(runInNewContext(`${code}; ({ ...worked });`, { console, structuredClone }), plain);
  last.set(contents, { code, tables });
  return tables;
}

/** Modules that export nothing but tables. */
const TABLES =
  /[\\/](shared[\\/]crafting[\\/]workbook[\\/]catalogue|client[\\/]scenes[\\/]ground[\\/](east|west|indoors))\.ts$/;

/**
 * Gives the page the world and other large tables worked out. Assembling them takes a phone a fifth of a second, before
 * anything can be seen, and always comes to the same.
 */
export const workedOutTables = (root: string): Plugin => ({
  name: 'worked-out-tables',
  setup: ({ onLoad }) => {
    onLoad({ filter: /[\\/]shared[\\/]world[\\/]assembly\.ts$/ }, async () => ({
      contents: reader(
        await tablesOf(
          root,
          `import { assembleWorld } from '${ASSEMBLY}'; const { collision: _, ...world } = assembleWorld(); export { world };`,
        ),
      ),
      loader: 'js',
      resolveDir: `${root}/shared/world`,
    }));
    onLoad({ filter: TABLES }, async ({ path }) => {
      const tables = await tablesOf(root, `export * from ${JSON.stringify(path)};`);
      return {
        contents: `export const { ${Object.keys(JSON.parse(tables)).join(', ')} } = JSON.parse(${JSON.stringify(tables)});`,
      };
    });
  },
});
