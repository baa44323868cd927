import type { FrameRecord } from '../renderer/art-formats.ts';
import { type Direction, DIRECTIONS } from '../renderer/directions.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';

/** Art for the tests of painters. A frame is identified by its path, and its pivot is at the bottom. */
export const frame = (path: string): FrameRecord & { pivot: [number, number] } => ({
  path,
  sha256: 'a'.repeat(64),
  bounds: [0, 0, 40, 100],
  pivot: [20, 100],
});

export const clip = (name: string, count: number): ReturnType<typeof frame>[] =>
  Array.from({ length: count }, (_, i) => frame(`${name} ${i}`));

export const everyWay = <T>(make: (direction: Direction) => T): Record<Direction, T> =>
  Object.fromEntries(DIRECTIONS.map((direction) => [direction, make(direction)])) as Record<Direction, T>;

export const picture = (name: string): Picture => ({ name, width: 40, height: 100 }) as unknown as Picture;

export const person = (more: object): CharacterView => ({ id: 'somebody', ...more }) as CharacterView;

/** A canvas that records the names and positions of the pictures drawn. */
export function notingCanvas(): { ctx: CanvasRenderingContext2D; drawn: string[]; places: number[][] } {
  const drawn: string[] = [];
  const places: number[][] = [];
  const known: Record<string, unknown> = {
    globalAlpha: 1,
    drawImage(image: { name: string }, ...place: number[]) {
      drawn.push(image.name);
      places.push(place);
    },
    getImageData: (_x: number, _y: number, width: number, height: number) => ({
      data: new Uint8ClampedArray(4 * width * height),
    }),
  };
  const ctx = new Proxy(known, { get: (own, name: string) => own[name] ?? (() => {}) });
  return { ctx: ctx as unknown as CanvasRenderingContext2D, drawn, places };
}

/** A `fetch` that answers with catalogues from a table; a number is a status without content. */
export const answering =
  (catalogues: Record<string, unknown>) =>
  async (path: string): Promise<Response> => {
    const found = catalogues[path] ?? 404;
    const status = typeof found === 'number' ? found : 200;
    return { ok: status < 300, status, json: async () => structuredClone(found) } as unknown as Response;
  };
