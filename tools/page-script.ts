import { build } from 'esbuild';

/** Bundles these lines and everything they import into one module for a page. */
export async function pageScript(contents: string): Promise<string> {
  const { outputFiles } = await build({
    stdin: { contents, resolveDir: '.' },
    bundle: true,
    format: 'esm',
    write: false,
    logLevel: 'error',
    loader: { '.woff2': 'empty' },
    external: ['/assets/*'],
  });
  return outputFiles[0]!.text;
}
