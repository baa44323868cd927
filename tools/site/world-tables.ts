import { runInNewContext } from 'node:vm';
import { build, type Plugin } from 'esbuild';

const ASSEMBLY = './shared/world/assembly.ts';

/** The same tables, read instead of assembled. Both the page and its workers expect the module's one function. */
const reader = (tables: string): string => `
  import { collisionIn } from './collision.ts';
  export function assembleWorld() {
    const tables = JSON.parse(${JSON.stringify(tables)});
    return { ...tables, collision: collisionIn(tables) };
  }`;

const PLAIN = /^\[object (Object|Array|String|Number|Boolean|Null|Undefined)\]$/;

/** Anything else than plain data would be lost without a word. */
function plain(key: string, value: unknown): unknown {
  if (!PLAIN.test(Object.prototype.toString.call(value)) || (typeof value === 'number' && !Number.isFinite(value)))
    throw new Error(`The world's tables must be plain data, and "${key}" is not`);
  return value;
}

let last: { code: string; tables: string } | undefined;

/** Assembles the world as its modules say now; after an edit elsewhere, the tables of the last build are still good. */
async function tablesOf(root: string): Promise<string> {
  const { outputFiles } = await build({
    stdin: {
      contents: `import { assembleWorld } from '${ASSEMBLY}'; globalThis.world = assembleWorld();`,
      resolveDir: root,
    },
    bundle: true,
    write: false,
    format: 'iife',
    logLevel: 'silent',
  });
  const code = outputFiles[0]!.text;
  if (last?.code !== code) {
    const { collision: _, ...tables } = runInNewContext(`${code}; world;`, { console, structuredClone });
    last = { code, tables: JSON.stringify(tables, plain) };
  }
  return last.tables;
}

/**
 * Gives the page the world's tables worked out. Assembling them takes a phone a sixth of a second, before anything can be
 * seen, and always comes to the same.
 */
export const worldTables = (root: string): Plugin => ({
  name: 'world-tables',
  setup: ({ onLoad }) =>
    onLoad({ filter: /[\\/]shared[\\/]world[\\/]assembly\.ts$/ }, async () => ({
      contents: reader(await tablesOf(root)),
      loader: 'js',
      resolveDir: `${root}/shared/world`,
    })),
});
