/*
 * Turns a boss's attack into lines and particles on the map and draws them. `expansionEnemyEffect`
 * checks the action and builds the effect as plain data in tiles, without a canvas;
 * `drawExpansionEnemyEffect` projects that data and can draw just the half behind or in front of
 * the boss. `BOSS_BLOWS` computes an effect once in `behind` and reuses it in `front`, so `behind`
 * must run first for each character. Shapes depend on the attack's progress and on fixed formulas,
 * not on chance, so particles don't jump between frames.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../../shared/districts/expansion-release.ts';
import { EXPANSION_ENEMY_MOTION_DESIGNS } from '../../../shared/enemies/expansion-enemy-motion-design.ts';
import { own } from '../../../shared/kit/own.ts';
import { blocked } from '../../../shared/world/world.ts';
import { CHARACTER_HEIGHT } from '../../renderer/character-size.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { Camera, CharacterView, Point } from '../../renderer/surface.ts';

/** Visual effects of bosses' attacks, such as sparks and dust. They end at walls and cause no damage. */

interface EffectPoint extends Point {
  /** Tiles from the boss. */
  distance: number;
  /** Height above the ground, relative to the boss's height. */
  raised?: number;
}

/**
 * Unlike points of a line, particles must state their height; there is no default for them.
 */
interface Particle extends EffectPoint {
  raised: number;
  /** In pixels. */
  size: number;
  kind: 'metal' | 'spray' | 'dust';
}

/**
 * The width is in pixels before zoom.
 */
interface Line {
  points: EffectPoint[];
  width: number;
}

export interface EnemyEffect {
  id: string;
  effect: string;
  radius: number;
  /** Progress of the attack, from 0 to 1. */
  phase: number;
  alpha: number;
  palette: readonly [line: string, other: string];
  points: Particle[];
  lines: Line[];
  origin: Point;
  damageEvents: 0;
}

/**
 * The keys are the same as in `SHAPES`. A new effect needs an entry in both, because the palette
 * is looked up without a fallback.
 */
const PALETTES: Readonly<Record<string, EnemyEffect['palette']>> = {
  chain: ['#c6bba1', '#746b56'],
  leap: ['#c4ae86', '#695746'],
  rush: ['#bfaa8a', '#715948'],
  scrap: ['#ced4d1', '#765842'],
  sonic: ['#b6d7d8', '#729aab'],
  debris: ['#b59b7c', '#705b47'],
  mud: ['#968656', '#5c5836'],
  chemical: ['#afc974', '#71854d'],
  shield: ['#d4c6a0', '#907556'],
  rail: ['#ecd38d', '#9d88ba'],
};

/** Half the angle of enemies' attacks. */
const CONE = Math.acos(0.45);
/**
 * Longest distance, in tiles, between two checks for a wall.
 */
const STEP = 0.15;
const ARC_POINTS = 15;

/**
 * Returns a point in front of the boss: `share` is the distance relative to the attack's range, `turn` the angle in
 * radians. Walls limit it.
 */
type Aim = (share: number, turn: number) => EffectPoint;

const count = <T>(length: number, make: (i: number) => T): T[] => Array.from({ length }, (_, i) => make(i));

/**
 * Spreads 15 points evenly over the whole cone: point 0 is at -CONE, point 7 straight ahead and
 * point 14 at +CONE.
 */
const arc = (aim: Aim, share: number, width: number): Line => ({
  width,
  points: count(ARC_POINTS, (i) => aim(share, -CONE + (i * CONE) / 7)),
});

/**
 * Scatters grains by their index: five distances from 0.35 to 0.87 of the range, and angles from a
 * sine that stay within 90% of the cone.
 */
const dust = (aim: Aim, many: boolean, raised: (i: number) => number): Particle[] =>
  count(many ? 16 : 9, (i) => ({
    ...aim(0.35 + ((i % 5) / 5) * 0.65, Math.sin(2.4 * i) * CONE * 0.9),
    size: 2 + (i % 3),
    raised: raised(i),
    kind: 'dust',
  }));

const LOW = (): number => 0.015;
/**
 * Thrown things sink with distance, from 0.62 of the boss's height at its body to 0.12 at full
 * range.
 */
const fall = (share: number): number => 0.5 * (1 - share) + 0.12;

type Shape = Partial<Pick<EnemyEffect, 'lines' | 'points'>>;

/**
 * Each shape works in shares of the range and leaves walls to `aim`. Only sonic and rail use the
 * phase; the others stand still and fade.
 */
const SHAPES: Readonly<Record<string, (aim: Aim, phase: number) => Shape>> = {
  // The waves move outwards by 0.15 of the range, the first from 0.3 to 0.45. The outermost is
  // already at the limit and stays there.
  sonic: (aim, phase) => ({ lines: [0.3, 0.65, 1].map((share) => arc(aim, Math.min(1, share + 0.15 * phase), 2)) }),
  rail: (aim, phase) => ({
    lines: [
      arc(aim, 0.65 + 0.1 * phase, 2),
      arc(aim, 1, 2),
      ...count(7, (i) => {
        // Seven rays, evenly spread from -0.8 to 0.8 radians.
        const turn = (i / 6) * 1.6 - 0.8;
        return { width: 1, points: [aim(0.2, turn), aim(0.9, turn)] };
      }),
    ],
  }),
  // Five links close together at the chain's end, from 0.85 to 1 of the range and at most 0.12
  // radians off its line.
  chain: (aim) => ({
    points: count(5, (i) => ({
      ...aim(0.85 + (i * 0.15) / 4, (i - 2) * 0.06),
      size: 2,
      raised: 0.18,
      kind: 'metal',
    })),
  }),
  // A narrow jet, at most 0.22 radians to each side. Distance and height use the same remainder,
  // so farther drops are lower: from 0.5 down to 0.23 of the boss's height.
  chemical: (aim) => ({
    points: count(20, (i) => ({
      ...aim(0.1 + ((i % 7) / 7) * 0.9, Math.sin(2.4 * i) * 0.22),
      size: 2 + (i % 3),
      raised: 0.5 - (i % 7) * 0.045,
      kind: 'spray',
    })),
  }),
  scrap: (aim) => ({
    lines: [
      {
        width: 1,
        points: count(8, (i) => {
          const share = 0.15 + (i * 0.85) / 7;
          return { ...aim(share, 0), raised: fall(share) };
        }),
      },
    ],
    points: count(4, (i) => {
      // The largest piece flies at the front, at full range; each one behind it is 0.12 nearer and
      // a pixel smaller. They use the same fall as the line and so keep close to it.
      const share = 1 - 0.12 * i;
      return { ...aim(share, (i - 1.5) * 0.07), size: 5 - i, raised: fall(share), kind: 'metal' };
    }),
  }),
  debris: (aim) => ({ points: dust(aim, true, (i) => 0.06 + (i % 3) * 0.035) }),
  mud: (aim) => ({ lines: [arc(aim, 0.95, 3)], points: dust(aim, true, LOW) }),
  shield: (aim) => ({ lines: [arc(aim, 0.8, 2)], points: dust(aim, false, LOW) }),
  leap: (aim) => ({ points: dust(aim, false, LOW) }),
  rush: (aim) => ({ points: dust(aim, false, LOW) }),
};

interface EffectOptions {
  enabled?: boolean;
  position?: Point;
  isBlocked?: (x: number, y: number, mapId?: string) => boolean;
}

/** The effect of a boss's attack, from the hit to the end of the action; nothing for others. */
export function expansionEnemyEffect(
  entity: CharacterView,
  now: number,
  { enabled = EXPANSION_RUNTIME_ENABLED, position = entity, isBlocked = () => false }: EffectOptions = {},
): EnemyEffect | undefined {
  const { skinId = '', action, dead, hp = 0, mapId } = entity;
  // Missing health counts as 0, and the negated comparison also turns away NaN.
  if (!enabled || !skinId.startsWith('boss-') || dead || !(hp > 0) || action?.type !== 'attack') return undefined;
  const design = own(EXPANSION_ENEMY_MOTION_DESIGNS, skinId);
  // Comparisons with NaN are false, so an action without these times fails the check of `strikes`
  // below.
  const { at, strikeAt = NaN, until = NaN } = action;
  // The direction of the attack wins over that of the body. Testing for a finite number keeps 0,
  // which is a valid angle.
  const facing = [action.facing, entity.facing].find(Number.isFinite);
  const { x, y } = position;
  const strikes = at <= strikeAt && strikeAt <= now && now < until;
  // The sum is finite only if both coordinates are, so one test covers both.
  if (!design || !strikes || facing === undefined || !Number.isFinite(x + y)) return undefined;

  const radius = Math.min(3, Math.max(0.8, Number.isFinite(action.range) ? action.range! : design.range));
  // The check above ensures that `until` is later than `strikeAt`: no division by zero, and the
  // phase stays below 1.
  const phase = (now - strikeAt) / (until - strikeAt);
  const aim: Aim = (share, turn) => {
    const reach = radius * Math.min(1, Math.max(0, share));
    // Rounded up, so steps are never longer than STEP and the last one ends exactly at the reach:
    // 1 tile takes 7 steps of about 0.14.
    const steps = Math.ceil(reach / STEP);
    const [dx, dy] = [Math.cos(facing + turn), Math.sin(facing + turn)];
    let free = 0;
    for (let i = 1; i <= steps; i++) {
      const distance = (reach * i) / steps;
      if (isBlocked(x + dx * distance, y + dy * distance, mapId)) break;
      // The last free distance is kept, so a point stops short of the wall; if the first step is
      // blocked, it stays at the boss.
      free = distance;
    }
    return { x: x + dx * free, y: y + dy * free, distance: free };
  };
  const { lines = [], points = [] } = SHAPES[design.effect]?.(aim, phase) ?? {};
  const palette = PALETTES[design.effect]!;
  // Fades from 0.8 at the hit towards 0 at the end of the action.
  const alpha = 0.8 * (1 - phase);
  return {
    id: skinId,
    effect: design.effect,
    radius,
    phase,
    alpha,
    palette,
    points,
    lines,
    origin: { x, y },
    damageEvents: 0,
  };
}

/** Heights at which effects start: shouts at the head, electricity at the chest. */
const LIFTS: Readonly<Record<string, number>> = { sonic: 0.82, rail: 0.46 };

type Layer = 'all' | 'back' | 'front';

interface DrawOptions extends EffectOptions {
  /** Height of the boss's body in screen pixels. */
  height?: number;
  zoom?: number;
  reduced?: boolean;
  /** An effect computed before. If given as undefined, nothing is drawn. */
  prepared?: EnemyEffect | undefined;
  layer?: Layer;
}

export function drawExpansionEnemyEffect(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  entity: CharacterView,
  now: number,
  options: DrawOptions = {},
): boolean {
  const { height = CHARACTER_HEIGHT, zoom = 1, reduced = false, layer = 'all' } = options;
  // Testing for the key tells an effect given as undefined from one not given, which is computed
  // here.
  const effect = 'prepared' in options ? options.prepared : expansionEnemyEffect(entity, now, options);
  if (!effect) return false;
  const { origin, palette, lines, points } = effect;
  // A larger sum of x and y is nearer to the viewer. A point level with the boss counts as front,
  // so no point is drawn in both layers.
  const depth = origin.x + origin.y;
  const isHere = ({ x, y }: Point): boolean => layer === 'all' || (x + y >= depth ? 'front' : 'back') === layer;
  ctx.save();
  ctx.globalAlpha = effect.alpha;
  ctx.imageSmoothingEnabled = false;
  ctx.strokeStyle = palette[0];
  const lift = LIFTS[effect.effect] ?? 0;
  for (const line of lines) {
    ctx.beginPath();
    ctx.lineWidth = line.width * zoom;
    // Lifts the pen where a line leaves this layer. A segment is drawn only if both its ends
    // belong here; otherwise the next point starts a new stretch.
    let drawing = false;
    for (const point of line.points) {
      const here = isHere(point);
      if (here) {
        const p = project(point.x, point.y);
        const [x, y] = [Math.round(p.x), Math.round(p.y - height * (point.raised ?? lift))];
        if (drawing) ctx.lineTo(x, y);
        else ctx.moveTo(x, y);
      }
      drawing = here;
    }
    ctx.stroke();
  }
  // Reduced motion leaves out every second particle, counted before the layers are split. Colours
  // alternate by the index after filtering, so both still appear.
  points
    .filter((point, i) => isHere(point) && !(reduced && i % 2))
    .forEach((particle, i) => drawParticle(ctx, project, particle, { height, zoom, palette, colour: palette[i % 2]! }));
  ctx.restore();
  return true;
}

function drawParticle(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  { x, y, size, raised, kind }: Particle,
  { height, zoom, palette, colour }: { height: number; zoom: number; palette: EnemyEffect['palette']; colour: string },
): void {
  const p = project(x, y);
  // At least one pixel, so that particles don't vanish at a small zoom.
  const side = Math.max(1, Math.round(size * zoom));
  const [left, top] = [Math.round(p.x - side / 2), Math.round(p.y - height * raised)];
  const metal = kind === 'metal';
  ctx.fillStyle = colour;
  ctx.fillRect(left, top, side, metal ? Math.max(2, 0.6 * side) : side);
  if (!metal) return;
  // A lighter strip along the top makes metal glint; on pieces wider than a pixel it leaves the
  // right edge in the base colour.
  ctx.fillStyle = palette[0];
  ctx.fillRect(left, top, Math.max(1, side - 1), Math.max(1, zoom));
}

/** The effect has two layers, between which the boss is drawn. */
let current: EnemyEffect | undefined;

export const BOSS_BLOWS: Painter = {
  behind(stage, { entity, enemy, strikeNow: now, height }) {
    const { ctx, project, zoom, reduced } = stage;
    // Assigned for each character, even to undefined, so that `front` can't draw the blow of the
    // boss before.
    current =
      enemy && entity.bossId
        ? expansionEnemyEffect(entity, now, { position: stage.entityPosition(entity), isBlocked: blocked })
        : undefined;
    if (current)
      drawExpansionEnemyEffect(ctx, project, entity, now, { prepared: current, height, zoom, reduced, layer: 'back' });
  },
  front({ ctx, project, zoom, reduced }, { entity, strikeNow: now, height }) {
    // Passes on the effect from `behind`, so both halves share the same points and the walls
    // aren't checked twice.
    if (current)
      drawExpansionEnemyEffect(ctx, project, entity, now, { prepared: current, height, zoom, reduced, layer: 'front' });
  },
};
