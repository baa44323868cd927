/** Counts the work that a player waits for, so that what may come late can stand back meanwhile. */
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

/** The page's one gate. */
export const sceneWorkGate = new SceneWorkGate();
