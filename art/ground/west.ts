import { of } from '../kit/palette.ts';
import { canopy, fallenSlab, low, stencil, suitcase, tarp } from './lying.ts';
import {
  crack,
  leaves,
  oil,
  patch,
  puddle,
  rubbish,
  several,
  slab,
  soil,
  stain,
  stones,
  tracks,
  tufts,
} from './litter.ts';
import type { Marks } from './mark.ts';
import {
  bags,
  boardFence,
  box20,
  cones,
  crates,
  drums,
  heap,
  hedge,
  kerbstone,
  pallets,
  parapet,
  quay,
  shrub,
  stoneWall,
  tinFence,
  treeOf,
  tyres,
  wire,
  wreckage,
} from './yard.ts';

/** Everything that the ground of the port and of the western districts is made of. */
export const WEST_MARKS: Marks = {
  // What lies about everywhere.
  ...several('crack', 4, crack(0x20242e)),
  ...several('stones', 4, stones()),
  ...several('litter', 4, rubbish([0xb9b6a6, 0x8f9a9c, 0xa98f6a, 0x8b5148])),
  ...several('tufts', 4, tufts([0x4f6b45, 0x6f7a45, 0x5d7a4a])),
  ...several('oil', 3, oil(70)),
  ...several('puddle', 4, puddle(96)),
  ...several('blood', 2, stain(44, 0x4a2328, 120)),
  ...tracks(0x1c1f28, 70),
  ...several('rubble', 3, (seed) => heap(seed.length * 7 + Number(seed.at(-1)))()),

  // The port
  ...several('wet', 4, patch(190, [0x27323a, 0x2e3a43, 0x35434d], 120)),
  ...several('rust', 3, patch(110, [0x5b3f34, 0x6b4a3a, 0x4d3a36], 90)),
  ...several('concrete', 3, slab([0x4a5157, 0x555d63, 0x626b70], 0x373d44, 1)),
  ...wire('wire', 30, of.steel),
  ...wire('wire-torn', 30, of.steel, true),
  ...kerbstone('kerb', of.concrete),
  ...quay('quay', of.concrete),
  ...quay('quay-tyre', of.concrete, 15, (site, way) => {
    const at = (z: number): [number, number, number] => (way === 'x' ? [18, 5, z] : [5, 18, z]);
    site.ball(at(7), 5.5, of.coal);
    site.ball(way === 'x' ? [18, 8, 7] : [8, 18, 7], 3, of.slate);
  }),
  ...quay('quay-bollard', of.concrete, 15, (site) => {
    site.drum(18, 2, 15, 3, 6, of.coal);
    site.drum(18, 2, 21, 4.4, 2, of.slate);
  }),
  'box-rust': box20(of.rust),
  'box-teal': box20(of.teal),
  'box-denim': box20(of.denim, true),
  'box-ochre': box20(of.ochre, true),
  'drums-teal': drums(of.teal, of.rust),
  crates: () => crates(),
  pallets,
  tyres,
  cones,
  bags,
  'wreck-olive': wreckage(of.olive),
  'wreck-rose': wreckage(of.rose),

  // The rest is tried out below.
  ...several('lawn', 3, soil([0x35473a, 0x3f5443, 0x4c634c])),
  ...several('fallen-slab', 3, (seed) => fallenSlab(Number(seed.at(-1)))()),
  ...hedge('hedge', 22, of.moss),
  ...tinFence('tin', 34, of.iron),
  ...boardFence('boards', 26, of.wood, 0.15),
  ...stoneWall('wall', 26, of.concrete),
  ...parapet('bridge', of.concrete, of.teal),
  'shrub-moss': shrub(of.moss),
  'tree-moss': treeOf(60, of.moss),
  ...several('tarp-blue', 2, tarp(of.sky, of.denim, [0xd9644f, 0xe0822f])),
  ...several('canopy', 2, canopy(of.coral, of.paper)),
  'suitcase-1': suitcase(of.brick, of.sky),
  'number-7': stencil('07', 60, 0xd8c98a),
  ...several('petals', 3, leaves([0xb9573f, 0xc7803f, 0x8a4a38])),
  'sign-flat': low(40, 20, 6, (site) => site.box(2, 2, 0, 36, 14, 2, of.jade)),
};
