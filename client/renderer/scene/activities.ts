import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { rowsOf } from '../painters.ts';
import type { ActivityArt } from '../painters.ts';
import type { CharacterView, Stage } from '../surface.ts';

const RETRY_MS = 5000;

/** Loads art for activities, once per key. After a failure it waits a while before trying again. */
export class ActivityLoads {
  private readonly loads = new Map<string, { task: Promise<void>; retryAt?: number }>();

  load(key: string, load: () => Promise<unknown>): Promise<void> {
    const known = this.loads.get(key);
    if (known && (known.retryAt === undefined || performance.now() < known.retryAt)) return known.task;
    const entry: { task: Promise<void>; retryAt?: number } = { task: Promise.resolve() };
    entry.task = load().then(
      () => {},
      (error: unknown) => {
        console.error(`Activity art ${key} failed`, error);
        entry.retryAt = performance.now() + RETRY_MS;
      },
    );
    this.loads.set(key, entry);
    return entry.task;
  }
}

const start = (stage: Stage, { key, load }: ActivityArt, person: CharacterView): Promise<void> =>
  stage.loadActivityArt(typeof key === 'string' ? key : key(person), () => load(stage, person));

/** Starts loading the art that the people of a snapshot need. */
export function loadActivities(stage: Stage, state: StateSnapshot): Promise<void>[] {
  const rows = rowsOf('activities');
  const loads: Promise<void>[] = [];
  for (const person of [state.self, ...(state.players ?? [])] as CharacterView[])
    for (const row of rows) if (row.wants(person, state, stage)) loads.push(start(stage, row, person));
  return loads;
}

/** Loads art early when a counter that shows it opens. */
export function loadForPanel(stage: Stage, panel: string, state: StateSnapshot | undefined): void {
  if (!state || panel !== 'service') return;
  for (const row of rowsOf('activities'))
    if (row.counter && row.counter === state.self.interaction?.id) void start(stage, row, state.self);
}
