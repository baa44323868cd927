import { ART_PROVIDER, type FrameRecord } from '../renderer/art-formats.ts';
import type { Painter } from '../renderer/painters.ts';
import { fetchSceneResource } from '../renderer/scene-catalog.ts';
import type { CharacterView, Picture, Point, Surface } from '../renderer/surface.ts';
import { AppearanceColors, SEATED } from './appearance-colors.ts';
import { baseGender } from './player-base-avatar.ts';
import { loadRestingFrames, RESTING_FRAMES } from './resting-frames.ts';

/** Players who sit on the ground to rest, and the health that comes back to them. */

interface Sitter {
  frames: FrameRecord[];
  frameMs: number;
  /** Of the same person, in source pixels. */
  standingHeight: number;
  seatedHeight: number;
  renderScale: number;
  anchor: [x: number, y: number];
}

interface SittingCatalog {
  provider: string;
  visualReview: boolean;
  skins: Record<'male' | 'female', Sitter>;
}

declare module '../renderer/surface.ts' {
  interface ArtSlots {
    sittingRest?: SittingRest;
  }
}

const isSitting = ({ resting }: CharacterView): boolean => resting?.phase === 'sitting';

export class SittingRest {
  private readonly colors = new AppearanceColors(SEATED);
  private readonly skins: SittingCatalog['skins'];
  private readonly images: Record<'male' | 'female', readonly Picture[]>;

  constructor(skins: SittingCatalog['skins'], images: Record<'male' | 'female', readonly Picture[]>) {
    this.skins = skins;
    this.images = images;
  }

  static async load(): Promise<SittingRest> {
    const reply = await fetchSceneResource('/assets/sitting-rest-v1/catalog.json');
    if (!reply.ok) throw new Error('โหลดท่านั่งพักไม่สำเร็จ');
    const { provider, visualReview, skins } = (await reply.json()) as SittingCatalog;
    if (provider !== ART_PROVIDER || !visualReview) throw new Error('ท่านั่งพักยังไม่ผ่านการตรวจ');
    return new SittingRest(skins, await loadRestingFrames(skins, 'ท่านั่งพักไม่ครบ'));
  }

  paint(surface: Surface, entity: CharacterView, { x, y }: Point, now: number, worldHeight: number): boolean {
    if (!isSitting(entity)) return false;
    const { ctx, zoom, reduced } = surface;
    const gender = baseGender(entity);
    const { frameMs, standingHeight, renderScale, anchor } = this.skins[gender];
    const since = Math.max(0, now - entity.resting!.startedAt);
    const frame = this.images[gender][reduced ? 0 : Math.floor(since / frameMs) % RESTING_FRAMES]!;
    const image = this.colors.image(frame, entity.appearance);
    const scale = (worldHeight / standingHeight) * renderScale * zoom;
    const [left, top] = [x - anchor[0] * scale, y + 2 - anchor[1] * scale];
    ctx.drawImage(image, left, top, image.width * scale, image.height * scale);
    drawSittingHeal(surface, { x, y }, since, this.height(entity, worldHeight));
    return true;
  }

  /** How tall somebody is on the ground, in world pixels. */
  height(entity: CharacterView, worldHeight: number): number {
    const { seatedHeight, standingHeight, renderScale } = this.skins[baseGender(entity)];
    return (seatedHeight / standingHeight) * renderScale * worldHeight;
  }
}

const SIGNS = 5;
const CLIMB_MS = 4200;

/** Green signs that climb beside whoever gets better. */
export function drawSittingHeal({ ctx, zoom, reduced }: Surface, { x, y }: Point, since: number, height: number): void {
  const alpha = ctx.globalAlpha;
  ctx.fillStyle = '#83dba0';
  for (let i = 0; i < SIGNS; i++) {
    const rise = reduced ? 0.45 : (since / CLIMB_MS + i / SIGNS) % 1;
    const sway = reduced ? 0 : 3 * Math.sin(since / 1600 + 1.7 * i);
    const left = x + ((i - 2) * 10 + sway) * zoom;
    const top = y - (8 + rise * height * 0.85) * zoom;
    const [length, thickness] = [(i % 2 ? 4 : 5) * zoom, 1.5 * zoom];
    ctx.globalAlpha = alpha * (reduced ? 0.35 : 0.65 * Math.sin(Math.PI * rise));
    ctx.fillRect(left - length / 2, top - thickness / 2, length, thickness);
    ctx.fillRect(left - thickness / 2, top - length / 2, thickness, length);
  }
  ctx.globalAlpha = alpha;
}

export const SITTING: Painter = {
  order: 2,
  activities: [
    {
      key: 'sitting-rest',
      wants: isSitting,
      load: async (stage) => (stage.sittingRest ??= await SittingRest.load()),
    },
  ],
  pose: (stage, { entity, point, now, worldHeight }) =>
    stage.sittingRest?.paint(stage, entity, point, now, worldHeight) ?? false,
  poseHeight: ({ sittingRest }, { entity, worldHeight }) =>
    isSitting(entity) ? sittingRest?.height(entity, worldHeight) : undefined,
};
