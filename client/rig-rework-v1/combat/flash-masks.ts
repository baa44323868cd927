import { makeCanvas } from '../../renderer/images/canvas.ts';
import type { ResourceBudget } from '../../renderer/images/resource-budget.ts';

/** Caches red silhouettes of enemies that stand still, by the frame of which they were made. */
export class FlashMasks {
  private readonly groups = new Map<object, Map<string, HTMLCanvasElement>>();
  private readonly budget: Pick<ResourceBudget, 'maskBytes' | 'maskEntries'>;
  private bytes = 0;
  private count = 0;

  constructor(budget: FlashMasks['budget']) {
    this.budget = budget;
  }

  get(frame: object, key: string): HTMLCanvasElement | undefined {
    return this.groups.get(frame)?.get(key);
  }

  /** Stores a copy. If memory runs out, the oldest frame is removed with all its silhouettes. */
  keep(frame: object, key: string, mask: HTMLCanvasElement): void {
    const copy = makeCanvas(mask.width, mask.height);
    copy.getContext('2d')!.drawImage(mask, 0, 0);
    let group = this.groups.get(frame);
    if (!group) this.groups.set(frame, (group = new Map()));
    group.set(key, copy);
    this.bytes += bytesOf(copy);
    this.count++;
    for (const [first, masks] of this.groups) {
      if (this.bytes <= this.budget.maskBytes && this.count <= this.budget.maskEntries) return;
      this.groups.delete(first);
      this.count -= masks.size;
      for (const old of masks.values()) this.bytes -= bytesOf(old);
    }
  }
}

const bytesOf = ({ width, height }: HTMLCanvasElement): number => width * height * 4;
