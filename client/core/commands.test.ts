/*
 * Runs `send` against a made-up game and a stubbed `fetch`, and checks three things: the envelopes
 * that went out, the result the caller gets, and the toasts the player sees. Each test sets
 * `answer` to decide the next replies and then reads `sent` and `told`. Much of it concerns lost
 * answers: when a repeated command must keep its id, so that the server can recognise it, and when
 * it needs a new one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { CommandResult } from '../../shared/types/commands.ts';
import { send } from './commands.ts';
import { type Game, newSteering } from './game.ts';
import type { WidgetName } from './widgets.ts';

const sent: Record<string, unknown>[] = [];
let answer: () => Promise<unknown>;

/**
 * `changes` is spread last and so replaces the defaults. `bring` looks only at the widgets in
 * `changes`, and `told` collects the texts of toasts without their kind.
 */
function newGame(changes: Partial<Game> = {}): Game & { told: string[] } {
  const told: string[] = [];
  let seq = 0;
  return {
    state: { time: 1, self: { id: 'me', mapId: 'shelter', channel: 2 } },
    connected: true,
    steering: { ...newSteering(), last: '0,0' },
    widgets: {},
    bring: (name: WidgetName) => changes.widgets?.[name],
    renderer: {
      sceneReady: true,
      localMotion: { ack: 0, seq: 0 },
      // Input numbers start at 1 for each new game. `this` is needed because `resendRelease` later
      // compares the sequence number kept in `localMotion`.
      predict() {
        this.localMotion.seq = ++seq;
        return { inputSession: 's', inputSeq: seq };
      },
      commandResult: vi.fn(),
    },
    toast: (message: string) => told.push(message),
    applyState: vi.fn(),
    told,
    ...changes,
  } as unknown as Game & { told: string[] };
}

beforeEach(() => {
  sent.length = 0;
  answer = async () => ({ ok: true });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    sent.push(JSON.parse(body));
    // `answer` is looked up at each request, so a test can change it between two sends. There is
    // no `status`, so no reply here counts as signed out.
    return { json: answer };
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const LOST = 'การเชื่อมต่อขาดหาย กำลังลองใหม่';

describe('a command', () => {
  it('travels in its envelope, whose last word on the state is the page own', async () => {
    await send(newGame(), 'chat', { text: 'hi', id: 'again', returnState: true });
    await send(newGame(), 'lootOpen', { target: 'pile' });
    // The caller's `returnState: true` is dropped: text chat goes out with false. Chat isn't
    // predicted either, so the envelope has no input fields.
    expect(sent[0]).toEqual({
      id: 'again',
      mapId: 'shelter',
      outdoorChannel: 2,
      type: 'chat',
      text: 'hi',
      returnState: false,
    });
    // `lootOpen` is predicted, so it carries the session and number that `predict` gave.
    expect(sent[1]).toMatchObject({ type: 'lootOpen', inputSession: 's', inputSeq: 1, returnState: true });
  });

  // Only the last two rows are `unanswered`. A body of null parses well, but `exchange` throws on
  // it, so it is treated like a lost connection.
  it.each<[string, () => Promise<unknown>, CommandResult, string[]]>([
    ['a refusal', async () => ({ ok: false, error: 'ทองไม่พอ' }), { ok: false, error: 'ทองไม่พอ' }, ['ทองไม่พอ']],
    ['a refusal without a word', async () => ({ ok: false }), { ok: false }, []],
    ['a lost reply', () => Promise.reject(new Error('gone')), { ok: false, error: LOST, unanswered: true }, [LOST]],
    ['something that is no answer', async () => null, { ok: false, error: LOST, unanswered: true }, [LOST]],
  ])('resolves to what became of it: %s', async (_what, reply, result, told) => {
    answer = reply;
    const game = newGame();
    expect(await send(game, 'use', { itemId: 'x' })).toEqual(result);
    expect(game.told).toEqual(told);
  });

  it.each([
    ['market', 1, true],
    ['street', undefined, true],
    ['street', 2, true],
    ['street', 1, false],
  ])('leads from channel 2 to the %s, channel %s: %s', async (destination, channel, possible) => {
    const start = vi.fn();
    const game = newGame({ widgets: { mapTravel: { start } } as never, openPanel: () => {} });
    await send(game, 'travel', { destination, channel });
    // A possible trip starts once without a toast; a trip to the other channel gives one toast and
    // doesn't start. Without a channel there is nothing to compare, so the street is allowed.
    expect([start.mock.calls.length, game.told.length]).toEqual(possible ? [1, 0] : [0, 1]);
  });

  it('resolves to nothing for a trip that nobody answered, which goes by where the player is', async () => {
    answer = () => Promise.reject(new Error('late'));
    // The last argument marks a step of a trip: `send` then gives back the bare reply, undefined
    // here, instead of a result marked `unanswered`.
    expect(await send(newGame(), 'interact', { target: 'gate' }, false, true)).toBeUndefined();
  });

  it('is said again, as the same one, once a page that the server had lost sight of is back in the city', async () => {
    const game = newGame();
    answer = async () => ({ ok: false, code: 'NO_PAGE', error: 'ไม่มีหน้า' });
    const checkSession = (): void => {
      // `comeBack` waits until `game.state` is another object, so a plain copy is enough to end
      // the wait before its first pause.
      game.state = { ...game.state! };
      answer = async () => ({ ok: true });
    };
    game.feed = Object.assign(() => {}, { leave: async () => {}, checkSession });
    expect(await send(game, 'use', { itemId: 'x' })).toEqual({ ok: true });
    expect(sent).toHaveLength(2);
    // The same envelope goes out twice, id included.
    expect(sent[1]).toEqual(sent[0]);
    expect(game.told).toEqual([]);
  });

  it('stays answered when the page itself fails over the answer', async () => {
    answer = async () => ({ ok: true, state: { time: 2 } });
    const applyState = (): void => {
      throw new Error('a widget');
    };
    expect(await send(newGame({ applyState }), 'service', { action: 'craft' })).toMatchObject({ ok: true });
  });

  it('tells the market an answer from none, so that nothing is bought twice', async () => {
    const replies: unknown[] = [];
    const market = {
      send: async (_id: string, _map: string, data: object, post: (payload: object) => Promise<unknown>) => {
        // `post` hands the market the reply itself, or undefined if none came. What the market
        // then resolves to is a separate matter, so the fake can return a refusal.
        replies.push(await post({ ...data, id: 'kept' }));
        return { ok: false };
      },
    };
    const game = newGame({ widgets: { market } as unknown as Game['widgets'] });
    await send(game, 'market', { action: 'buy' });
    answer = () => Promise.reject(new Error('gone'));
    await send(game, 'market', { action: 'buy' });
    expect(replies).toEqual([{ ok: true }, undefined]);
    expect(sent.map(({ id }) => id)).toEqual(['kept', 'kept']);
  });

  const ward = ['service', { action: 'buyWard' }] as const;
  const enlarge = (revision: number) => ['warehouse', { action: 'upgrade', revision }] as const;
  const enhance = (expectedLevel: number) => ['service', { action: 'enhance', expectedLevel }] as const;
  const mount = ['vehicle', { action: 'mount' }] as const;
  // Letters stand for ids in order of first use. In "aab" the first press gets no answer, the
  // second repeats it under the same id, and the third, after an answer, is a new purchase. A
  // changed `revision` keeps the id of an enlargement, while a changed `expectedLevel` means a new
  // attempt.
  it.each([
    ['twice is one purchase, and three times two', [ward, ward, ward], 'aab'],
    ['is the same whatever the first has changed', [enlarge(1), enlarge(2)], 'aa'],
    ['is meant anew after something else', [ward, mount, ward], 'abc'],
    ['is meant anew where the page knew that it had worked', [enhance(0), enhance(1)], 'ab'],
    ['is meant anew if it is free', [mount, mount], 'ab'],
  ] as const)('whose first answer got lost %s', async (_what, presses, expected) => {
    const game = newGame();
    answer = () => Promise.reject(new Error('gone'));
    for (const [type, data] of presses) {
      await send(game, type, data);
      // Only the first press loses its answer; the later ones are confirmed.
      answer = async () => ({ ok: true });
    }
    const ids = [...new Set(sent.map(({ id }) => id))];
    expect(sent.map(({ id }) => 'abc'[ids.indexOf(id)]).join('')).toBe(expected);
  });

  it('crafts anew as soon as the page has seen the craft whose answer got lost', async () => {
    const { state, ...game } = newGame();
    // All three answers get lost. The second craft sees the same `craftReadyAt` and keeps the id;
    // the third sees 2 instead of 1, so the first craft must have worked and a new id is due.
    for (const craftReadyAt of [1, 1, 2]) {
      answer = () => Promise.reject(new Error('gone'));
      const seen = { ...state!, self: { ...state!.self, craftReadyAt } };
      await send({ ...game, state: seen }, 'service', { action: 'craft', recipe: 'medkit' });
    }
    const [first, again, next] = sent.map(({ id }) => id);
    expect([again === first, next === first]).toEqual([true, false]);
  });

  it('repeats a stop until the server has confirmed it or something newer was said', async () => {
    vi.useFakeTimers();
    const game = newGame();
    await send(game, 'keys', { x: 0, y: 0 }, true);
    // The first resend is due after 300 ms. It repeats number 1, because it goes through
    // `sendCommand` and isn't predicted again.
    await vi.advanceTimersByTimeAsync(300);
    expect(sent.map(({ inputSeq }) => inputSeq)).toEqual([1, 1]);
    // With the stop confirmed, `ack` has reached `seq`, so the second resend, due at 750 ms, sends
    // nothing.
    game.renderer.localMotion.ack = 1;
    await vi.advanceTimersByTimeAsync(1000);
    expect(sent).toHaveLength(2);
  });
});
