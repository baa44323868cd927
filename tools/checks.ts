import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Checks that don't run the code, each with its tool. */
const CHECKS: readonly (readonly [title: string, tool: string, ...args: string[]])[] = [
  ['Form', 'prettier', '--check', '--cache', '--log-level', 'warn', '.'],
  ['Lint', 'oxlint'],
  ['Types', 'tsc', '--noEmit', '-p', '.'],
  ['Types of shared/, which knows neither page nor Node.js', 'tsc', '--noEmit', '-p', 'shared'],
];

/** Runs all checks; returns whether each has passed. */
export const runChecks = (): boolean[] =>
  CHECKS.map(([title, tool, ...args]) => {
    console.log(`\n${title}`);
    return runTool(tool, args);
  });

/** Packages whose tool has another name. */
const PACKAGES: Readonly<Record<string, string>> = { tsc: 'typescript' };

/** Runs a package's tool by its own script, as the links in node_modules/.bin don't work on Windows. */
export function runTool(tool: string, args: readonly string[]): boolean {
  const folder = join('node_modules', PACKAGES[tool] ?? tool);
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as {
    bin: string | Record<string, string>;
  };
  const script = join(folder, typeof bin === 'string' ? bin : bin[tool]!);
  return spawnSync(process.execPath, [script, ...args], { stdio: 'inherit' }).status === 0;
}
