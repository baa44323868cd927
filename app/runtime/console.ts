import { Writable } from 'node:stream';

/** Without a console writing to it throws, so errors of the output streams are ignored. */
export function allowNoConsole(): void {
  for (const name of ['stdout', 'stderr'] as const) {
    try {
      process[name].on('error', () => {});
    } catch {
      Object.defineProperty(process, name, { value: new Writable({ write: (_part, _encoding, done) => done() }) });
    }
  }
}
