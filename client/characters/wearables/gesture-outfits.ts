/*
 * Composes and caches pictures of dressed players for single frames of a gesture. `dress` answers
 * at once with a cached canvas or undefined, and in the latter case starts work whose result a
 * later call can pick up: `compose` if the layers resolve, otherwise fetching the art they need.
 * `compose` switches layers to the gesture's cell, loads the pictures, and paints back items,
 * body, front items and, where needed, the forearms. Its last step stores the canvas under the key
 * that `dress` looks up.
 */
import { Failures } from '../../kit/loading/failures.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
import { AppearanceColors } from '../appearance-colors.ts';
import { atMoment } from '../worn-cells.ts';
import type { FoundFrame, ResolvedLayer } from './catalog.ts';
import { dyed } from './cloth-dye.ts';
import type { FirstThreePainter } from './first-three-avatar.ts';
import { resolveRigFrame } from './first-three-equipment.ts';
import { outfitOf } from './outfit.ts';
import { coverBootGap, paintPantsPixels, pantsArtPath } from './pants-visuals.ts';
import { clearUnder, repainted, type Rgba, sketch, within } from './pixels.ts';
import { CARGO_PANTS } from './released-slots.ts';
import { firstThreeVisualEntity, type WearableVisual } from './visual-entity.ts';

/**
 * Dresses players during a gesture. Clothes with art for it move along; others are drawn as on a standing player, over
 * the moving body.
 */

const MOST_OUTFITS = 128;
/** Rows of the forearms, which are drawn again in front of clothes that don't move. */
const FOREARMS = { top: 48, bottom: 125 };
/** Items drawn around hanging arms. If they don't move, they are cut to the outline of the body. */
const ON_ARMS = ['armor', 'arms', 'hands'];

/** One frame of a gesture: the bare body, and its cell on the sheets of items. */
export interface Gesture {
  body: Picture;
  cell: number;
  facing: Direction;
}

function keepForearms(pixels: Rgba, width: number): void {
  for (let at = 0; at < pixels.length; at += 4) {
    const [row, r, g, b] = [Math.floor(at / 4 / width), pixels[at]!, pixels[at + 1]!, pixels[at + 2]!];
    // Keeps warm brown and pink tones: (200, 150, 120) passes, since 200 exceeds 165 and 150
    // exceeds 127.2, whereas grey (120, 120, 120) fails at 1.1 * g. Cloth in such tones passes as
    // well if the body shows it in these rows.
    const isArm = row >= FOREARMS.top && row <= FOREARMS.bottom && r > 70 && r > 1.1 * g && g > 1.06 * b;
    if (!isArm) pixels[at + 3] = 0;
  }
}

/** Leaves out the weapon, as both hands are busy. */
function freeHanded<Item>({ weapon, ...worn }: Record<string, Item>): Record<string, Item> {
  return worn;
}

interface Moving extends ResolvedLayer {
  /** Whether it was drawn for this frame of the gesture. */
  moves: boolean;
}

/**
 * Without a picture for the cell the layer keeps its standing art and masks. Otherwise the masks
 * are switched to the same cell, as those of the standing pose would not match the moved shape.
 */
function inGesture(layer: ResolvedLayer, cell: number): Moving {
  const at = (address: string | undefined): string | undefined => address && atMoment(address, cell);
  const path = at(layer.path);
  if (!path) return { ...layer, moves: false };
  return { ...layer, path, mask: at(layer.mask), dyeMask: at(layer.dyeMask), moves: true };
}

export class GestureOutfits {
  private readonly colors = new AppearanceColors();
  /**
   * Finished canvases by cell and outfit signature.
   */
  private readonly outfits = new Map<string, HTMLCanvasElement>();
  private readonly pending = new Map<string, Promise<void>>();
  private readonly failures = new Failures();

  /** Undefined while the picture is being made, and for players whose clothes have no art. */
  dress(entity: CharacterView, gesture: Gesture, wearables: FirstThreePainter): HTMLCanvasElement | undefined {
    const visual = firstThreeVisualEntity(entity);
    if (!visual) return undefined;
    const { skin, signature, parts } = outfitOf(visual);
    // Body and facing are not part of the key, so gestures with the same cell and signature must
    // agree in both.
    const key = `${gesture.cell}|${signature}`;
    const known = this.outfits.get(key);
    if (known) return known;
    // Pose, action and frame are left to their defaults, so the layers come from the first unarmed
    // idle frame in this direction. Unreviewed parts are refused.
    const found = resolveRigFrame(wearables.catalog, { skin, direction: gesture.facing, parts: freeHanded(parts) });
    // A composition is tracked by cell and outfit, but fetching by outfit alone, since the
    // standing art is the same for every cell.
    if (found.ready)
      this.failures.attempt(key, () =>
        joinRunning(this.pending, key, () => this.compose(key, gesture, visual, found, wearables)),
      );
    else
      this.failures.attempt(signature, () =>
        wearables.fetchArt({ ...visual, equipmentVisuals: freeHanded(visual.equipmentVisuals) }),
      );
    return undefined;
  }

  private async compose(
    key: string,
    { body: bare, cell, facing }: Gesture,
    visual: WearableVisual,
    found: FoundFrame,
    wearables: FirstThreePainter,
  ): Promise<void> {
    const { skin, appearance } = outfitOf(visual);
    const layers = found.layers.map((layer) => inGesture(layer, cell));
    // Must finish before drawing starts, as `draw` uses `sakuraFit` without waiting.
    if (layers.some(({ materialId }) => materialId)) await wearables.sakuraFit.prepare(skin, facing);
    const clothOf = ({ variant }: ResolvedLayer): string | undefined => pantsArtPath(skin, variant, facing);
    const paths = layers.flatMap((layer) => [layer.path, layer.mask, layer.dyeMask, clothOf(layer)]);
    const wanted = [...new Set(paths)].filter((path) => path !== undefined);
    // Everything is loaded before the first stroke, so that `draw` can stay synchronous and read
    // the map directly.
    const art = new Map(await Promise.all(wanted.map(async (path) => [path, await wearables.image(path)] as const)));

    const size = [bare.width, bare.height] as const;
    const { canvas, ctx } = sketch(...size);
    const body = this.colors.image(bare, appearance);
    const draw = (layer: Moving): void => {
      const { path, mask, dyeMask, mode, materialId, role, slot, partId } = layer;
      // The arms have moved away from where such an item was drawn. It therefore clears nothing
      // beneath it and shows only where the body is.
      const hangs = !layer.moves && ON_ARMS.includes(slot);
      const plain = art.get(path)!;
      const shape = mask ? art.get(mask)! : undefined;
      if (mode === 'replace' && shape && !hangs) clearUnder(ctx, shape);
      const fitted =
        materialId && role !== 'fingers' ? wearables.sakuraFit.image(plain, materialId, skin, facing) : plain;
      const shown = dyed(fitted, art.get(dyeMask ?? ''), layer, size);
      ctx.drawImage(hangs ? within(shown, body) : shown, 0, 0);
      // Cloth is painted after the trousers and needs their mask as its shape; without a mask the
      // plain cargo trousers remain.
      const cloth = partId === CARGO_PANTS ? art.get(clothOf(layer) ?? '') : undefined;
      if (cloth && shape) paintPantsPixels(ctx, shape, cloth, ...size);
    };
    // The body isn't painted yet, so a replacing layer in this group can clear other back layers
    // but never the body.
    layers.filter(({ z }) => z < 0).forEach(draw);
    ctx.drawImage(body, 0, 0);
    layers.filter(({ z }) => z >= 0).forEach(draw);
    // The forearms also cover clothes that do move, so they are left out if no layer stands still.
    if (layers.some(({ moves }) => !moves)) {
      const forearms = repainted(body, (pixels) => keepForearms(pixels, bare.width));
      ctx.drawImage(forearms, 0, 0);
    }

    const trousers = layers.find(({ variant, mask }) => variant && mask);
    const boots = layers.find(({ slot, mask }) => slot === 'feet' && mask);
    if (trousers && boots) coverBootGap(ctx, art.get(boots.mask!)!, art.get(trousers.mask!)!, ...size);
    // Stored only when complete: if a step above throws, `dress` goes on returning undefined
    // instead of a half-painted canvas.
    this.outfits.set(key, canvas);
    trimOldest(this.outfits, MOST_OUTFITS);
  }
}
