import type { BaseWeapon } from '../../shared/items/held-things.ts';
import { own } from '../../shared/kit/own.ts';
import type { Actor } from '../../shared/types/actors.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import type { Picture } from '../renderer/surface.ts';

/** How a base weapon is swung. Times are fractions of the attack's duration, lengths of the fighter's height. */
export interface WeaponMotion {
  family: string;
  /** When the strike begins, and when it hits. */
  windup: number;
  impact: number;
  reach: number;
  lean: number;
  lift: number;
}

const motion = (
  family: string,
  windup: number,
  impact: number,
  reach: number,
  lean: number,
  lift: number,
): WeaponMotion => Object.freeze({ family, windup, impact, reach, lean, lift });

// prettier-ignore
export const WEAPON_MOTIONS = Object.freeze<Record<BaseWeapon, WeaponMotion>>({
  crowbar:           motion('hook',        0.34, 0.48,  0.075,  0.035, 0.018),
  reinforcedCrowbar: motion('hook',        0.38, 0.54,  0.085,  0.045, 0.023),
  nailedBat:         motion('heavy-sweep', 0.42, 0.58,  0.11,   0.065, 0.035),
  restoredBaton:     motion('snap',        0.22, 0.38,  0.055,  0.025, 0.008),
  kitchenKnife:      motion('short-slash', 0.25, 0.43,  0.08,   0.04,  0.014),
  surgicalKnife:     motion('thrust',      0.18, 0.34,  0.12,   0.018, 0),
  khomFaek:          motion('wood-sweep',  0.30, 0.47,  0.095,  0.052, 0.02),
  restoredPistol:    motion('recoil',      0.12, 0.22, -0.035, -0.016, 0),
  sakuraKatana:      motion('long-slash',  0.35, 0.51,  0.105,  0.055, 0.018),
});

const unit = (value: number): number => Math.min(1, Math.max(0, value));

const smooth = (value: number): number => {
  const t = unit(value);
  return t * t * (3 - 2 * t);
};

/** Progress of an attack from 0 to 1; undefined without one. */
export function attackProgress({ action }: Pick<Actor, 'action'>, now: number): number | undefined {
  if (action?.type !== 'attack') return undefined;
  const { at, until = at } = action;
  return now >= at && now < until ? unit((now - at) / Math.max(1, until - at)) : undefined;
}

const LAST_PHASE = 0.999999;

/** Progress of the drawn clip: slow during the wind-up, fast during the strike. */
export function attackFramePhase(type: string | undefined, progress: number): number {
  const row = own(WEAPON_MOTIONS, type);
  if (!row) return progress;
  const { windup, impact } = row;
  if (progress < windup) return 0.3 * smooth(progress / windup);
  if (progress < impact) return 0.3 + 0.32 * smooth((progress - windup) / (impact - windup));
  return Math.min(LAST_PHASE, 0.62 + 0.38 * smooth((progress - impact) / (1 - impact)));
}

/** The frame in which the arm is stretched out, by direction. */
const STRETCHED: Readonly<Record<string, number>> = {
  south: 5,
  'south-east': 4,
  east: 4,
  'north-east': 2,
  north: 5,
  'north-west': 2,
  west: 3,
  'south-west': 3,
};

const BATON = [0, 1, 2, 4, 5, 6, 7, 7];

/** The frames to show for two quick weapons, which skip some of the eight that all weapons share. */
function quickFrames(type: string | undefined, direction: string): readonly number[] | undefined {
  if (type === 'restoredBaton') return BATON;
  const stretched = type === 'surgicalKnife' ? own(STRETCHED, direction) : undefined;
  return stretched === undefined ? undefined : [0, 0, stretched, stretched, stretched, 6, 7, 7];
}

export function attackFrameIndex(type: string | undefined, direction: string, progress = 0, count = 8): number {
  const index = Math.min(count - 1, Math.floor(attackFramePhase(type, progress) * count));
  const quick = count === 8 ? quickFrames(type, direction) : undefined;
  return quick?.[index] ?? index;
}

const DIAGONAL = Math.SQRT1_2;

const VECTORS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  south: [0, 1],
  'south-east': [DIAGONAL, DIAGONAL],
  east: [1, 0],
  'north-east': [DIAGONAL, -DIAGONAL],
  north: [0, -1],
  'north-west': [-DIAGONAL, -DIAGONAL],
  west: [-1, 0],
  'south-west': [-DIAGONAL, DIAGONAL],
};

const STRAIGHT = new Set(['snap', 'thrust', 'recoil']);

/** In fractions of the fighter's height. */
export interface Displacement {
  x: number;
  y: number;
  lean: number;
}

const STILL = Object.freeze<Displacement>({ x: 0, y: 0, lean: 0 });

/** How far the upper body is moved during a swing: back, then forwards and across, then home. */
export function attackDisplacement(
  type: string | undefined,
  direction: string,
  progress: number | undefined,
): Readonly<Displacement> {
  const row = own(WEAPON_MOTIONS, type);
  const vector = own(VECTORS, direction);
  if (!row || !vector || progress === undefined || progress <= 0 || progress >= 1) return STILL;
  const { family, windup, impact, reach, lean, lift } = row;
  const [vx, vy] = vector;
  const back = progress < windup ? Math.sin((Math.PI * progress) / windup) : 0;
  const recovering = progress > impact;
  const strike = recovering
    ? 1 - smooth((progress - impact) / (1 - impact))
    : smooth((progress - windup) / (impact - windup));
  const amount = reach * (strike - 0.28 * back);
  const across = STRAIGHT.has(family) ? 0 : reach * 0.55 * Math.sin(Math.PI * strike) * (progress < impact ? -1 : 1);
  return {
    x: vx * amount - vy * across,
    y: (vy * amount + vx * across) * 0.45 - lift * back,
    lean: lean * (strike - 0.5 * back) * (vx || -0.5 * vy),
  };
}

export interface AttackFrame {
  /** The feet on screen. */
  x: number;
  y: number;
  /** The body's height on screen, and screen pixels per pixel of the frame. */
  height: number;
  scale: number;
  /** The feet in the frame. */
  pivot: readonly [x: number, y: number];
  direction: string;
  type: string | undefined;
  progress: number | undefined;
}

const STEPS = 32;
const MARGIN = 48;
const BAND = 2;
/** Height of the hips, as a fraction of the body's. Everything above them moves by the full amount. */
const HIPS = 0.52;
const MOST_BENT = 64;

/** Recently bent frames, least recent first. */
const bent = new Map<string, HTMLCanvasElement>();
const numbers = new WeakMap<Picture, number>();
let pictures = 0;

function numberOf(image: Picture): number {
  let number = numbers.get(image);
  if (!number) numbers.set(image, (number = ++pictures));
  return number;
}

/** Draws a figure during a swing. The feet stay in place, and everything above the hips moves as one. */
export function paintWeaponAttack(ctx: CanvasRenderingContext2D, image: Picture, frame: AttackFrame): void {
  const { x, y, height, scale, pivot, direction, type, progress } = frame;
  const [px, py] = pivot;
  if (progress === undefined || !own(WEAPON_MOTIONS, type)) {
    ctx.drawImage(image, x - px * scale, y - py * scale, image.width * scale, image.height * scale);
    return;
  }
  const step = Math.round(STEPS * unit(progress));
  const body = height / scale;
  const key = `${numberOf(image)}|${type}|${direction}|${step}|${body}|${px}|${py}`;
  const canvas = bent.get(key) ?? bend(image, attackDisplacement(type, direction, step / STEPS), body, py);
  bent.delete(key);
  bent.set(key, canvas);
  trimOldest(bent, MOST_BENT);
  const [left, top] = [x - (px + MARGIN) * scale, y - (py + MARGIN) * scale];
  ctx.drawImage(canvas, left, top, canvas.width * scale, canvas.height * scale);
}

function bend(image: Picture, { x, y, lean }: Displacement, body: number, feet: number): HTMLCanvasElement {
  const { width, height } = image;
  const { canvas, ctx } = makeDrawing(width + 2 * MARGIN, height + 2 * MARGIN);
  // Bands that move apart are drawn slightly taller to leave no gaps.
  const stretch = (Math.abs(y) * BAND) / HIPS;
  for (let row = 0; row < height; row += BAND) {
    const share = unit((feet - row) / (HIPS * body));
    const rows = Math.min(BAND, height - row);
    const left = MARGIN + body * (x * share + lean * share * share);
    ctx.drawImage(image, 0, row, width, rows, left, MARGIN + row + body * y * share, width, rows + stretch);
  }
  return canvas;
}
