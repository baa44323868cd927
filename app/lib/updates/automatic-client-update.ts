import type { Report } from '../kit/events.ts';
import type { InstallerDownload } from './installer-download.ts';
import { compare, type VersionService } from './version-service.ts';

interface UpdateOptions {
  versions: Pick<VersionService, 'check' | 'state' | 'trusted'>;
  updater: Pick<InstallerDownload, 'start' | 'ready' | 'verifiedPath' | 'hasFailed' | 'rememberStart' | 'forgetStart'>;
  version: string;
  testing?: boolean;
  report?: Report;
  /** Starts a verified installer and quits in its favour. */
  install(file: string): Promise<void>;
}

/**
 * Makes the check before the game opens. It returns true if the game may open, and false if an installer was started;
 * it throws if neither is possible.
 */
export function automaticClientUpdate(options: UpdateOptions): () => Promise<boolean> {
  const { versions, updater, version, testing = false, report = () => {}, install } = options;
  let running: Promise<boolean> | undefined;

  async function run(): Promise<boolean> {
    await versions.check();
    const { trusted, state } = versions;
    if (state.status === 'maintenance') throw new Error('Maintenance');
    const due = trusted && !trusted.expired && !state.offline && compare(version, trusted.latest) < 0;
    if (due) {
      if (testing) throw new Error('Installer execution disabled in diagnostics');
      // An installer that had no effect must not be started again and again. If this version may still play, the game
      // opens; otherwise the player is told, and can try again by pressing play.
      if (await updater.hasFailed(trusted.installer)) {
        if (state.canPlay) return true;
        await updater.forgetStart();
        throw new Error('Installer changed nothing');
      }
      await update();
      return false;
    }
    if (!state.canPlay) throw new Error('Version gate');
    return true;
  }

  async function update(): Promise<void> {
    report({ type: 'launch-progress', message: 'กำลังอัปเดตโปรแกรม…' });
    await updater.start(versions.trusted!.installer);
    await versions.check();
    const { trusted, state } = versions;
    if (!trusted || state.offline || trusted.expired || updater.ready?.sha256 !== trusted.installer.sha256) {
      throw new Error('Update channel changed');
    }
    const file = await updater.verifiedPath();
    await updater.rememberStart(trusted.installer);
    try {
      await install(file);
    } catch (error) {
      await updater.forgetStart();
      throw error;
    }
  }

  return () => {
    running ??= run().finally(() => (running = undefined));
    return running;
  };
}
