import { spawnSync } from 'node:child_process';

/** Installs Debian packages if the system has them and we may; returns whether it tried. */
export function installPackages(names: readonly string[]): boolean {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).error) return false;
  console.log(`Installing ${names.join(' ')} from the packages of this system …`);
  const quiet = { stdio: ['ignore', 'ignore', 'inherit'] as ('ignore' | 'inherit')[] };
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  spawnSync('apt-get', ['update', '-qq'], { ...quiet, env });
  spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...names], { ...quiet, env });
  return true;
}

/** Whether a program is installed. */
export const hasProgram = (name: string, ...args: string[]): boolean => !spawnSync(name, args).error;
