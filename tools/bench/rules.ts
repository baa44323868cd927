import { execFileSync } from 'node:child_process';
import { build } from 'esbuild';
import type { Bench } from '../bench.ts';
import { filesIn } from '../site/files.ts';

const BUNDLE = 'build/bench/rules.mjs';
const BUDGET_MS = 300;
const RUNS = 5;

export default {
  what: 'loading all shared rules',
  unit: `× ${BUDGET_MS} ms`,
  budget: 1,
  async measure() {
    const modules = filesIn('.', 'shared').filter((file) => /(?<!\.test|\.d)\.ts$/.test(file));
    const contents = modules.map((file) => `import './${file}';`).join('\n');
    await build({
      stdin: { contents, resolveDir: '.' },
      bundle: true,
      format: 'esm',
      platform: 'node',
      outfile: BUNDLE,
      logLevel: 'silent',
      treeShaking: false,
    });
    const script = `const began = performance.now(); await import('./${BUNDLE}'); console.log(performance.now() - began)`;
    const load = (): number => Number(execFileSync(process.execPath, ['--input-type=module', '-e', script]));
    return Math.min(...Array.from({ length: RUNS }, load)) / BUDGET_MS;
  },
} satisfies Bench;
