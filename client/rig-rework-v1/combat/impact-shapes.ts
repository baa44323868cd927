/*
 * Picks a look for the weapon type of a confirmed hit and draws it on a canvas as it widens and
 * fades over 230 ms. The look comes from lookup tables that set the number of strokes, the size,
 * the colour and the kind of shape. A brief star goes down first, then a broken arc, then the
 * strokes, so later shapes lie over earlier ones. Nothing is stored between frames: the caller's
 * `age` alone decides how far the effect has run.
 */
import type { BaseWeapon } from '../../../shared/items/held-things.ts';
import { own } from '../../../shared/kit/own.ts';
import { EXPANSION_MOTION_FAMILIES } from '../equipment/expansion-motion.ts';
import type { MotionFamily } from '../equipment/expansion-motion.ts';
import type { AttackAura } from './attack-aura.ts';
import type { ConfirmedHit } from '../policy.ts';

/** The impact of a hit as simple shapes, depending on the weapon. */

export interface ImpactProfile {
  rays: number;
  size: number;
  colour: string;
  shape: 'spark' | 'splinter' | 'ring' | 'cut' | 'burst' | 'slash';
}

const profile = (rays: number, size: number, colour: string, shape: ImpactProfile['shape']): ImpactProfile => ({
  rays,
  size,
  colour,
  shape,
});

// prettier-ignore
export const IMPACT_PROFILES: Readonly<Record<BaseWeapon, ImpactProfile>> = {
  crowbar:           profile(5, 17, '#dfc58f', 'spark'),
  reinforcedCrowbar: profile(7, 23, '#f5d5a0', 'spark'),
  nailedBat:         profile(8, 20, '#d8b183', 'splinter'),
  restoredBaton:     profile(4, 13, '#b9d1db', 'ring'),
  kitchenKnife:      profile(3, 16, '#d9e9dd', 'cut'),
  surgicalKnife:     profile(2, 12, '#d3f8f5', 'cut'),
  restoredPistol:    profile(6, 15, '#ffc17d', 'burst'),
  khomFaek:          profile(5, 22, '#e3ba83', 'splinter'),
  sakuraKatana:      profile(3, 28, '#ceefff', 'slash'),
};

/**
 * Looked up before the base weapons. The pistols share one profile object with `restoredPistol`,
 * so a change there alters them too.
 */
const SHOTS: Readonly<Record<string, ImpactProfile>> = {
  'gear-terminalPistol': IMPACT_PROFILES.restoredPistol,
  'weapon-terminalCompact': IMPACT_PROFILES.restoredPistol,
  'weapon-civicServicePistol': IMPACT_PROFILES.restoredPistol,
  'gear-factoryRifle': profile(8, 19, '#ffd399', 'burst'),
  'gear-canalCrossbow': profile(3, 12, '#d9e9dd', 'cut'),
};

/** The other weapons of the outer districts have the impact of a base weapon that is swung similarly. */
const STRUCK_LIKE: Readonly<Partial<Record<MotionFamily, BaseWeapon>>> = {
  heavy: 'reinforcedCrowbar',
  heavyBlade: 'sakuraKatana',
  spear: 'kitchenKnife',
  pole: 'nailedBat',
  glaive: 'sakuraKatana',
  shortBlade: 'surgicalKnife',
  club: 'restoredBaton',
  hook: 'crowbar',
  knuckle: 'khomFaek',
};

/**
 * A type without an entry of its own goes through its motion family: the family `spear` leads to
 * `kitchenKnife`, and so to three cuts. Where no table matches, the result is undefined and the
 * painter draws nothing.
 */
export const impactProfile = (type: string | undefined): ImpactProfile | undefined =>
  own(SHOTS, type) ??
  own(IMPACT_PROFILES, type) ??
  own(IMPACT_PROFILES, own(STRUCK_LIKE, own(EXPANSION_MOTION_FAMILIES, type)));

const SHAPE_MS = 230;
const STAR_MS = 95;

export function paintWeaponImpact(
  ctx: CanvasRenderingContext2D,
  hit: ConfirmedHit,
  x: number,
  y: number,
  z: number,
  age: number,
  aura: AttackAura,
): void {
  const look = impactProfile(hit.weaponType);
  if (!look || age < 0 || age > SHAPE_MS) return;
  const { rays, size, shape } = look;
  // At level 0 the weapon keeps its own colour.
  const colour = aura.level ? aura.colour : look.colour;
  const t = age / SHAPE_MS;
  // Grows steadily from 0.45 to 1.3 times the size: a `crowbar` of 17 at zoom 1 goes from 7.65 to
  // 22.1 pixels.
  const r = (0.45 + 0.85 * t) * size * z;
  ctx.save();
  if (age < STAR_MS) paintStar(ctx, hit.impactDirection, shape, x, y, z, 1 - age / STAR_MS, colour);
  ctx.strokeStyle = colour;
  ctx.lineWidth = 2 * z;
  // Set outright, not multiplied, so an alpha that the caller had set doesn't carry over to these
  // strokes.
  ctx.globalAlpha = (1 - t) ** 2 * 0.45;
  // The arc leaves a gap of 0.3π on its right side.
  ring(ctx, x, y, 1.05 * r, 0.65 * r, 0.15 * Math.PI, 1.85 * Math.PI);
  ctx.globalAlpha = (1 - t) * 0.9;
  ctx.lineWidth = (3.5 - 2.5 * t) * z;
  if (shape === 'ring' || shape === 'burst') ring(ctx, x, y, r, (shape === 'ring' ? 0.45 : 0.65) * r, 0, 2 * Math.PI);
  for (let j = 0; j < rays; j++) {
    ctx.beginPath();
    if (shape === 'slash' || shape === 'cut') {
      const a = -0.75 + 0.12 * j;
      // Cuts lie side by side, 3 pixels apart at zoom 1: three strokes sit at -3, 0 and 3, two at
      // -3 and 0.
      const [dx, dy, low] = [Math.cos(a) * r, Math.sin(a) * r, (j - 1) * 3 * z];
      ctx.moveTo(x - dx, y - dy + low);
      ctx.quadraticCurveTo(x + 3 * z, y + low, x + dx, y + dy + low);
      ctx.stroke();
      continue;
    }
    const a = (j * 2 * Math.PI) / rays;
    const [dx, dy] = [Math.cos(a) * r, Math.sin(a) * r];
    // Rays start at 35% of the radius, which keeps the middle open for the star.
    ctx.moveTo(x + 0.35 * dx, y + 0.35 * dy);
    ctx.lineTo(x + dx, y + dy);
    ctx.stroke();
    if (shape !== 'splinter') continue;
    // Chips at the tips keep the weapon's colour even when an aura tints the rays.
    ctx.fillStyle = look.colour;
    ctx.fillRect(x + dx, y + dy, 2 * z, 3 * z);
  }
  ctx.restore();
}

function ring(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  rx: number,
  ry: number,
  from: number,
  to: number,
): void {
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, 0, from, to);
  ctx.stroke();
}

/** A bright star with a pale centre, stretched along a slash. */
function paintStar(
  ctx: CanvasRenderingContext2D,
  direction: number,
  shape: ImpactProfile['shape'],
  x: number,
  y: number,
  z: number,
  fresh: number,
  colour: string,
): void {
  const points = shape === 'slash' || shape === 'cut' ? 4 : 7;
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(direction);
  // Scaled after the rotation, so the stretch follows the direction of the hit and not the
  // screen's axes.
  if (shape === 'slash') ctx.scale(1.5, 0.55);
  ctx.globalAlpha = fresh * 0.95;
  // As `fresh` falls from 1 to 0, the outer star shrinks from 17 to 10 pixels at zoom 1 and the
  // pale one from 10 to 5. The pale one comes second to stay on top.
  for (const [size, fill] of [
    [(10 + 7 * fresh) * z, colour],
    [(5 + 5 * fresh) * z, '#fff5df'],
  ] as const) {
    ctx.fillStyle = fill;
    ctx.beginPath();
    for (let j = 0; j < 2 * points; j++) {
      // Tips and notches alternate, so four points take eight corners, 45 degrees apart.
      const far = j % 2 ? 0.32 * size : size;
      ctx.lineTo(Math.cos((j * Math.PI) / points) * far, Math.sin((j * Math.PI) / points) * far);
    }
    ctx.fill();
  }
  ctx.restore();
}
