/*
 * Paints an aura around a character: a soft glow, rings and arcs at the feet, and sprites that
 * move around the body. Positions follow from the time passed in, so no animation state is kept
 * between frames; only the glow pictures of sprites are cached. The supporter aura has its own
 * arcs and rising feathers, while the others get circling motes and small particles. A sprite that
 * hasn't loaded leaves out its own layer, and the rest is still drawn.
 */
import { own } from '../../../shared/kit/own.ts';
import { auraSprite, loadAuraSprite } from './aura-sprites.ts';
import { paintGlow } from './glow.ts';

/** The auras that players buy, and the one of yearly members. */

interface Palette {
  core: string;
  edge: string;
  spark: string;
}

const SUPPORTER = 'supporter';
/**
 * Colours must have the form of six hex digits, because the painters append two digits of opacity
 * to them.
 */
const PALETTES: Readonly<Record<string, Palette>> = {
  amber: { core: '#ffd681', edge: '#ad7138', spark: '#fff1bc' },
  teal: { core: '#70e8d6', edge: '#267d83', spark: '#d5fff2' },
  violet: { core: '#cb9dff', edge: '#7553bb', spark: '#f0dcff' },
  [SUPPORTER]: { core: '#66e5ac', edge: '#378bd3', spark: '#b5f8ed' },
};

/** How sprites circle the player: speed in radians per second, lengths in world pixels. */
const ORBITS: Readonly<Record<string, { speed: number; radius: number; rise: number; size: number; twist: number }>> = {
  amber: { speed: 0.72, radius: 32, rise: 47, size: 17, twist: -0.3 },
  teal: { speed: 0.58, radius: 38, rise: 45, size: 17, twist: -0.3 },
  violet: { speed: -0.52, radius: 34, rise: 54, size: 19, twist: 0.5 },
};

/**
 * An angle in radians, about 137.5 degrees. Turning each item by it from the one before scatters
 * them around the circle instead of lining them up in spokes.
 */
const GOLDEN = 2.39996;
const { PI, sin, cos } = Math;
const FULL = 2 * PI;

const spritePath = (id: string): string =>
  id === SUPPORTER ? '/assets/supporter-feathers-v1/feather.png' : `/assets/standard-aura-v1/${id}.png`;

/** For still previews, which are drawn again when the sprite has loaded. */
export const preloadAuraEffect = (id: unknown): Promise<HTMLImageElement | undefined> =>
  typeof id === 'string' && own(PALETTES, id) ? loadAuraSprite(spritePath(id)) : Promise.resolve(undefined);

export interface AuraOptions {
  id?: unknown;
  /** The feet on the canvas. */
  x: number;
  y: number;
  scale?: number;
  /**
   * In milliseconds.
   */
  time?: number;
  reduced?: boolean;
}

export function drawAuraEffect(
  ctx: CanvasRenderingContext2D,
  { id, x, y, scale = 1, time = 0, reduced = false }: AuraOptions,
): void {
  const palette = own(PALETTES, id as string);
  if (!palette) return;
  const supporter = id === SUPPORTER;
  // At time 3000 this is 3, or 1.5 for the supporter aura, which counts in units of two seconds.
  // Reduced motion holds it at 0, which freezes every pose.
  const t = reduced ? 0 : time / (supporter ? 2000 : 1000);
  // The helpers leave colours, line widths and opacity changed; the restore at the end keeps that
  // from the caller.
  ctx.save();
  // From here on the origin is at the feet, and negative y is up.
  ctx.translate(x, y);
  ctx.scale(scale, scale);
  glow(ctx, palette);
  floorRings(ctx, palette, t, scale, reduced, supporter);
  if (supporter) {
    supporterArcs(ctx, t, scale);
    feathers(ctx, t, reduced);
  } else {
    arcs(ctx, palette, t);
    motes(ctx, id as string, palette, t);
    particles(ctx, id as string, palette, t, scale, reduced);
  }
  ctx.restore();
}

function glow(ctx: CanvasRenderingContext2D, { core, edge }: Palette): void {
  // The light ends 60 from its middle, so it has almost faded at the sides of the ellipse and
  // shows no hard edge there.
  const light = ctx.createRadialGradient(0, -18, 2, 0, -18, 60);
  light.addColorStop(0, `${core}38`);
  light.addColorStop(0.65, `${edge}22`);
  light.addColorStop(1, `${edge}00`);
  ctx.fillStyle = light;
  ctx.beginPath();
  ctx.ellipse(0, -23, 58, 82, 0, 0, FULL);
  ctx.fill();
}

/** `blur` is in pixels of the canvas, as shadows ignore its scale. */
function shine(ctx: CanvasRenderingContext2D, colour: string, blur: number): void {
  ctx.shadowColor = colour;
  ctx.shadowBlur = blur;
}

function arc(
  ctx: CanvasRenderingContext2D,
  y: number,
  radiusX: number,
  radiusY: number,
  from: number,
  length: number,
): void {
  ctx.beginPath();
  ctx.ellipse(0, y, radiusX, radiusY, 0, from, from + length);
  ctx.stroke();
}

function floorRings(
  ctx: CanvasRenderingContext2D,
  { core, edge }: Palette,
  t: number,
  scale: number,
  reduced: boolean,
  supporter: boolean,
): void {
  for (const ring of [0, 1]) {
    // Runs from 0 to 1, with the second ring lagging behind the first. Reduced motion needs its
    // own case, as time 0 alone would leave the rings at different phases.
    const pulse = reduced ? 0 : (sin(2.3 * t - 1.6 * ring) + 1) / 2;
    const colour = supporter && ring ? edge : core;
    ctx.strokeStyle = colour + (ring ? '82' : 'c0');
    ctx.lineWidth = ring ? 1.5 : 2;
    shine(ctx, colour, 11 * scale);
    // The inner ring's horizontal radius swells from 24 to 27 and the outer one's from 33 to 36.
    arc(ctx, ring ? 1 : -2, 24 + 9 * ring + 3 * pulse, 7 + 2 * ring + pulse, 0, FULL);
  }
  // Shadows apply to later drawing too, so without this the arcs and particles would get one as
  // well.
  ctx.shadowBlur = 0;
}

function supporterArcs(ctx: CanvasRenderingContext2D, t: number, scale: number): void {
  ctx.lineWidth = 1.7;
  shine(ctx, '#66e5ac', 5 * scale);
  // The arcs start a quarter turn apart and each spans 0.34 of a half turn, which leaves gaps
  // between them.
  for (let k = 0; k < 4; k++) {
    ctx.strokeStyle = k % 2 ? '#b5f8edb0' : '#378bd3cc';
    arc(ctx, -2, 37, 11, 0.75 * t + (k * PI) / 2, 0.34 * PI);
  }
  ctx.shadowBlur = 0;
}

function arcs(ctx: CanvasRenderingContext2D, { core, spark }: Palette, t: number): void {
  for (let k = 0; k < 3; k++) {
    ctx.strokeStyle = k ? `${core}8c` : `${spark}c0`;
    ctx.lineWidth = k ? 1 : 1.6;
    arc(ctx, -2, 28 + 5 * k, 9 + 2 * k, 0.65 * t + (k * FULL) / 3, 0.52 * PI);
  }
}

/** Side of a glow's picture, in widths of its sprite. */
const GLOW_SIDE = 2;
/**
 * Weak keys let a glow be freed together with its sprite.
 */
const glows = new WeakMap<HTMLImageElement, HTMLCanvasElement>();

/** The glow of a sprite, made once as its colour never changes. `blur` is in widths of the sprite. */
function glowOf(image: HTMLImageElement, colour: string, blur: number): HTMLCanvasElement {
  // The sprite alone is the key, so colour and blur count only on the first call; a sprite must be
  // used with one pair of them.
  let picture = glows.get(image);
  if (!picture) {
    const { width, height } = image;
    picture = paintGlow(GLOW_SIDE * width, colour, blur * width, (ctx) =>
      ctx.drawImage(image, -width / 2, -height / 2),
    );
    glows.set(image, picture);
  }
  return picture;
}

/** Draws a square picture rotated around its middle, on top of its glow. */
function turned(
  ctx: CanvasRenderingContext2D,
  image: HTMLImageElement,
  { x, y, size, alpha, rotation }: FeatherPose,
  glow?: HTMLCanvasElement,
): void {
  ctx.save();
  // Multiplies, so that an opacity set before still applies.
  ctx.globalAlpha *= alpha;
  ctx.translate(x, y);
  ctx.rotate(rotation);
  if (glow) {
    // The glow is stretched smoothly, while the sprite on top keeps hard pixels.
    ctx.imageSmoothingEnabled = true;
    const side = GLOW_SIDE * size;
    ctx.drawImage(glow, -side / 2, -side / 2, side, side);
  }
  ctx.imageSmoothingEnabled = false;
  ctx.drawImage(image, -size / 2, -size / 2, size, size);
  ctx.restore();
}

function motes(ctx: CanvasRenderingContext2D, id: string, { core }: Palette, t: number): void {
  const image = auraSprite(spritePath(id));
  if (!image) return;
  // Each palette other than the supporter's needs an entry in `ORBITS`, or this fails once its
  // sprite has loaded.
  const { speed, radius, rise, size, twist } = ORBITS[id]!;
  const count = id === 'violet' ? 9 : 8;
  // Makes the blur 7 world pixels at the orbit's base size: for size 17 it is about 0.41 widths.
  const glow = glowOf(image, core, 7 / size);
  for (let i = 0; i < count; i++) {
    const angle = (i * FULL) / count + t * speed;
    // Is 1 at the top of the orbit, where a mote is largest and most opaque, and 0 at the bottom.
    // An amber mote goes from size 13.6 at y 3 to 18.4 at y -91.
    const depth = (sin(angle) + 1) / 2;
    const pose = {
      x: cos(angle) * radius,
      y: -(44 + sin(angle) * rise),
      size: size * (0.8 + 0.28 * depth),
      alpha: 0.62 + 0.32 * depth,
      rotation: angle + twist,
    };
    turned(ctx, image, pose, glow);
  }
}

function particles(
  ctx: CanvasRenderingContext2D,
  id: string,
  { core, edge, spark }: Palette,
  t: number,
  scale: number,
  reduced: boolean,
): void {
  const drift = t * (id === 'violet' ? 0.6 : 0.85);
  for (let i = 0; i < (reduced ? 7 : 16); i++) {
    const angle = GOLDEN * i;
    const radius = 18 + 8 * (i % 4);
    // Particles climb and start again at the bottom after 76 pixels: at t = 2 the one with i = 3
    // is at (46 + 51) % 76 = 21. Reduced motion spreads them over five fixed heights.
    const rise = reduced ? 13 * (i % 5) : (23 * t + 17 * i) % 76;
    const x = cos(angle + drift) * radius;
    const y = -(12 + rise) + 3 * sin(2 * angle + t);
    const size = i % 5 ? 1.6 : 3;
    // Fades from 0.9 at the bottom towards 0.4 at the top.
    ctx.globalAlpha = reduced ? 0.7 : 0.4 + 0.5 * (1 - rise / 76);
    ctx.fillStyle = ctx.strokeStyle = i % 3 ? core : spark;
    // `petal` depends on this, as it adds to the current path; otherwise each stroke would draw
    // the earlier petals again.
    ctx.beginPath();
    if (id === 'amber') {
      ctx.moveTo(x, y - 2 * size);
      ctx.lineTo(x + size, y);
      ctx.lineTo(x, y + 2 * size);
      ctx.lineTo(x - size, y);
      ctx.fill();
    } else if (id === 'teal') {
      ctx.arc(x, y, size, 0, FULL);
      ctx.fill();
      // Only every fourth bubble gets an outer ring.
      if (i % 4) continue;
      ctx.strokeStyle = edge;
      ctx.lineWidth = 1;
      ctx.beginPath();
      ctx.arc(x, y, 2 * size, 0, FULL);
      ctx.stroke();
    } else petal(ctx, x, y, angle + drift, size, scale);
  }
  ctx.globalAlpha = 1;
}

function petal(ctx: CanvasRenderingContext2D, x: number, y: number, turn: number, size: number, scale: number): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(turn);
  // Keeps the line at least one canvas pixel wide when scaled down: at scale 0.5 it is 2 units.
  ctx.lineWidth = Math.max(1 / scale, 0.8);
  ctx.lineCap = 'round';
  ctx.moveTo(-size, size);
  ctx.quadraticCurveTo(1.4 * size, 0.2 * size, 0.35 * size, -1.8 * size);
  ctx.stroke();
  ctx.restore();
}

export interface FeatherPose {
  x: number;
  y: number;
  size: number;
  alpha: number;
  rotation: number;
}

/** One of ten feathers that rise in a spiral; `t` is in units of two seconds. */
export function supporterFeatherPose(i: number, t: number, reduced: boolean): FeatherPose {
  // The share of the climb done, with feathers a tenth apart. For i = 3 and t = 5 it is 0.9, so
  // that feather is at y -90.9 and nearly invisible; opacity reaches zero as the climb ends, which
  // hides the jump back down.
  const phase = (i / 10 + 0.12 * t) % 1;
  const angle = GOLDEN * i + 0.55 * t;
  return {
    x: cos(angle) * (22 + 12 * phase),
    y: -9 - 91 * phase,
    size: 16 - 6 * phase,
    alpha: 0.82 * (1 - phase) ** 1.3,
    rotation: angle + PI / 4 + (reduced ? 0 : 0.16 * sin(2.2 * t + 1.7 * i)),
  };
}

/** One of eight feathers that float up among the others. */
export function supporterFloatingFeatherPose(i: number, t: number, reduced: boolean): FeatherPose {
  // A climb takes about 8.7 units of `t`. Opacity rises from 0.18 to 0.68 halfway and falls again,
  // so the return to the bottom is faint.
  const phase = (0.237 * i + 0.115 * t) % 1;
  return {
    x: 32 * sin(8.17 * i) + 5 * sin(1.15 * t + 2.1 * i),
    y: -8 - 100 * phase,
    size: 7 + 2 * (i % 3),
    alpha: reduced ? 0.45 : 0.18 + 0.5 * sin(PI * phase),
    rotation: -0.5 + 0.35 * sin(0.9 * t + 1.8 * i),
  };
}

function feathers(ctx: CanvasRenderingContext2D, t: number, reduced: boolean): void {
  const image = auraSprite(spritePath(SUPPORTER));
  if (!image) return;
  // As the blur is a share of the width, it shrinks with a feather: 4 pixels at size 13.
  const glow = glowOf(image, '#58e5d6', 4 / 13);
  for (let i = 0; i < 10; i++) turned(ctx, image, supporterFeatherPose(i, t, reduced), glow);
  // These are drawn last, over the spiral, and have no glow.
  for (let i = 0; i < 8; i++) turned(ctx, image, supporterFloatingFeatherPose(i, t, reduced));
}
