import { expect, test, vi } from 'vitest';
import { Labels } from './brush.ts';

const makeCanvas = () => {
  const canvas = { width: 0, height: 0, getContext: () => brush };
  const brush = new Proxy({} as Record<string, unknown>, {
    get: (own, name) => own[name as string] ?? (name === 'measureText' ? () => ({ width: 41.3 }) : () => undefined),
  });
  return canvas;
};

test('a text lies on whole pixels of its screen, in the size in which it was painted', () => {
  vi.stubGlobal('document', { createElement: makeCanvas });
  const labels = new Labels();
  for (const dpr of [1, 1.25, 2, 3]) {
    const drawn: number[] = [];
    const drawImage = ({ width, height }: HTMLCanvasElement, ...[x, y, w, h]: number[]) =>
      drawn.push(x! * dpr, y! * dpr, w! * dpr - width, h! * dpr - height);
    const ctx = { drawImage } as unknown as CanvasRenderingContext2D;
    labels.draw({ ctx, dpr }, 'ผู้ใหญ่', 100.4, 50.7, '#fff', 13);
    for (const length of drawn) expect(length, `${dpr}`).toBeCloseTo(Math.round(length), 6);
    expect(drawn.slice(2).map(Math.round), `${dpr}`).toEqual([0, 0]);
  }
});
