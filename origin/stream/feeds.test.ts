/*
 * Checks the two halves of sending state to pages. A table of record pairs goes through deltaOf,
 * and each delta is applied with the client's own function to prove that it leads back to the new
 * record. A fake reply then plays a page that stops reading, so that Feeds can be watched skipping
 * states and closing it.
 */
import type { ServerResponse } from 'node:http';
import { expect, test } from 'vitest';
import { applyStateDelta } from '../../client/core/state-delta.ts';
import type { StateDelta, StatePacket, WireState } from '../../shared/types/packets.ts';
import { deltaOf } from './delta.ts';
import { Feeds } from './feeds.ts';

type Fields = Record<string, unknown>;

/**
 * Each row holds a name, the record before, the record after and the expected delta. In the last
 * row b was already undefined, so only a is dropped.
 */
const changes: [string, Fields, Fields, StateDelta | undefined][] = [
  ['nothing', { a: { b: [1, { c: 2 }] } }, { a: { b: [1, { c: 2 }] } }, undefined],
  ['a value within', { a: { b: 1, c: 1 } }, { a: { b: 2, c: 1 } }, { edit: { a: { set: { b: 2 } } } }],
  ['a list as a whole', { a: [1, 2] }, { a: [2, 1] }, { set: { a: [2, 1] } }],
  ['a record that becomes nothing', { a: { b: 1 } }, { a: null }, { set: { a: null } }],
  ['what came and what went', { a: 1, b: undefined }, { c: {} }, { set: { c: {} }, drop: ['a'] }],
];

test.each(changes)('tells %s', (_, before, after, delta) => {
  expect(deltaOf(before, after)).toEqual(delta);
  expect(applyStateDelta(before, delta ?? {})).toEqual(after);
});

test('a page that stops reading skips states, takes up with the newest, and is given up at last', () => {
  const told: StatePacket[] = [];
  const reply = {
    writableNeedDrain: false,
    destroyed: false,
    writeHead() {},
    on() {},
    end() {},
    // Cuts off the event stream's prefix; JSON.parse ignores the two line breaks at the end.
    write: (text: string) => told.push(JSON.parse(text.slice('data: '.length))),
    destroy: () => (reply.destroyed = true),
  };
  const feeds = new Feeds();
  const state = (time: number): WireState => ({ time, self: { id: 'a' } }) as WireState;
  const publish = (time: number) => feeds.publish(() => state(time), time);
  feeds.open('page', 'a', reply as unknown as ServerResponse, state(0));
  // Nothing is written for 100, 200 and 300. The delta at 400 therefore starts from the state at
  // 0, the last one told.
  reply.writableNeedDrain = true;
  for (const time of [100, 200, 300]) publish(time);
  reply.writableNeedDrain = false;
  publish(400);
  expect(told).toMatchObject([{ full: { time: 0 } }, { base: told[0]!.cursor, delta: { set: { time: 400 } } }]);
  reply.writableNeedDrain = true;
  // The block counts from 500. At 15,000 it has lasted 14,500 ms, within the limit of 15,000; at
  // 15,600 it is 15,100 ms and the reply is destroyed.
  for (const time of [500, 15_000, 15_600]) publish(time);
  expect(reply.destroyed).toBe(true);
});
