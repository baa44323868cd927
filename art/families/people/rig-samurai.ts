/*
 * Draws the samurai set as separate plates, facing sheets and torsos, one part per gender.
 * Pictures that serve both bodies are written by the male part, so the set is complete only after
 * both parts have run.
 */
import { family } from '../../kit/output.ts';
import { blit, raster } from '../../kit/raster.ts';
import { GENDERS, type Gender } from '../../people/rig/rig-body.ts';
import { VIEWS } from '../../people/rig/rig-cells.ts';
import { bag } from '../../people/rig/rig-gear.ts';
import { facingSheet, facingTorso, plates } from '../../people/rig/rig-samurai.ts';
import { WARDROBE } from '../../people/rig/rig-wardrobe.ts';

const ROOT = 'rig-rework-v1';
/** Parts that are the same on both bodies. */
const SHARED = ['upper', 'forearm', 'glove'];

/** The samurai set in the parts of the live character rig. */
export default family({
  parts: GENDERS,
  draw(part, out) {
    const gender = part as Gender;
    for (const [name, picture] of Object.entries(plates(gender))) {
      // The male part writes these to the common folder, and a female copy would just repeat them.
      if (gender === 'female' && SHARED.includes(name)) continue;
      const folder = gender === 'female' ? 'female/' : '';
      out.picture(`${ROOT}/samurai-coherent-rig-parts-v1/${folder}${name}.png`, picture);
    }
    for (const view of VIEWS) {
      if (view === 'south') continue;
      out.picture(`${ROOT}/samurai-facing-parts-v2/${gender}-${view}.png`, facingSheet(gender, view));
      out.picture(`${ROOT}/samurai-torso-v3/${gender}-${view}.png`, facingTorso(gender, view));
    }
    if (gender === 'male') {
      // One pack serves both bodies. The bag starts 8 pixels in from the top and left of a 64 by
      // 64 canvas.
      const pack = raster(64, 64);
      blit(pack, bag('north', WARDROBE.sakuraBag!), 8, 8);
      out.picture(`${ROOT}/samurai-pack-v4/complete-pack.png`, pack);
    }
  },
});
