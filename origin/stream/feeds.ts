import { randomBytes } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import type { StatePacket, WireState } from '../../shared/types/packets.ts';
import { deltaOf } from './delta.ts';

/** The last state that a page was sent, and the cursor by which the page names it. */
interface Told {
  cursor: string;
  state: WireState;
}

interface Stream {
  playerId: string;
  reply: ServerResponse;
  told: Told | undefined;
  blockedSince: number | undefined;
}

/** A page that neither reads nor polls for this long is gone. */
const GIVE_UP_MS = 15_000;
const HEADERS = {
  'Content-Type': 'text/event-stream',
  'Cache-Control': 'no-store',
  'X-Accel-Buffering': 'no',
};

/**
 * Sends every page what has changed since its last state. A page that reads slowly skips states instead of queueing old
 * ones, and doesn't slow the others down.
 */
export class Feeds {
  private readonly streams = new Map<string, Stream>();
  private readonly polls = new Map<string, Told>();
  /** Part of every cursor, so that none repeats after a restart. */
  private readonly run = randomBytes(4).toString('hex');
  private count = 0;

  /** Opens the stream of one page and closes its earlier one. */
  open(pageId: string, playerId: string, reply: ServerResponse, state: WireState): void {
    this.close(pageId);
    reply.writeHead(200, HEADERS);
    reply.socket?.setNoDelay(true);
    const stream: Stream = { playerId, reply, told: undefined, blockedSince: undefined };
    this.streams.set(pageId, stream);
    reply.on('close', () => {
      if (this.streams.get(pageId) === stream) this.streams.delete(pageId);
    });
    this.tell(stream, state);
  }

  /** Answers a page that polls: the changes since its cursor, or the full state. */
  poll(pageId: string, cursor: string | undefined, state: WireState): StatePacket {
    const told = this.polls.get(pageId);
    const { packet, now } = this.next(told?.cursor === cursor ? told : undefined, state);
    this.polls.set(pageId, now);
    return packet;
  }

  /** Sends the newest state to all pages that are ready to read. */
  publish(stateOf: (playerId: string, pageId: string) => WireState | undefined, now: number): void {
    for (const [pageId, { state }] of this.polls) if (now - state.time > GIVE_UP_MS) this.polls.delete(pageId);
    for (const [pageId, stream] of this.streams) {
      const state = stateOf(stream.playerId, pageId);
      if (!state) {
        this.close(pageId);
      } else if (stream.reply.writableNeedDrain) {
        stream.blockedSince ??= now;
        if (now - stream.blockedSince > GIVE_UP_MS) stream.reply.destroy();
      } else {
        stream.blockedSince = undefined;
        this.tell(stream, state);
      }
    }
  }

  /** Makes the next packet to each page a full state. */
  startAnew(): void {
    this.polls.clear();
    for (const stream of this.streams.values()) stream.told = stream.blockedSince = undefined;
  }

  /** The pages that follow the city for this player. */
  pagesOf(playerId: string): Set<string> {
    const streams = [...this.streams].filter(([, stream]) => stream.playerId === playerId);
    const polls = [...this.polls].filter(([, { state }]) => state.self.id === playerId);
    return new Set([...streams, ...polls].map(([pageId]) => pageId));
  }

  /** Whether a page of this player has an open stream. */
  tells(playerId: string): boolean {
    return [...this.streams.values()].some((stream) => stream.playerId === playerId);
  }

  close(pageId: string): void {
    this.streams.get(pageId)?.reply.end();
    this.streams.delete(pageId);
    this.polls.delete(pageId);
  }

  closeOf(playerIds: readonly string[]): void {
    for (const [pageId, { playerId }] of this.streams) if (playerIds.includes(playerId)) this.close(pageId);
  }

  closeAll(): void {
    for (const pageId of this.streams.keys()) this.close(pageId);
  }

  private tell(stream: Stream, state: WireState): void {
    const { packet, now } = this.next(stream.told, state);
    stream.told = now;
    stream.reply.write(`data: ${JSON.stringify(packet)}\n\n`);
  }

  private next(told: Told | undefined, state: WireState): { packet: StatePacket; now: Told } {
    const cursor = `${this.run}-${(this.count += 1)}`;
    const now = { cursor, state };
    if (!told) return { packet: { protocol: 1, full: state, cursor }, now };
    const delta = deltaOf(told.state as never, state as never) ?? {};
    return { packet: { protocol: 1, base: told.cursor, delta, cursor }, now };
  }
}
