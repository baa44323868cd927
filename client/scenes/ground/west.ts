import type { GroundTable } from './table.ts';

/** The ground of the port and of the districts beyond it. */
export const WEST: Readonly<Record<string, GroundTable>> = {
  port: {
    flat: [
      { strewn: ['wet-1', 'wet-2', 'wet-3', 'wet-4'], on: 'open', every: 16 },
      { strewn: ['rust-1', 'rust-2', 'rust-3'], on: 'open', every: 34 },
      { strewn: ['crack-1', 'crack-2', 'crack-3', 'crack-4'], on: 'open', every: 18 },
      { strewn: ['oil-1', 'oil-2', 'oil-3'], on: 'road', every: 40 },
      { strewn: ['puddle-1', 'puddle-2', 'puddle-3', 'puddle-4'], on: 'open', every: 50 },
      { strewn: ['litter-1', 'litter-2', 'litter-3', 'litter-4'], on: 'kerb', every: 12 },
    ],
    plot: {
      floor: ['concrete-1', 'concrete-2', 'concrete-3'],
      fence: ['wire', 'wire', 'wire-torn'],
      kerb: ['kerb'],
      goods: ['box-rust', 'box-teal', 'box-denim', 'box-ochre', 'drums-teal', 'crates', 'pallets', 'tyres'],
      full: 0.5,
    },
    shore: { edge: ['quay', 'quay', 'quay-tyre', 'quay-bollard'] },
  },
};
