/*
 * Paints a pulsing ring on the floor, bright arcs that run along it, rising grains of dust and
 * swaying wisps of light. Everything is computed from the time alone, so no state is carried from
 * frame to frame except the one kept picture of a grain's glow. `drawCreatorAura` moves and scales
 * the canvas first, so the other functions work in unscaled units around the middle of the ring.
 * Reduced motion freezes the time at 0 and swaps the waves that would still shift things for fixed
 * values.
 */
import type { Point } from '../../../shared/types/world.ts';
import { paintGlow } from './glow.ts';

/** The aura of content creators: a ring of light with wisps and gold dust. */

const RADIUS = 31;
const FLATNESS = 5;
const { PI, sin, cos } = Math;
const FULL = 2 * PI;

export function drawCreatorAura(
  ctx: CanvasRenderingContext2D,
  { x, y }: Point,
  zoom: number,
  time: number,
  reduced = false,
): void {
  const t = reduced ? 0 : time / 1000;
  ctx.save();
  ctx.translate(x, y + 2 * zoom);
  ctx.scale(zoom, zoom);
  // Between 0.965 and 1.035, so the ring's radius of 31 moves between about 29.9 and 32.1.
  const pulse = reduced ? 1 : 1 + 0.035 * sin(2.2 * t);
  floorRing(ctx, zoom, RADIUS * pulse, FLATNESS * pulse);
  // The inner save keeps 'screen' to the highlights and the dust; the wisps are blended normally.
  ctx.save();
  ctx.globalCompositeOperation = 'screen';
  ctx.lineCap = 'round';
  highlights(ctx, t, RADIUS * pulse, FLATNESS * pulse);
  sparkles(ctx, t, reduced);
  ctx.restore();
  // The whole of layer 0 is painted before layer 1, which therefore lies on top.
  for (const layer of [0, 1]) for (let i = 0; i < WISPS.length; i++) wisp(ctx, i, layer, t, reduced);
  ctx.restore();
}

function floorRing(ctx: CanvasRenderingContext2D, zoom: number, radiusX: number, radiusY: number): void {
  const light = ctx.createRadialGradient(0, 0, 4, 0, 0, RADIUS);
  light.addColorStop(0, '#52bfc400');
  light.addColorStop(0.72, '#52bfc40b');
  light.addColorStop(1, '#79d5c600');
  ctx.fillStyle = light;
  ctx.beginPath();
  ctx.ellipse(0, 0, radiusX, radiusY, 0, 0, FULL);
  ctx.fill();
  ctx.strokeStyle = '#173e48b8';
  ctx.lineWidth = 4;
  ctx.stroke();
  ctx.shadowColor = '#66d8c6';
  // Shadow blur ignores the transform, so the zoom has to be multiplied in by hand.
  ctx.shadowBlur = 3 * zoom;
  ctx.strokeStyle = '#65d9d4dd';
  ctx.lineWidth = 1.8;
  ctx.stroke();
  // Without this the thin inner ring and everything drawn later would be blurred too.
  ctx.shadowBlur = 0;
  ctx.strokeStyle = '#b8e6a788';
  ctx.lineWidth = 0.7;
  ctx.beginPath();
  ctx.ellipse(0, 0, radiusX - 2, radiusY - 1, 0, 0, FULL);
  ctx.stroke();
}

/** Line widths and alphas that make up the glow along an arc, widest first. */
const SHINE = [
  [9, '0a'],
  [6, '12'],
  [3.5, '1c'],
] as const;

function highlights(ctx: CanvasRenderingContext2D, t: number, radiusX: number, radiusY: number): void {
  for (let i = 0; i < 3; i++) {
    // The three arcs start a third of a turn apart and need about 11.4 seconds for a round.
    const from = 0.55 * t + (i * FULL) / 3;
    const [line, light] = i === 1 ? ['#efffffcc', '#81f3e7'] : ['#ffe6a5cc', '#efd88d'];
    ctx.beginPath();
    ctx.ellipse(0, 0, radiusX, radiusY, 0, from, from + 0.46);
    // The same path is stroked again and again, so the light adds up towards its middle without
    // any shadow. The alpha is glued to the colour: '#81f3e7' and '0a' give '#81f3e70a'.
    for (const [width, alpha] of SHINE) {
      ctx.lineWidth = width;
      ctx.strokeStyle = light + alpha;
      ctx.stroke();
    }
    ctx.lineWidth = 1.25;
    ctx.strokeStyle = line;
    ctx.stroke();
  }
}

const DUST = [3.8, 2.3, 3.1, 2, 4.4, 2.7, 3.5];
/** A grain is a star with two small ones beside it: x, y and radius, in sizes of the grain. */
const CLUSTER = [
  [0, 0, 1],
  [-0.95, -0.8, 0.4],
  [0.9, 0.65, 0.3],
] as const;

function sparkles(ctx: CanvasRenderingContext2D, t: number, reduced: boolean): void {
  ctx.imageSmoothingEnabled = true;
  DUST.forEach((grain, i) => {
    // Runs from 0 to 1 in 6.25 seconds; the grains are spread evenly over that range, so they do
    // not rise together.
    const phase = (0.16 * t + i / DUST.length) % 1;
    const angle = 2.399 * i + 0.28 * t;
    const twinkle = reduced ? 1 : 0.65 + 0.35 * sin(t * (3.2 + 0.37 * i) + 1.9 * i);
    const size = grain * (0.85 + 0.15 * twinkle);
    const x = cos(angle) * (16 + 10 * phase);
    const y = -4 - 40 * phase;
    // The sine is 0 at both ends, which hides the jump from the top back to the ring. Reduced
    // motion needs a fixed value, as grain 0 would stand still at phase 0 and be invisible.
    ctx.globalAlpha = reduced ? 0.5 : sin(PI * phase) * (0.45 + 0.4 * twinkle);
    const glow = GLOW.reach * size;
    ctx.drawImage(dustGlow(), x - glow, y - glow, 2 * glow, 2 * glow);
    ctx.fillStyle = i % 2 ? '#ffe6a5' : '#fff4cc';
    ctx.beginPath();
    cluster(ctx, x, y, size);
    ctx.fill();
  });
  ctx.globalAlpha = 1;
}

/**
 * Only adds to the current path, so the three stars cost one fill. The caller begins the path and
 * fills it.
 */
function cluster(ctx: CanvasRenderingContext2D, x: number, y: number, size: number): void {
  for (const [dx, dy, radius] of CLUSTER) star(ctx, x + dx * size, y + dy * size, radius * size);
}

/** The glow of a grain: radius and blur in sizes of the grain, and the pixels per size in its picture. */
const GLOW = { reach: 3, blur: 1, pixels: 12 };
let glowOfDust: HTMLCanvasElement | undefined;

/**
 * Painted at the first call and then shared by all grains: 2 * 3 * 12 = 72 pixels wide, around a
 * star with a radius of 12. Drawn 6 * size wide, its star has just the radius of the grain.
 */
const dustGlow = (): HTMLCanvasElement =>
  (glowOfDust ??= paintGlow(2 * GLOW.reach * GLOW.pixels, '#ffe6a5', GLOW.blur * GLOW.pixels, (ctx) => {
    // The origin is right here: `paintGlow` moves the shape half a side to the left of the canvas,
    // and the shadow offset of one side brings its glow to the middle.
    cluster(ctx, 0, 0, GLOW.pixels);
    ctx.fill();
  }));

function star(ctx: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  const tall = 1.45 * radius;
  const waist = 0.17 * radius;
  // Four curves bent in towards the centre make the points; ending where it began, the star closes
  // itself.
  ctx.moveTo(x, y - tall);
  ctx.quadraticCurveTo(x + waist, y - waist, x + radius, y);
  ctx.quadraticCurveTo(x + waist, y + waist, x, y + tall);
  ctx.quadraticCurveTo(x - waist, y + waist, x - radius, y);
  ctx.quadraticCurveTo(x - waist, y - waist, x, y - tall);
}

/** The wisps' distance from the middle, a little inside the ring, and the height of each. */
const WISP_RADIUS = 29;
const WISPS = [42, 66, 51, 76, 86, 94, 83, 73, 52, 67, 41];

type Stops = readonly [foot: string, middle: string, at: number, tip: string];

function colours(i: number, layer: number): Stops {
  if (!layer)
    return i % 2 ? ['#98ce7552', '#98ce752b', 0.55, '#5ab8de00'] : ['#5ab8de59', '#5ab8de2b', 0.55, '#5ab8de00'];
  // Tested before odd and even, so wisp 3 is gold although it is odd.
  if (i % 3 === 0) return ['#e9cc8878', '#efd79b39', 0.5, '#60c7e800'];
  return i % 2 ? ['#58bce478', '#60c7e849', 0.5, '#60c7e800'] : ['#9cdb7578', '#a7e18449', 0.5, '#60c7e800'];
}

/** A leaf-shaped light that stands on the ring and sways. */
function wisp(ctx: CanvasRenderingContext2D, i: number, layer: number, t: number, reduced: boolean): void {
  // Gives each wisp its own rhythm that stays the same in every frame, which a random number would
  // not.
  const seed = 1.73 * i + 0.9 * layer;
  // A time of 0 is not enough to hold the wisps still, as sin(seed) would still bend them.
  const moving = reduced ? 0 : 1;
  const angle = (i * FULL) / WISPS.length + 0.14 * sin(seed) + moving * (0.42 * t + 0.09 * sin(0.7 * t + seed));
  const x = WISP_RADIUS * cos(angle);
  const y = 4 * sin(angle);
  const height = WISPS[i]! * 0.5 * (1 + moving * 0.09 * sin(1.35 * t + seed));
  const width = 0.45 * (i % 3 ? 10 : 15);
  // The first wave is the same for all wisps, like a common breeze; the second differs by seed.
  const wind = moving * (3 * sin(0.85 * t) + 1.6 * sin(1.4 * t + seed));
  const curl = moving * 2 * sin(1.8 * t + seed);
  const tip = x + wind + curl + 0.16 * x - 3 * sin(angle);

  const [foot, middle, at, end] = colours(i, layer);
  const light = ctx.createLinearGradient(x, y, tip, y - height);
  light.addColorStop(0, foot);
  light.addColorStop(at, middle);
  light.addColorStop(1, end);
  ctx.fillStyle = light;
  ctx.beginPath();
  ctx.moveTo(x - width / 2, y);
  // Up the left edge to the tip; the next curve comes down the right edge, and filling closes the
  // foot.
  ctx.bezierCurveTo(
    x - 0.7 * width - 3 + 0.25 * wind,
    y - 0.3 * height,
    tip - 0.45 * width + curl,
    y - 0.78 * height,
    tip,
    y - height,
  );
  ctx.bezierCurveTo(
    tip + 0.35 * width + curl,
    y - 0.72 * height,
    x + 0.6 * width + 3 + 0.4 * wind,
    y - 0.32 * height,
    x + width / 2,
    y,
  );
  ctx.fill();
}
