/*
 * Keeps checks and updates of the engine from overlapping: each waits for the other kind if that
 * is already under way. Callers who ask meanwhile share the stored promise, which is cleared once
 * it settles, so that the next call starts afresh. Progress from `report` reaches the listeners
 * whose `apply` call is still pending.
 */
import type { GamePatchEngine, PatchCheck, PatchProgress, PatchStatus, Revision } from './patch-engine.ts';

type BeforeCommit = (previous: Revision | undefined) => unknown;
type OnProgress = (progress: PatchProgress) => void;

/** Shares one check and one download among all open windows, and reports progress to each. */
export class GamePatchOperations {
  readonly engine: GamePatchEngine;
  readonly beforeCommit: BeforeCommit;
  readonly listeners = new Set<OnProgress>();
  checkTask: Promise<PatchCheck> | undefined;
  applyTask: Promise<PatchStatus> | undefined;

  constructor(engine: GamePatchEngine, beforeCommit: BeforeCommit = () => {}) {
    this.engine = engine;
    this.beforeCommit = beforeCommit;
  }

  report(progress: PatchProgress): void {
    for (const listener of this.listeners) {
      try {
        listener(progress);
      } catch {
        // Ignore errors of closed windows.
      }
    }
  }

  check(): Promise<PatchCheck> {
    if (this.checkTask) return this.checkTask;
    // Taken before this check is stored. Each task waits only for one that was there earlier, so
    // the two can't wait for each other.
    const applying = this.applyTask;
    const task = (async () => {
      await applying;
      return this.engine.check();
    })();
    this.checkTask = task;
    const settled = (): void => {
      if (this.checkTask === task) this.checkTask = undefined;
    };
    // Handles both outcomes, so a failed check is cleared too and can be repeated.
    task.then(settled, settled);
    return task;
  }

  async apply(onProgress: OnProgress): Promise<PatchStatus> {
    this.listeners.add(onProgress);
    const checking = this.checkTask;
    const task = (this.applyTask ??= (async () => {
      await checking;
      return this.engine.apply(this.beforeCommit);
    })());
    try {
      return await task;
    } finally {
      this.listeners.delete(onProgress);
      // Every sharing caller gets here. The comparison keeps a late one from clearing a newer
      // update.
      if (this.applyTask === task) this.applyTask = undefined;
    }
  }
}
