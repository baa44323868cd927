import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { arc, dim, dot, flare, max, plus, streak, type Glow } from '../../icons/flare.ts';
import { draw } from '../../icons/draw.ts';
import { ramp, type Ramp } from '../../kit/color.ts';
import { family } from '../../kit/output.ts';
import { filed, SOURCE } from '../../kit/record.ts';
import type { FrameRecord } from '../../../client/renderer/art-formats.ts';

const FRAMES = [0, 1, 2, 3, 4, 5, 6, 7];
const TAU = Math.PI * 2;
const GOLDEN = 2.39996;

/** Brightness over time: rises fast and fades slowly. */
const life = (t: number): number => Math.sin(Math.min(1, t * 1.25 + 0.12) * Math.PI) ** 0.7;
const ring = (count: number, at: (i: number, turn: number) => Glow): Glow =>
  max(...Array.from({ length: count }, (_, i) => at(i, (i / count) * TAU)));

/** One clip of eight frames: t runs from 0 to 1. */
type Clip = readonly [color: Ramp, core: number, glow: (t: number) => Glow];

const CLIPS: Record<string, Clip> = {
  /** Three cuts that cross the air one after the other. */
  hunter: [
    ramp(0xe0603f),
    0xfff0c8,
    (t) => {
      const cut = (at: number, atX: number, atY: number, r: number, from: number): Glow => {
        const own = Math.max(0, Math.min(1, (t - at) * 1.9));
        return own
          ? dim(arc(atX, atY, r, 0.3 * (1.1 - own * 0.7), from + own * 0.5, 0.5 + own * 1.7), 1.25 - own ** 3 * 1.2)
          : () => 0;
      };
      return max(
        cut(-0.14, -0.25, 0.45, 0.95, -2.3),
        cut(0.08, 0.25, -0.5, 0.95, 0.7),
        cut(0.3, -0.35, 0.1, 0.72, -1.3),
        dim(dot(0, 0, 0.36), 0.9 - t * 1.4),
      );
    },
  ],
  medic: [
    ramp(0x46b98c),
    0xf0ffe8,
    (t) =>
      max(
        dim(arc(0, 0.62, 0.3 + t * 0.5, 0.14, 0, TAU, 0.42), 1.1 - t),
        ...[0, 1, 2, 3, 4].map((i) => {
          const own = (t + i * 0.19) % 1;
          return dim(
            plus(Math.cos(i * GOLDEN) * 0.55, 0.6 - own * 1.25, i % 2 ? 0.15 : 0.24),
            Math.sin(own * Math.PI) * 1.1,
          );
        }),
      ),
  ],
  /** Plates that close around the spot. */
  engineer: [
    ramp(0xdd9c3a),
    0xfff3cf,
    (t) =>
      max(
        ring(6, (i, turn) => {
          const r = 0.82 - 0.2 * Math.min(1, t * 2);
          const [x, y] = [Math.cos(turn + t * 0.7) * r, Math.sin(turn + t * 0.7) * r];
          const side = turn + t * 0.7 + Math.PI / 2;
          const half = 0.3;
          return dim(
            streak(
              x - Math.cos(side) * half,
              y - Math.sin(side) * half,
              x + Math.cos(side) * half,
              y + Math.sin(side) * half,
              0.13,
            ),
            life(t) * (i % 2 ? 0.8 : 1.1),
          );
        }),
        dim(dot(0, 0, 0.42), Math.max(0, 0.9 - t * 1.6)),
      ),
  ],
  /** Streaks of wind in the direction of the run. */
  runner: [
    ramp(0x5fa8d8),
    0xf2fbff,
    (t) =>
      max(
        ...[-0.5, -0.22, 0.05, 0.3, 0.55].map((y, i) => {
          const own = Math.max(0, Math.min(1, t * 1.5 - (i % 3) * 0.16));
          return dim(streak(-0.95 + own * 0.7, y, -0.4 + own * 1.25, y, 0.1), Math.sin(own * Math.PI) * 1.15);
        }),
        dim(
          max(streak(0.1 + t * 0.3, -0.4, 0.5 + t * 0.3, 0, 0.16), streak(0.5 + t * 0.3, 0, 0.1 + t * 0.3, 0.4, 0.16)),
          life(t),
        ),
      ),
  ],
  /** Dust that swells and thins. */
  scavenger: [
    ramp(0x9ea57c),
    0xe8ead0,
    (t) =>
      max(
        ...Array.from({ length: 9 }, (_, i) => {
          const [turn, far] = [i * GOLDEN, 0.14 + (i % 4) * 0.14 + t * 0.26];
          return dim(
            dot(Math.cos(turn) * far, 0.25 + Math.sin(turn) * far * 0.7 - t * 0.3, 0.42 + t * 0.2),
            0.82 - t * 0.72 + (i % 3) * 0.08,
          );
        }),
      ),
  ],
  impact: [
    ramp(0xe98d3c),
    0xffffff,
    (t) =>
      max(
        dim(dot(0, 0, 0.55 * (1 - t) + 0.1), 1.5 - t * 1.6),
        ring(8, (i, turn) => {
          const [near, far] = [0.12 + t * 0.5, 0.4 + t * (i % 2 ? 0.35 : 0.6)];
          return dim(
            streak(
              Math.cos(turn + 0.2) * near,
              Math.sin(turn + 0.2) * near,
              Math.cos(turn + 0.2) * far,
              Math.sin(turn + 0.2) * far,
              0.12,
            ),
            1.3 - t * 1.25,
          );
        }),
      ),
  ],
  recoveryaura: [
    ramp(0x4fc795),
    0xf0ffe8,
    (t) =>
      max(
        ...Array.from({ length: 10 }, (_, i) => {
          const own = (t + i * 0.31) % 1;
          const x = Math.cos(i * GOLDEN + t * TAU * 0.25) * 0.62;
          return dim(
            i % 3 ? streak(x, 0.85 - own * 1.5, x, 0.62 - own * 1.5, 0.09) : plus(x, 0.8 - own * 1.5, 0.15),
            Math.sin(own * Math.PI) * 1.1,
          );
        }),
        dim(arc(0, 0.78, 0.72, 0.12, t * TAU, 4.4, 0.25), 0.9),
      ),
  ],
  guardaura: [
    ramp(0xe4ad48),
    0xfff6d8,
    (t) =>
      max(
        ...[0, 1, 2].map((i) => dim(arc(0, 0, 0.84, 0.12, (t / 3 + i / 3) * TAU, 1.5), 1.05)),
        ...[0, 1, 2].map((i) => dim(arc(0, 0, 0.66, 0.07, (-t / 3 + i / 3) * TAU, 1), 0.8)),
      ),
  ],
};

const MOTES: Record<string, readonly [Ramp, number, Glow]> = {
  amber: [ramp(0xd99a3c), 0xfff1bc, max(plus(0, 0, 0.85), dot(0, 0, 0.5))],
  teal: [ramp(0x3fb3a8), 0xd5fff2, max(arc(0, 0, 0.6, 0.28), dot(-0.2, -0.25, 0.4))],
  violet: [ramp(0x8f63cf), 0xf0dcff, max(arc(0.25, 0, 0.7, 0.34, 1.5, 3.3), dot(0.35, -0.35, 0.3))],
};

/** A light plume along its shaft, wider towards the quill; one barb stands off. */
const FEATHER: Glow = (x, y) => {
  const [along, aside] = [(x - y) / Math.SQRT2, (x + y) / Math.SQRT2 + 0.1 * (x - y) ** 2 - 0.08];
  if (Math.abs(along) > 0.95) return 0;
  const wide = 0.44 * Math.sqrt(1 - along ** 2) * (1.1 - 0.4 * along);
  const barb = aside > 0 && Math.abs(along + 0.15 - aside) < 0.07;
  const vane = along < -0.62 || barb ? 0 : 1 - Math.abs(aside) / wide;
  return Math.abs(aside) < 0.08 ? 1 : Math.min(0.72, vane * 1.6);
};

/** Warm flames that rise when the pill helps, heavy drops when it does not. */
const PILL: Record<string, readonly [Ramp, number, (t: number) => Glow]> = {
  buff: [
    ramp(0xff8f2e),
    0xffd777,
    (t) =>
      max(
        ...Array.from({ length: 14 }, (_, i) => {
          const own = (t + ((i * 5) % 14) / 14) % 1;
          const x = (((i * 0.618) % 1) * 1.5 - 0.75) * (1 - own * 0.3);
          const [low, high] = [0.82 - own * 1.6, 0.5 - own * 1.6];
          return dim(streak(x, low, x + 0.08 * Math.sin(own * 9 + i), high, 0.1 * (1.3 - own)), 1.2 * (1.1 - own));
        }),
        dim(arc(0, 0.8, 0.66, 0.2, 0, TAU, 0.24), 0.8),
      ),
  ],
  debuff: [
    ramp(0x6f5ba8),
    0xdcd0ff,
    (t) =>
      max(
        ...Array.from({ length: 11 }, (_, i) => {
          const own = (t + i * 0.27) % 1;
          const x = Math.sin(i * 8.2) * 0.62;
          return dim(
            max(streak(x, -0.85 + own * 1.5, x, -0.62 + own * 1.5, 0.1), dot(x, -0.6 + own * 1.5, 0.1)),
            Math.sin(own * Math.PI) * 1.1,
          );
        }),
        dim(arc(0, 0.8, 0.66, 0.2, 0, TAU, 0.24), 0.62),
      ),
  ],
};

type Made = { frames: FrameRecord[] };

export default family<Made>({
  parts: [...Object.keys(CLIPS), 'motes', 'pill'],
  draw(part, out) {
    const clip = CLIPS[part];
    if (clip) {
      const [color, core, glow] = clip;
      return {
        frames: FRAMES.map((i) =>
          filed(out, `skill-vfx-v1/${part}/motion/${i}.png`, flare(64, color, core, glow(i / 8))),
        ),
      };
    }
    if (part === 'motes') {
      for (const [id, [color, core, glow]] of Object.entries(MOTES))
        out.picture(`standard-aura-v1/${id}.png`, flare(16, color, core, glow));
      out.picture('supporter-feathers-v1/feather.png', flare(16, ramp(0x5cc9a6), 0xe4fff6, FEATHER));
    } else
      for (const [kind, [color, core, glow]] of Object.entries(PILL)) {
        for (let i = 0; i < 6; i++)
          out.picture(`horse-pill-effects-v1/${kind}/${i}.png`, flare(64, color, core, glow(i / 6)));
        out.picture(
          `horse-pill-effects-v1/${kind}-icon.png`,
          draw(['capsule', kind === 'buff' ? 'coral' : 'violet', kind === 'buff' ? 'lemon' : 'slate']),
        );
      }
    return { frames: [] };
  },
  bind(made, out) {
    const clips = Object.fromEntries(Object.keys(CLIPS).map((name) => [name, made[name]]));
    out.json('skill-vfx-v1/catalog.json', { provider: ART_PROVIDER, source: SOURCE, reviewed: true, clips });
  },
});
