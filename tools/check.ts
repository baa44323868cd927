/** Lint and types, in seconds. */
import { spawnSync } from 'node:child_process';

const checks = [
  ['oxlint', []],
  ['tsc', ['--noEmit', '-p', '.']],
] as const;
const failed = checks.filter(([tool, args]) => {
  const { status } = spawnSync(`node_modules/.bin/${tool}`, args, { stdio: 'inherit' });
  return status !== 0;
});
if (failed.length) process.exitCode = 1;
