import { RETRY_MS } from '../../kit/loading/failures.ts';
import { sceneWorkGate } from '../../renderer/pacing/scene-work-gate.ts';
import type { ConfirmedHit } from '../policy.ts';

/** The impact of a hit as an animation with six frames, one row for each kind of weapon. */

export const IMPACT_ART_TYPES = [
  'crowbar',
  'reinforcedCrowbar',
  'nailedBat',
  'restoredBaton',
  'kitchenKnife',
  'surgicalKnife',
  'restoredPistol',
  'khomFaek',
  'sakuraKatana',
] as const;

export const IMPACT_ATLAS = {
  path: '/assets/rig-impact-art-v2/impact-atlas.png',
  width: 1024,
  height: 1536,
  columns: 6,
} as const;
const CELL = IMPACT_ATLAS.width / IMPACT_ATLAS.columns;

const FIREARMS: ReadonlySet<string | undefined> = new Set([
  'restoredPistol',
  'gear-terminalPistol',
  'gear-factoryRifle',
  'weapon-terminalCompact',
  'weapon-civicServicePistol',
]);

const FRAME_MS = 55;
const LENGTH_MS = FRAME_MS * IMPACT_ATLAS.columns;

export function impactFrame(type: string | undefined, age: number): { row: number; column: number } | undefined {
  const row = (IMPACT_ART_TYPES as readonly (string | undefined)[]).indexOf(
    FIREARMS.has(type) ? 'restoredPistol' : type,
  );
  if (row < 0 || !(age >= 0 && age < LENGTH_MS)) return undefined;
  return { row, column: Math.min(IMPACT_ATLAS.columns - 1, Math.floor(age / FRAME_MS)) };
}

function sizeOf(type: string | undefined): number {
  if (type === 'sakuraKatana') return 60;
  if (FIREARMS.has(type)) return type === 'gear-factoryRifle' ? 38 : 32;
  return type === 'surgicalKnife' ? 38 : 50;
}

export class ImpactArt {
  private picture: ImageBitmap | undefined;
  private expected = false;

  /**
   * Loads the picture when enemies are near, as it is large. Without it, or if its size is wrong, hits are drawn as
   * shapes.
   */
  expect(): void {
    if (this.expected || typeof createImageBitmap === 'undefined') return;
    this.expected = true;
    this.load().catch(() => setTimeout(() => (this.expected = false), RETRY_MS));
  }

  /** Loaded as a file, the picture is decoded outside the page's thread, unlike that of an image element. */
  private async load(): Promise<void> {
    await sceneWorkGate.whenIdle();
    const reply = await fetch(IMPACT_ATLAS.path);
    const picture = await createImageBitmap(await reply.blob());
    if (picture.width === IMPACT_ATLAS.width && picture.height === IMPACT_ATLAS.height) this.picture = picture;
  }

  paint(
    ctx: CanvasRenderingContext2D,
    { weaponType, impactDirection = 0 }: Pick<ConfirmedHit, 'weaponType' | 'impactDirection'>,
    x: number,
    y: number,
    zoom: number,
    age: number,
  ): boolean {
    const frame = impactFrame(weaponType as string | undefined, age);
    if (!frame || !this.picture) return false;
    const size = sizeOf(weaponType as string | undefined) * zoom;
    ctx.save();
    ctx.translate(x, y);
    ctx.rotate(impactDirection);
    ctx.imageSmoothingEnabled = true;
    ctx.imageSmoothingQuality = 'high';
    ctx.globalAlpha *= Math.min(1, (LENGTH_MS - age) / FRAME_MS);
    /** Leaves out the cell's outer pixels, so that its neighbours aren't visible at the edge. */
    const [left, top, side] = [frame.column * CELL + 1, frame.row * CELL + 1, CELL - 2];
    ctx.drawImage(this.picture, left, top, side, side, -size / 2, -size / 2, size, size);
    ctx.restore();
    return true;
  }
}
