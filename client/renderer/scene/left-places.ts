import type { MapRecord } from '../../../shared/types/world.ts';
import { getMap } from '../../../shared/world/world.ts';
import { imageBytes, isPicture } from '../images/bytes.ts';
import { type ResourceBudget, resourceBudget } from '../images/resource-budget.ts';
import { type PlaceArt, rowsOf } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import type { ArtSlots, Stage } from '../surface.ts';

type Slot = keyof ArtSlots;
type Shelf = Pick<Renderer, 'sceneLoads'> & Stage;

/** Keeps the art of recently left places within the device's limits, so that returning is fast. */
export class LeftPlaces {
  readonly maxBytes: number;
  /** Slots, those of the map left longest ago first. */
  private readonly slots = new Set<Slot>();

  constructor(budget: Pick<ResourceBudget, 'imageBytes'> = resourceBudget()) {
    this.maxBytes = budget.imageBytes;
  }

  /** Called when a map is entered. Returns whether art was dropped, so that its places must be prepared again. */
  enter(stage: Shelf, map: MapRecord): boolean {
    const rows = rowsOf('art').filter(({ slot, lasting }) => slot && stage[slot] && !lasting);
    const here = new Set(rows.filter(({ when }) => when(map, stage)).map(({ slot }) => slot!));
    for (const { slot } of rows) if (!here.has(slot!)) this.slots.add(slot!);
    for (const slot of here) this.slots.delete(slot);

    const left = [...this.slots].map((slot) => [slot, pictureBytes(stage[slot])] as const).filter(([, bytes]) => bytes);
    let bytes = left.reduce((sum, [, size]) => sum + size, 0);
    let released = false;
    for (const [slot, size] of left) {
      if (bytes <= this.maxBytes) break;
      this.slots.delete(slot);
      empty(stage, slot, rows);
      bytes -= size;
      released = true;
    }
    return released;
  }
}

function empty(stage: Shelf, slot: Slot, rows: readonly PlaceArt[]): void {
  const owners = rows.filter((row) => row.slot === slot);
  for (const { release } of owners) release?.(stage);
  stage[slot] = undefined;
  for (const key of stage.sceneLoads.keys())
    if (owners.some(({ when }) => when(getMap(key), stage))) stage.sceneLoads.delete(key);
}

/** The memory of all pictures reachable from a value. */
function pictureBytes(value: unknown, seen = new Set<object>()): number {
  if (typeof value !== 'object' || value === null || seen.has(value)) return 0;
  seen.add(value);
  if (isPicture(value)) return imageBytes(value);
  const parts = value instanceof Map ? [...value.values()] : Object.values(value);
  return parts.reduce<number>((sum, part) => sum + pictureBytes(part, seen), 0);
}
