/*
 * Paints one resolved frame of a dressed character onto a new canvas. `picturesOf` names the
 * pictures to load, and `drawFrame` then works without waiting, looking them up in `art` by the
 * same addresses. An address that is used for drawing must therefore be listed there too. On its
 * way to the canvas a layer is restyled by one of the `Tailors`, dyed, and painted; chosen
 * trousers get their cloth on top.
 */
import type { Appearance } from '../../../shared/types/appearance.ts';
import type { Picture } from '../../renderer/surface.ts';
import { isPlated, type SakuraBattleOutfit } from '../sakura/sakura-battle-outfit.ts';
import type { SakuraMaterialFit } from '../sakura/sakura-material-fit.ts';
import type { FoundFrame, ResolvedLayer } from './catalog.ts';
import { dyed } from './cloth-dye.ts';
import type { LegacyWornArt } from './legacy-worn-art.ts';
import { coverBootGap, paintPantsPixels, pantsArtPath } from './pants-visuals.ts';
import { clearUnder, sketch } from './pixels.ts';
import { CARGO_PANTS } from './released-slots.ts';
import type { RespiratorFaceAngles } from './respirator-face-angles.ts';
import { drawWeldingMask, WELDING_MASK } from './welding-mask.ts';

/** Helpers that change the look of special items. */
export interface Tailors {
  sakuraFit: SakuraMaterialFit;
  sakuraBattle: SakuraBattleOutfit;
  legacyWornArt: LegacyWornArt;
  respirator: RespiratorFaceAngles | undefined;
}

export interface Subject {
  found: FoundFrame;
  skin: string;
  /**
   * Used for drawing cloth, where it keeps the cached results of different poses apart.
   */
  pose: string;
  direction: string;
  appearance: Appearance;
  /** The cap of this frame, which shows where the head is, even if it isn't worn. */
  anchor: string | undefined;
  /** The cargo trousers of the same person standing, on whose shape other trousers were drawn. */
  standing: string | undefined;
}

export const RESPIRATOR = 'oldRespirator';

const wearsVariant = ({ partId, variant }: ResolvedLayer): boolean => partId === CARGO_PANTS && !!variant;

/** All pictures that have to be loaded before a frame is drawn. */
export function picturesOf({ found, skin, direction, anchor, standing }: Subject): string[] {
  const { source, layers } = found;
  const worn = layers.flatMap(({ path, mask, dyeMask, variant }) => [
    path,
    mask,
    dyeMask,
    pantsArtPath(skin, variant, direction),
  ]);
  // Any variant asks for the standing shape, though `drawCloth` runs just for cargo trousers.
  const shape = layers.some(({ variant }) => variant) ? standing : undefined;
  return [...new Set([source.body, ...worn, anchor, shape])].filter((path) => path !== undefined);
}

/** Draws one frame: layers behind the body, the recoloured body (`skinned`), and layers in front of it. */
export function drawFrame(
  subject: Subject,
  skinned: Picture,
  art: ReadonlyMap<string, Picture>,
  tailors: Tailors,
): HTMLCanvasElement {
  const { rig, layers } = subject.found;
  const [width, height] = rig.canvas;
  const { canvas, ctx } = sketch(width, height);
  const draw = (layer: ResolvedLayer): void => drawLayer(ctx, layer, subject, art, tailors);
  // Filtering keeps the order of `layers`, which must already be sorted by `z`. A layer at exactly
  // 0 belongs in front of the body.
  layers.filter(({ z }) => z < 0).forEach(draw);
  ctx.drawImage(skinned, 0, 0);
  layers.filter(({ z }) => z >= 0).forEach(draw);

  const trousers = layers.find((layer) => wearsVariant(layer) && layer.mask);
  const boots = layers.find(({ slot, mask }) => slot === 'feet' && mask);
  if (trousers && boots) coverBootGap(ctx, art.get(boots.mask!)!, art.get(trousers.mask!)!, width, height);
  return canvas;
}

function drawLayer(
  ctx: CanvasRenderingContext2D,
  layer: ResolvedLayer,
  subject: Subject,
  art: ReadonlyMap<string, Picture>,
  tailors: Tailors,
): void {
  const { found, skin, direction } = subject;
  // This is the body in its original colours, not `skinned`. `legacyWornArt` finds cut-out skin by
  // comparing a layer with it, and recoloured skin would no longer match.
  const body = art.get(found.source.body)!;
  const anchor = art.get(subject.anchor ?? '');
  // Must come before the layer is painted, or it would erase itself. The mask can be relied on
  // because `resolvePart` reports a replacing layer without one.
  if (layer.mode === 'replace') clearUnder(ctx, art.get(layer.mask!)!);
  const plain = art.get(layer.path)!;
  // Dyeing comes second, so that the chosen colour is applied to the restyled picture and not
  // mixed away by it.
  const shown = dyed(
    restyled(plain, layer, subject, body, tailors),
    art.get(layer.dyeMask ?? ''),
    layer,
    found.rig.canvas,
  );
  // With an anchor the respirator is painted from its own pictures and `shown` goes unused;
  // without one it is drawn like other layers.
  if (layer.partId === RESPIRATOR && anchor) tailors.respirator?.paint(ctx, skin, direction, anchor);
  else if (layer.partId === WELDING_MASK) drawWeldingMask(ctx, shown, direction, body, anchor);
  else ctx.drawImage(shown, 0, 0);
  if (wearsVariant(layer)) drawCloth(ctx, plain, layer.variant!, subject, art, tailors);
}

function restyled(
  picture: Picture,
  { partId, materialId, role }: ResolvedLayer,
  { skin, direction, appearance }: Subject,
  body: Picture,
  { sakuraFit, sakuraBattle, legacyWornArt }: Tailors,
): Picture {
  // Fingers are part of the body, so they must not take on the colours of the item they hold.
  if (role === 'fingers') return picture;
  if (!materialId) return legacyWornArt.image(picture, partId, skin, direction, body);
  // Plated battle dress takes precedence over the loose fit if the appearance asks for both.
  if (appearance.samuraiBattle && isPlated(materialId)) return sakuraBattle.image(picture, materialId, body);
  return appearance.samuraiLoose
    ? sakuraFit.loose(picture, materialId, skin, direction)
    : sakuraFit.image(picture, materialId, skin, direction);
}

/** Draws the cloth of the chosen trousers on the cargo trousers below. */
function drawCloth(
  ctx: CanvasRenderingContext2D,
  shape: Picture,
  variant: string,
  { found, skin, pose, direction, standing }: Subject,
  art: ReadonlyMap<string, Picture>,
  { legacyWornArt }: Tailors,
): void {
  const cloth = art.get(pantsArtPath(skin, variant, direction) ?? '');
  if (!cloth) return;
  const reference = art.get(standing ?? '');
  // The variant serves as the item's id. No body is passed, so no pixel is left out as skin; the
  // standing shape limits the recolouring instead.
  const source = legacyWornArt.image(cloth, variant, skin, direction, undefined, reference, pose);
  paintPantsPixels(ctx, shape, source, ...found.rig.canvas, reference ?? shape);
}
