import { own } from '../../../shared/kit/own.ts';
import type { Box } from '../../renderer/art-formats.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture } from '../../renderer/surface.ts';
import { edgesOf, nearest, pixelsOf } from './pixels.ts';

/** The old respirator has a picture for each direction of each face. It moves with the head and is never stretched. */

const FOLDER = '/assets/respirator-angles-v2';
const SIDE = 192;

/** The head's middle column and top row in the frame on which the respirator was drawn. */
interface HeadPoint {
  cx: number;
  top: number;
}

interface AnglesCatalog {
  scope: string;
  version: number;
  parts: Record<string, Record<string, Box>>;
  reference: Record<string, Record<string, HeadPoint>>;
}

export class RespiratorFaceAngles {
  private art: { catalog: AnglesCatalog; sheet: Picture } | undefined;
  private load: Promise<void> | undefined;
  private readonly heads = new WeakMap<Picture, HeadPoint | null>();

  prepare(): Promise<void> {
    this.load ??= this.fetch().catch((error) => {
      this.load = undefined;
      throw error;
    });
    return this.load;
  }

  private async fetch(): Promise<void> {
    const reply = await fetch(`${FOLDER}/catalog.json`);
    if (!reply.ok) throw new Error('โหลดหน้ากากไม่สำเร็จ');
    const catalog = (await reply.json()) as AnglesCatalog;
    if (catalog.scope !== 'respirator-authored-face-angles' || catalog.version !== 2)
      throw new Error('ข้อมูลมุมหน้ากากไม่ถูกต้อง');
    this.art = { catalog, sheet: await loadSprite(`${FOLDER}/angles.png`) };
  }

  private headOf(anchor: Picture): HeadPoint | null {
    let head = this.heads.get(anchor);
    if (head === undefined) {
      const edges = edgesOf(pixelsOf(anchor), anchor.width);
      head = edges ? { cx: (edges.left + edges.right) / 2, top: edges.top } : null;
      this.heads.set(anchor, head);
    }
    return head;
  }

  /** Draws the respirator on the head, which is measured by the frame's cap (`anchor`). Returns false without art. */
  paint(ctx: CanvasRenderingContext2D, skin: string, direction: string, anchor: Picture): boolean {
    if (!this.art) return false;
    const { catalog, sheet } = this.art;
    const view = own(own(catalog.parts, skin) ?? {}, direction);
    const drawnOn = own(own(catalog.reference, skin) ?? {}, direction);
    const head = this.headOf(anchor);
    if (!view || !drawnOn || !head) return false;
    ctx.imageSmoothingEnabled = false;
    ctx.drawImage(sheet, ...view, nearest(head.cx - drawnOn.cx), head.top - drawnOn.top, SIDE, SIDE);
    return true;
  }
}
