import { ART_PROVIDER } from '../art-formats.ts';
import type { FrameRecord } from '../art-formats.ts';
import type { Painter } from '../painters.ts';
import { loadSprite } from '../sprite-loader.ts';
import type { CharacterView, Picture, Point, Surface } from '../surface.ts';

declare module '../surface.ts' {
  interface ArtSlots {
    devCoding?: DevCoding;
  }
}

interface CodingCatalog {
  visualReview?: boolean;
  provider?: string;
  frames: FrameRecord[];
  pivot: [x: number, y: number];
  characterHeight: number;
}

const FRAMES = 8;
const FRAME_MS = 150;

export const devCodingActive = ({ developer, resting }: CharacterView): boolean =>
  Boolean(developer) && resting?.phase === 'sitting' && resting.emote === 'devCoding';

/** A developer who sits down with a computer. */
export class DevCoding {
  private readonly catalog: CodingCatalog;
  private readonly images: readonly Picture[];

  constructor(catalog: CodingCatalog, images: readonly Picture[]) {
    this.catalog = catalog;
    this.images = images;
  }

  static async load(): Promise<DevCoding> {
    const response = await fetch('/assets/dev-coding-v1/catalog.json');
    if (!response.ok) throw new Error('โหลด Dev Emote ไม่สำเร็จ');
    const catalog = (await response.json()) as CodingCatalog;
    if (!catalog.visualReview || catalog.provider !== ART_PROVIDER || catalog.frames?.length !== FRAMES)
      throw new Error('Dev Emote ยังไม่พร้อม');
    return new DevCoding(catalog, await Promise.all(catalog.frames.map((frame) => loadSprite(frame))));
  }

  paint({ ctx, zoom, reduced }: Surface, entity: CharacterView, { x, y }: Point, now: number, height: number): boolean {
    if (!devCodingActive(entity)) return false;
    const since = Math.max(0, now - entity.resting!.startedAt);
    const image = this.images[reduced ? 0 : Math.floor(since / FRAME_MS) % FRAMES]!;
    const scale = (height / this.catalog.characterHeight) * zoom;
    const [px, py] = this.catalog.pivot;
    ctx.drawImage(image, x - px * scale, y + 2 - py * scale, image.width * scale, image.height * scale);
    return true;
  }
}

export const CODING: Painter = {
  activities: [
    {
      key: 'dev-coding',
      wants: devCodingActive,
      load: async (stage) => void (stage.devCoding = await DevCoding.load()),
    },
  ],
  pose: (stage, { entity, point, now, worldHeight }) =>
    stage.devCoding?.paint(stage, entity, point, now, worldHeight) ?? false,
  poseHeight: (_stage, { entity, worldHeight }) => (devCodingActive(entity) ? 1.4 * worldHeight : undefined),
};
