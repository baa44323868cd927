import { canvasOf } from '../characters/picture-layers.ts';
import { buildKit } from './kit/make-kit.ts';
import type { PartName } from './kit/part-kit.ts';
import type { KitAssets, KitRequest } from './kit/part-kit-build.ts';
import type { RigFrames } from './rig-frames.ts';
import { RigKit } from './rig-kit.ts';

/** Only for the editor and art reviews: makes a kit whose parts can be moved by hand, or with unfinished art. */
export async function createRigCore(request: KitRequest, assets: KitAssets, frames: RigFrames): Promise<RigKit> {
  const { kit, parts } = await buildKit(request, assets);
  const previewPart = request.artPreview ? (part: PartName) => canvasOf(parts[part]).toDataURL() : undefined;
  return new RigKit(request, kit, frames, { previewPart });
}
