import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { parentPort, workerData } from 'node:worker_threads';
import { Output, type Family } from './kit/output.ts';
import type { Answer, Desk, Task } from './threads.ts';

/** A worker thread of the art build: draws parts of families, and writes their catalogues. */
const { desk, folder, root } = workerData as Desk;

async function work({ family, part, drawn }: Task): Promise<Answer> {
  const out = new Output(folder, root);
  const task = { family, part };
  try {
    const { default: made } = (await import(pathToFileURL(join(desk, `${family}.mjs`)).href)) as { default: Family };
    const result = part === undefined ? made.bind?.(drawn!, out) : made.draw(part, out);
    return { task, result, filed: out.files };
  } catch (error) {
    return { task, filed: [], fault: error instanceof Error ? error.stack : String(error) };
  }
}

parentPort!.on('message', async (task: Task) => parentPort!.postMessage(await work(task)));
