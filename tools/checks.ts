import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** What can be said of the code without running it, each with the tool that says it. */
const CHECKS: readonly (readonly [title: string, tool: string, ...args: string[]])[] = [
  ['Form', 'prettier', '--check', '--log-level', 'warn', '.'],
  ['Lint', 'oxlint'],
  ['Types', 'tsc', '--noEmit', '-p', '.'],
  ['Types of shared/, which knows neither page nor Node.js', 'tsc', '--noEmit', '-p', 'shared'],
];

/** Each check's verdict, in the order in which they are printed. */
export const runChecks = (): boolean[] =>
  CHECKS.map(([title, tool, ...args]) => {
    console.log(`\n${title}`);
    return runTool(tool, args);
  });

/** Packages whose tool is called by another name. */
const PACKAGES: Readonly<Record<string, string>> = { tsc: 'typescript' };

/** Runs a tool of an installed package by its own script: the links in node_modules/.bin don't start on Windows. */
export function runTool(tool: string, args: readonly string[]): boolean {
  const folder = join('node_modules', PACKAGES[tool] ?? tool);
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as {
    bin: string | Record<string, string>;
  };
  const script = join(folder, typeof bin === 'string' ? bin : bin[tool]!);
  return spawnSync(process.execPath, [script, ...args], { stdio: 'inherit' }).status === 0;
}
