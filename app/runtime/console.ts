import { Writable } from 'node:stream';

/** Without a console even opening the way to it fails, and its end breaks it. What is said then is said to nobody. */
export function allowNoConsole(): void {
  for (const name of ['stdout', 'stderr'] as const) {
    try {
      process[name].on('error', () => {});
    } catch {
      Object.defineProperty(process, name, { value: new Writable({ write: (_part, _encoding, done) => done() }) });
    }
  }
}
