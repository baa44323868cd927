/*
 * Checks how a samurai's animation frame is picked, how a body is measured from its skin pixels,
 * and how a painter gets its frames in the background. The first two parts compare plain functions
 * with hand-made values. The last part puts a subclass in place of the real art, which notes every
 * request, so that requests can be compared with the pictures that reach the canvas.
 */
import { expect, test } from 'vitest';
import type { CharacterView } from '../../renderer/surface.ts';
import { blank, colorOf, type Layer } from '../../pixels/layer.ts';
import { notingCanvas, person, picture } from '../art.fixture.ts';
import { hipsOf, neckOf } from './frame-anatomy.ts';
import { type Clip, type Moment, MomentPainter, type PosedFrame, samuraiMoment } from '../sakura/moment-painter.ts';

const attack = (at: number, until: number) => ({ action: { type: 'attack', at, until } });

// Walking follows `time` and starts over after 1040 ms, so 1039 still shows frame 7, while an
// attack follows `now`. The attack counts from `at` until just before `until`: at 1000 the walk
// takes over again.
test.each([
  [{ walking: true }, 1039, 0, 'walk 7'],
  [{ walking: true }, 1040, 0, 'walk 0'],
  [{ walking: true }, -5, 0, 'walk 0'],
  [attack(0, 1000), 0, 0, 'attack 0'],
  [attack(0, 1000), 0, 450, 'attack 4'],
  [attack(0, 1000), 0, 900, 'attack 7'],
  [{ ...attack(0, 1000), walking: true }, 300, 1000, 'walk 2'],
  [attack(500, 1000), 0, 499, 'idle 0'],
])('%o at %i and %i shows %s', (entity, time, now, expected) => {
  const { action, index } = samuraiMoment(entity as unknown as CharacterView, time, now);
  expect(`${action} ${index}`).toBe(expected);
});

const SKIN = colorOf(199, 140, 98);

/** A body of plain bars: a row, where it begins, and how long it is. */
function barred(...bars: [y: number, x: number, width: number][]): Layer {
  const body = blank();
  for (const [y, x, width] of bars) body.pixels.fill(SKIN, y * body.width + x, y * body.width + x + width);
  return body;
}

test('the neck is where the skin below a face is narrowest, the hips reach equally far to both sides', () => {
  // Rows 48 and 50 are both six pixels wide and the lower one wins. Its columns 92 to 97 have
  // their middle at 94.5, and the neck lies one row below it.
  expect(neckOf(barred([47, 90, 9], [48, 90, 6], [50, 92, 6], [51, 90, 19]), 96)).toEqual([94.5, 51]);
  expect(neckOf(barred([50, 96, 1]), 96)).toBeUndefined();
  // The bars span columns 80 to 105. The left side reaches farther from 96, by 16 pixels, and is
  // doubled to 32.
  expect(hipsOf(barred([98, 80, 12], [100, 82, 24]), 96, 103, 96)).toEqual({ hipCenter: 96, hipWidth: 32 });
  // Column 70 is 26 pixels away, which would double to 52, but the width stops at 42.
  expect(hipsOf(barred([98, 70, 50]), 96, 103, 96).hipWidth).toBe(42);
  expect(hipsOf(barred([98, 70, 7]), 96, 103, 96)).toEqual({ hipCenter: 96, hipWidth: 26 });
});

/** A painter that can draw everybody with a name, until its art is `gone`. */
class Sketches extends MomentPainter<{ look: string }> {
  readonly made: string[] = [];
  gone = false;
  private readonly looks = new Map<string, { look: string }>();

  protected override loadoutOf({ name }: CharacterView): { look: string } | undefined {
    const look = String(name);
    if (!this.looks.has(look)) this.looks.set(look, { look });
    return name ? this.looks.get(look) : undefined;
  }

  protected override signatureOf = ({ look }: { look: string }): string => look;

  protected override momentOf = ({ walking }: CharacterView): Moment => ({
    action: walking ? 'walk' : 'idle',
    index: 0,
  });

  protected override clipsOf = (): readonly Clip[] => [['walk', 1]];

  protected override async make({ look }: { look: string }, ...moment: unknown[]): Promise<PosedFrame | undefined> {
    const name = [look, ...moment].join(' ');
    // Noted before the error is thrown, so that failed attempts count too.
    this.made.push(name);
    if (this.gone) throw new Error('gone');
    return { image: picture(name) as HTMLCanvasElement, bodyHeight: 100, pivot: [20, 100] };
  }
}

test('nobody waits for a frame, and nobody is shown in what they took off', async () => {
  const painter = new Sketches();
  const { ctx, drawn } = notingCanvas();
  const paint = (name: string, more = {}): boolean => painter.paint(ctx, person({ name, ...more }), 0, 0, 100, 'east');
  expect([paint(''), paint('red')]).toEqual([false, false]);
  expect(await painter.prepare(person({ name: 'red' }), 'east')).toBe(true);
  // Both `paint` and `prepare` wanted red, yet no frame may be made twice.
  expect(painter.made).toHaveLength(new Set(painter.made).size);
  expect([paint('red'), paint('red', { walking: true }), paint('blue')]).toEqual([true, true, false]);
  expect(drawn).toEqual(['red idle east 0', 'red walk east 0']);
});

test('art that cannot be had is not asked for in every frame', async () => {
  const painter = new Sketches();
  painter.gone = true;
  const { ctx } = notingCanvas();
  for (let i = 0; i < 5; i++) {
    expect(painter.paint(ctx, person({ name: 'red' }), 0, 0, 100)).toBe(false);
    // The pause lets the rejected promise settle, so the next paint comes after the failure and
    // not during the request.
    await new Promise((resolve) => setTimeout(resolve, 2));
  }
  expect(painter.made.length).toBeLessThanOrEqual(2);
});
