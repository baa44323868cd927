/** Counts tasks for which the player is waiting, so that less urgent ones can wait. */
export class SceneWorkGate {
  active = 0;
  private waiting: (() => void)[] = [];

  async run<T>(work: () => Promise<T>): Promise<T> {
    this.active++;
    try {
      return await work();
    } finally {
      if (--this.active === 0) for (const wake of this.waiting.splice(0)) wake();
    }
  }

  async whenIdle(): Promise<void> {
    while (this.active) await new Promise<void>((wake) => this.waiting.push(wake));
  }
}

/** Shared by the whole page. */
export const sceneWorkGate = new SceneWorkGate();
