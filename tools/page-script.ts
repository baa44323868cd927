import { build } from 'esbuild';

/** These lines with all that they import, as one module for a page. */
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
