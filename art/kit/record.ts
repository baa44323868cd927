import { ART_PROVIDER, type Box, type FrameRecord } from '../../client/renderer/art-formats.ts';
import type { Output } from './output.ts';
import type { Raster } from './raster.ts';

/** Where the art truly comes from; `provider` is only the value that the loaders ask for. */
export const SOURCE = 'art build';

/** Files a picture and describes it as catalogues do. */
export function filed(out: Output, path: string, picture: Raster, more: Partial<FrameRecord> = {}): FrameRecord {
  return {
    ...out.picture(path, picture),
    crop: [0, 0, picture.width, picture.height] as Box,
    reviewed: true,
    provider: ART_PROVIDER,
    source: SOURCE,
    ...more,
  };
}
