import { ART_PROVIDER, type Box, type FrameRecord } from '../../client/renderer/art-formats.ts';
import type { Output } from './output.ts';
import type { Raster } from './raster.ts';

/** The true origin of the art; `provider` only has the value that the loaders demand. */
export const SOURCE = 'art build';

/** Writes a picture and returns its record for a catalogue. */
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
