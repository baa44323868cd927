/**
 * Runs all checks: form, lint, types, tests, then journeys in a real browser. `npm test -- world` runs only tests with
 * "world" in their path, and `npm test -- windows` also tries the Windows program under Wine.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { runChecks, runTool } from './checks.ts';
import { prepareJourneys } from './chromium.ts';
import { hasProgram, installPackages } from './packages.ts';
import { buildArtwork } from './site/artwork.ts';
import { filesIn } from './site/files.ts';

const parts = process.argv.slice(2);
const tally = { passed: 0, failed: 0 };

if (parts.length) {
  // Code imports tables of pictures, so what is new must be drawn first.
  if (existsSync('build/site')) count(await buildArtwork(process.cwd()));
  else build();
  runTests('tests', [...parts, '--passWithNoTests']);
  const wanted = filesIn('.', 'journeys').filter((file) => file.endsWith('.journey.ts'));
  if (wanted.some((file) => parts.some((part) => file.includes(part))) && build()) runJourneys(parts);
  if (parts.includes('windows') && build()) tryWindows();
} else {
  build();
  runChecks().forEach(count);
  runTests('tests', []);
  runJourneys([]);
}

console.log(`\n${tally.passed} passed, ${tally.failed} failed`);
process.exitCode = tally.failed || !tally.passed ? 1 : 0;

function build(): boolean {
  console.log('\nBuild');
  const { status } = spawnSync(process.execPath, ['tools/run.js', 'build', '--without-windows'], { stdio: 'inherit' });
  return count(status === 0);
}

function runJourneys(filters: readonly string[]): void {
  if (prepareJourneys()) runTests('journeys', ['--config', 'journeys/vitest.config.ts', ...filters]);
  else tally.failed += 1;
}

function tryWindows(): void {
  const hasWine = (): boolean => hasProgram('wine', '--version');
  if (!hasWine()) installPackages(['wine']);
  if (!hasWine()) console.log('The program for Windows is tried under Wine: install it ("sudo apt install wine").');
  if (hasWine() && prepareJourneys()) runTests('trial', ['--config', 'journeys/windows/vitest.config.ts']);
  else tally.failed += 1;
}

/** Counts a check like a single test. */
function count(good: boolean): boolean {
  tally[good ? 'passed' : 'failed'] += 1;
  return good;
}

function runTests(name: string, args: readonly string[]): void {
  console.log(`\nRunning the ${name}`);
  const report = `build/test/${name}.json`;
  rmSync(report, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const good = runTool('vitest', ['run', ...reporters, ...args]);
  const { numPassedTests = 0, numFailedTests = 0 } = existsSync(report)
    ? (JSON.parse(readFileSync(report, 'utf8')) as { numPassedTests?: number; numFailedTests?: number })
    : {};
  tally.passed += numPassedTests;
  // A file that can't be loaded has no tests to fail, but counts as one.
  tally.failed += numFailedTests || Number(!good);
}
