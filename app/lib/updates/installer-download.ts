/*
 * Gets an installer into the update folder in the cheapest way: a file already there, one rebuilt
 * from a patch, or a full download. `start` runs one such job at a time, and `pause` aborts it and
 * waits for its end. `ready` holds the result, and `verifiedPath` hashes the file once more before
 * it is handed out. Apart from that, a small file on disk counts how often an installer was
 * started, so that one without effect isn't started forever.
 */
import { readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { fileHash } from '../kit/digest.ts';
import { download, reportProgress } from '../kit/download.ts';
import type { Report } from '../kit/events.ts';
import { plainSize, replaceFile } from '../kit/files.ts';
import { tryDelta } from './installer-delta.ts';
import { makeOwnFolder } from '../uninstall/uninstall-safety.ts';
import type { Installer } from './version-service.ts';

export { fileHash };

export type ReadyInstaller = Installer & { file: string };

interface DownloadOptions {
  root: string;
  fetch: typeof fetch;
  report?: Report;
  sourcePaths?: (version: string) => string[];
}

/** Number of starts without effect within a day after which an installer has failed: one may have been interrupted. */
const ATTEMPT_MS = 86_400_000;
const MOST_ATTEMPTS = 2;

/** Downloads installers into a private folder. `ready` is set only if size and digest are those of the channel. */
export class InstallerDownload {
  ready: ReadyInstaller | undefined;
  active: Promise<ReadyInstaller> | undefined;
  /**
   * Lives as long as `active`: both are set by `start` and cleared when the job ends.
   */
  controller: AbortController | undefined;
  private readonly options: DownloadOptions;
  private readonly report: Report;
  private readonly attempt: string;

  constructor(options: DownloadOptions) {
    this.options = options;
    this.report = options.report ?? (() => {});
    this.attempt = join(options.root, 'started.json');
  }

  /**
   * While a job is running, each call gets its promise, even if it asks for another installer. A
   * caller must therefore compare the digest of the result with the one it wants.
   */
  start(installer: Installer): Promise<ReadyInstaller> {
    if (!this.active) {
      this.controller = new AbortController();
      this.active = this.run(installer, this.controller.signal).finally(() => {
        this.active = undefined;
        this.controller = undefined;
      });
    }
    return this.active;
  }

  async pause(): Promise<{ paused: true }> {
    this.controller?.abort(new Error('Paused'));
    // Waits until the job has let go of its files. The error is dropped only here; whoever called
    // `start` still gets it.
    await this.active?.catch(() => {});
    return { paused: true };
  }

  /** Path of the installer, whose digest is checked again right before it is started. */
  async verifiedPath(): Promise<string> {
    const { ready } = this;
    // A file that is missing or can't be read gives undefined, and so the same error as a wrong
    // digest.
    const digest = ready && (await fileHash(ready.file).catch(() => undefined));
    if (!ready || digest !== ready.sha256) throw new Error('Installer not verified');
    return ready.file;
  }

  /** Whether this installer was started too often lately: as this version still runs, it had no effect. */
  async hasFailed({ sha256 }: Installer, now = Date.now()): Promise<boolean> {
    return (await this.attempts(sha256, now)) >= MOST_ATTEMPTS;
  }

  async rememberStart({ sha256 }: Installer, now = Date.now()): Promise<void> {
    // The first start stores 1 and the second 2, at which `hasFailed` returns true. Each start
    // also renews the time, so the day is counted from the latest one.
    const times = (await this.attempts(sha256, now)) + 1;
    await replaceFile(this.attempt, JSON.stringify({ sha256, at: now, times }));
  }

  private async attempts(sha256: string, now: number): Promise<number> {
    try {
      const started = JSON.parse(await readFile(this.attempt, 'utf8')) as { sha256: string; at: number; times: number };
      // Only one installer is remembered, so another digest starts again at 0. `Math.abs` also
      // drops a record that lies a day or more in the future, as after a change of the clock.
      return started.sha256 === sha256 && Math.abs(now - started.at) < ATTEMPT_MS ? started.times : 0;
    } catch {
      // No record, or one that can't be read, counts as no start.
      return 0;
    }
  }

  forgetStart(): Promise<void> {
    return rm(this.attempt, { force: true });
  }

  private async run(installer: Installer, signal: AbortSignal): Promise<ReadyInstaller> {
    const { root, fetch, sourcePaths } = this.options;
    const { report } = this;
    const { url, bytes, sha256 } = installer;
    // Cleared before the first `await`, so that `verifiedPath` can't hand out the previous
    // installer during this job.
    this.ready = undefined;
    // Must come before `tryDelta`, which throws if the folder doesn't exist.
    await makeOwnFolder(root);
    // Named by digest, so that this file can later be found as the base of a patch.
    const file = join(root, `${sha256}.exe`);
    // Must be called only once the file has its final name and its content has been checked.
    const finish = (extra = {}): ReadyInstaller => {
      this.ready = { ...installer, file };
      report({ type: 'update-ready', ...extra });
      return this.ready;
    };

    const size = await plainSize(file, 'Linked installer').catch(() => undefined);
    if (size === bytes && (await fileHash(file).catch(() => undefined)) === sha256) return finish();

    const rebuilt = await tryDelta({ item: installer, root, fetch, report, signal, sourcePaths });
    if (rebuilt) {
      // `reconstruct` has already checked size and digest, so the file only needs its final name.
      await rename(rebuilt, file);
      return finish({ differential: true });
    }

    // Differs from the `.delta.part` file of a rebuild. The final name is given only after
    // `download` has succeeded, so a broken transfer never looks like an installer.
    const part = `${file}.part`;
    await download({
      url,
      bytes,
      sha256,
      part,
      fetch,
      signal,
      progress: reportProgress(report, bytes),
      refusals: {
        part: 'Invalid partial installer',
        answer: 'Download failed',
        range: 'Invalid installer resume',
        excess: 'Installer exceeds declared size',
        write: 'Incomplete installer write',
        incomplete: 'Incomplete installer',
        digest: 'Installer SHA-256 mismatch',
      },
    });
    await rename(part, file);
    return finish();
  }
}
