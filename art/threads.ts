import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { Worker } from 'node:worker_threads';
import type { Family, Filed } from './kit/output.ts';

/** Folders of a run: the families' scripts, the output, and the project's root. */
export interface Desk {
  desk: string;
  folder: string;
  root: string;
}

export interface Task {
  family: string;
  /** Undefined to write the family's catalogues from the results in `drawn`. */
  part?: string;
  drawn?: Record<string, unknown>;
}

export interface Answer {
  task: Task;
  filed: Filed[];
  result?: unknown;
  fault?: string;
}

export interface Result {
  files: Filed[];
  /** The error if the family failed; others are still drawn. */
  fault?: string;
}

/** Draws the parts of all families in worker threads, and calls `bind` for each family after its last part. */
export async function draw(
  names: string[],
  desk: Desk,
  threads: number,
  onProgress: (share: number) => void = () => {},
): Promise<Record<string, Result>> {
  const results: Record<string, Result> = {};
  const said: Record<string, Record<string, unknown>> = {};
  const left: Record<string, number> = {};
  const queue: Task[] = [];
  for (const name of names) {
    const { default: made } = (await import(pathToFileURL(join(desk.desk, `${name}.mjs`)).href)) as { default: Family };
    results[name] = { files: [] };
    left[name] = made.parts.length;
    /** Sets the order of the keys, so that catalogues don't depend on which thread finishes first. */
    said[name] = Object.fromEntries(made.parts.map((part) => [part, undefined]));
    queue.push(...made.parts.map((part) => ({ family: name, part })));
  }

  const all = queue.length + names.length;
  let open = all;
  const idle: Worker[] = [];
  const workers = Array.from(
    { length: Math.min(threads, queue.length) },
    () => new Worker(join(desk.desk, 'studio.mjs'), { workerData: desk }),
  );
  const deal = (): void => {
    while (idle.length && queue.length) idle.pop()!.postMessage(queue.shift());
  };
  try {
    await new Promise<void>((done, fail) => {
      for (const worker of workers) {
        idle.push(worker);
        worker.on('error', fail);
        worker.on('message', ({ task, result, filed, fault }: Answer) => {
          const family = results[task.family]!;
          family.files.push(...filed);
          family.fault ??= fault;
          if (task.part !== undefined) {
            said[task.family]![task.part] = result;
            if (--left[task.family]! === 0) queue.unshift({ family: task.family, drawn: said[task.family]! });
          }
          idle.push(worker);
          onProgress(1 - --open / all);
          if (open) deal();
          else done();
        });
      }
      deal();
    });
  } finally {
    await Promise.all(workers.map((worker) => worker.terminate()));
  }
  return results;
}
