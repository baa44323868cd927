/*
 * Carries JSON messages, each ended by a zero byte, to and from a browser process. `send` numbers
 * a command and keeps its promise in `waiting` until the reply with that number settles it;
 * messages without a number go out through `events`. When the incoming pipe closes, open commands
 * are rejected and later ones fail at once.
 */
import type { ChildProcess } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { Signal } from './signal.ts';

export interface BrowserEvent {
  method: string;
  // oxlint-disable-next-line typescript/no-explicit-any -- the browser's records, each read in one place
  params: any;
  sessionId?: string;
}

/**
 * The method is kept only to name the command in errors.
 */
interface Waiting {
  method: string;
  resolve(result: never): void;
  reject(error: Error): void;
}

/** There is a browser, but it doesn't work as expected. */
export class BrowserFailed extends Error {}

/** Exchanges messages with a browser over two pipes that only this process has. */
export class BrowserPipe {
  readonly events = new Signal<BrowserEvent>();
  readonly closed = new Signal();
  private readonly output: Writable;
  private readonly waiting = new Map<number, Waiting>();
  private lastId = 0;
  open = true;

  constructor({ stdio }: ChildProcess) {
    // The process must have been started with pipes at positions 3 and 4, the first for writing
    // and the second for reading.
    this.output = stdio[3] as Writable;
    // If the browser ends while being written to, the other pipe reports it.
    this.output.on('error', () => {});
    const input = stdio[4] as Readable;
    // Start of an unfinished message, kept as bytes because a chunk may end inside a character.
    let held: Buffer[] = [];
    input.on('data', (data: Buffer) => {
      let rest = data;
      // One chunk can end several messages: with `{"id"` held, `:1}\0{` completes `{"id":1}` and
      // leaves `{` for later.
      for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
        const message = Buffer.concat([...held, rest.subarray(0, end)]).toString();
        held = [];
        rest = rest.subarray(end + 1);
        this.receive(JSON.parse(message));
      }
      if (rest.length) held.push(rest);
    });
    input.once('close', () => {
      // Set before anyone is told, so that a command sent in response is rejected instead of
      // waiting forever.
      this.open = false;
      for (const { reject, method } of this.waiting.values())
        reject(new BrowserFailed(`${method}: the browser has ended`));
      this.waiting.clear();
      this.closed.emit();
    });
  }

  send<T>(method: string, params: object = {}, sessionId?: string): Promise<T> {
    return new Promise((resolve, reject) => {
      if (!this.open) return reject(new BrowserFailed(`${method}: the browser has ended`));
      this.lastId += 1;
      this.waiting.set(this.lastId, { method, resolve, reject });
      // JSON escapes zero characters within strings, so the zero byte can only mean the end.
      this.output.write(`${JSON.stringify({ id: this.lastId, method, params, sessionId })}\0`);
    });
  }

  private receive(message: BrowserEvent & { id?: number; result?: unknown; error?: { message: string } }): void {
    if (message.id === undefined) return this.events.emit(message);
    // A reply whose number isn't waiting is dropped.
    const caller = this.waiting.get(message.id);
    this.waiting.delete(message.id);
    if (message.error) caller?.reject(new Error(`${caller.method}: ${message.error.message}`));
    else caller?.resolve(message.result as never);
  }
}
