/*
 * Turns the posts along a map's streets into lamps and power poles with cables. The painter splits
 * the posts into the two kinds and returns draw records, whose depth is x + y and which are culled
 * one by one. A lamp's unlit picture is chosen when the records are made, but whether it is lit is
 * decided at each drawing from the world's time. Cables belong to the later of two neighbouring
 * poles, so the order of the posts matters.
 */
import type { MapRecord, Point } from '../../../shared/types/world.ts';
import { worldCycle } from '../../../shared/world/day-night.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Painter } from '../../renderer/painters.ts';
import { scenePointVisible } from '../../renderer/scene/culling.ts';
import type { DrawRecord, Stage } from '../../renderer/surface.ts';
import { chanceAt } from '../ground/chance.ts';
import { hasStreets, type Post, postsOf, SPACING } from '../ground/posts.ts';
import { drawPiece, loadFurnishings, PREFIX } from '../rooms/furnishings.ts';

/** Draws street lamps and power poles. Only the town still has power. */

const TOWN = 'shelter';

const [HEAD, GLOW, POOL] = [112, 46, 78];
/**
 * Shared by all lamps: the glow at the head and the pool on the ground are the same canvas in
 * different sizes.
 */
let light: HTMLCanvasElement | undefined;

/** A soft round light, created once and scaled. */
function roundLight(): HTMLCanvasElement {
  if (light) return light;
  const { canvas, ctx } = makeDrawing(64, 64);
  const glow = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
  glow.addColorStop(0, '#ffcf83b0');
  glow.addColorStop(1, '#ffcf8300');
  ctx.fillStyle = glow;
  ctx.fillRect(0, 0, 64, 64);
  return (light = canvas);
}

/** The picture of a lamp; outside the town some have fallen over. */
function lampPicture({ id }: MapRecord, { x, y }: Point): string {
  // The town's fixed 1 gives the plain dark picture. Elsewhere 0.1 gives a snapped lamp, 0.3 a
  // leaning one and 0.6 a dark one.
  const fate = id === TOWN ? 1 : chanceAt(id, x, y)();
  if (fate < 0.16) return 'street-lamp-snapped';
  return fate < 0.45 ? 'street-lamp-leaning' : 'street-lamp-dark';
}

function drawLamp(stage: Stage, lamp: Point, dark: string): void {
  const { ctx, zoom, state, world } = stage;
  const lit = world.id === TOWN && worldCycle(state?.time ?? 0).night;
  drawPiece(stage, PREFIX + (lit ? 'street-lamp' : dark), lamp);
  if (!lit) return;
  const { x, y } = stage.project(lamp.x, lamp.y);
  const [glow, pool] = [GLOW * zoom, POOL * zoom];
  ctx.drawImage(roundLight(), x - glow - 10 * zoom, y - HEAD * zoom - glow, 2 * glow, 2 * glow);
  // Twice as wide as high and centred on the height of the foot, so the round light looks as if it
  // lay flat on the ground.
  ctx.drawImage(roundLight(), x - pool - 10 * zoom, y - pool / 2, 2 * pool, pool);
}

/** Whether a district has power poles along its roads. */
const hasPoles = ({ id, expansion }: MapRecord): boolean => id !== TOWN && !expansion;

const CABLE = '#11141ca0';
/** Longest distance that cables span; where a pole is missing there are none. */
const LONGEST = 2.2 * SPACING;
/** Height of each cable on the pole, and how deep it hangs, in world pixels; the last ones are bundles. */
const CABLES = [
  [154, 12, 0.8],
  [152, 17, 0.8],
  [142, 15, 0.8],
  [116, 15, 1.6],
  [111, 24, 2.2],
  [106, 19, 1.6],
] as const;

function drawCables({ ctx, zoom, project }: Stage, from: Point, to: Point): void {
  const a = project(from.x, from.y);
  // The numbers are copied before the second projection, so they stay right even if `project`
  // hands out the same object again.
  const [ax, ay] = [a.x, a.y];
  const b = project(to.x, to.y);
  ctx.strokeStyle = CABLE;
  for (const [height, sag, width] of CABLES) {
    ctx.lineWidth = width * zoom;
    ctx.beginPath();
    ctx.moveTo(ax, ay - height * zoom);
    // A quadratic curve comes only halfway to its control point, hence the double sag: with height
    // 154 and sag 12 the control point is at 130 and the middle of the cable at 142.
    ctx.quadraticCurveTo((ax + b.x) / 2, (ay + b.y) / 2 - (height - 2 * sag) * zoom, b.x, b.y - height * zoom);
    ctx.stroke();
  }
}

function poleDraws(stage: Stage, poles: readonly Post[]): DrawRecord[] {
  return poles.flatMap((pole, i): DrawRecord[] => {
    const before = poles[i - 1];
    const depth = pole.x + pole.y;
    const draws: DrawRecord[] = [
      {
        depth,
        stands: pole,
        // Poles 0, 3, 6 and so on carry a transformer; the count runs on from one road to the
        // next.
        draw: () => drawPiece(stage, `${PREFIX}power-pole${i % 3 ? '' : '-transformer'}`, pole),
        visible: () => scenePointVisible(stage, pole),
      },
    ];
    // The first pole, and one whose predecessor is on another road, get an infinite span and so no
    // cables.
    const span = before?.road === pole.road ? Math.hypot(pole.x - before.x, pole.y - before.y) : Infinity;
    if (before && span < LONGEST) {
      const middle = { x: (before.x + pole.x) / 2, y: (before.y + pole.y) / 2 };
      const reach = span * 18;
      // Cables are culled by their middle, with margins that grow with the span; otherwise they
      // would vanish while one end was still in view.
      const margins = { left: reach, right: reach, above: 160 + reach / 2, below: reach / 2 };
      draws.push({
        depth,
        stands: pole,
        draw: () => drawCables(stage, before, pole),
        visible: () => scenePointVisible(stage, middle, margins),
      });
    }
    return draws;
  });
}

export const STREET_LAMPS: Painter = {
  art: [{ slot: 'furnishings', when: hasStreets, load: loadFurnishings, optional: true }],
  standing(stage, map) {
    const posts = postsOf(map);
    // In the town and in expansions far posts are lamps too, since `hasPoles` is false there.
    const isPole = ({ far }: Post): boolean => far && hasPoles(map);
    const lamps = posts.filter((post) => !isPole(post));
    return [
      ...lamps.map((lamp) => {
        const dark = lampPicture(map, lamp);
        return {
          depth: lamp.x + lamp.y,
          stands: lamp,
          draw: () => drawLamp(stage, lamp, dark),
          visible: () => scenePointVisible(stage, lamp),
        };
      }),
      ...poleDraws(stage, posts.filter(isPole)),
    ];
  },
};
