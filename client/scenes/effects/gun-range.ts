/*
 * Marks on the ground how far firearms and some enemies reach, and where a charge will end. The
 * two range functions first settle on a radius and then share strokeRange, which projects the
 * range to the screen and strokes it as one closed outline. The charge is drawn on its own, as a
 * dashed line with an ellipse at its end. The draw functions return whether they drew anything,
 * and COMBAT_RANGES calls them from the painter's hooks without using that result.
 */
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { Camera, CharacterView, Point } from '../../renderer/surface.ts';
import { projectedRange, rangePoints } from '../../renderer/combat/combat-render-work.ts';

/** Shows the range of firearms and some enemies, and the target of charges. */

type View = Partial<Pick<Camera, 'width' | 'height'>>;

export const GUN_RANGE_OPACITY = 0.3;

type Line = readonly [colour: string, opacity: number, width: number];
const GUN_LINE: Line = ['#d6c58d', GUN_RANGE_OPACITY, 1.5];
const ENEMY_LINE: Line = ['#d97958', 0.42, 2];

/** Range in tiles; 0 without a firearm. */
export function gunRange({ equipmentVisuals }: Pick<CharacterView, 'equipmentVisuals'>): number {
  const weapon = equipmentVisuals?.weapon;
  // A cosmetic weapon counts as none, so it gives a range of 0 whatever its type.
  const item = weapon && !weapon.cosmetic ? own(ITEMS, weapon.type) : undefined;
  return item?.ammoType ? Math.max(0, item.attackRange ?? 0) : 0;
}

function strokeRange(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  at: Point,
  radius: number,
  { width, height }: View,
  [colour, opacity, lineWidth]: Line,
): boolean {
  const points = projectedRange(project, at, rangePoints(radius), width, height);
  if (!points) return false;
  ctx.save();
  ctx.beginPath();
  // On an empty path the first lineTo acts as a moveTo, so the outline needs no separate start.
  for (const { x, y } of points) ctx.lineTo(x, y);
  ctx.closePath();
  ctx.strokeStyle = colour;
  ctx.globalAlpha = opacity;
  ctx.lineWidth = lineWidth;
  ctx.stroke();
  ctx.restore();
  return true;
}

export function drawGunRange(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  entity: CharacterView,
  at: Point,
  view: View,
): boolean {
  const radius = entity.dead ? 0 : gunRange(entity);
  return radius > 0 && strokeRange(ctx, project, at, radius, view, GUN_LINE);
}

/** Only ranges between these are shown: shorter ones are expected, and longer ones belong to visible marksmen. */
const [USUAL, FAR] = [2, 3];

export function drawEnemyRange(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  { attackRange = 0, dead }: CharacterView,
  at: Point,
  view: View,
): boolean {
  // With these limits an enemy range of 2 stays hidden, while 2.5 and 3 are drawn. The negated
  // test also turns down NaN.
  if (dead || !(attackRange > USUAL && attackRange <= FAR)) return false;
  return strokeRange(ctx, project, at, attackRange, view, ENEMY_LINE);
}

export function drawEnemyCharge(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  { action }: CharacterView,
  now: number,
): boolean {
  const { from, to } = action?.charge ?? {};
  // The start counts and the strike doesn't: with at 1000 and strikeAt 1600, the line shows at
  // 1000 and is gone at 1600.
  if (action?.skill !== 'charge' || !from || !to || !(now >= action.at && now < (action.strikeAt ?? 0))) return false;
  const a = project(from.x, from.y);
  const b = project(to.x, to.y);
  ctx.save();
  ctx.strokeStyle = '#e6ad65';
  ctx.globalAlpha = 0.55;
  ctx.lineWidth = 3;
  ctx.setLineDash([7, 5]);
  ctx.beginPath();
  ctx.moveTo(a.x, a.y);
  ctx.lineTo(b.x, b.y);
  ctx.stroke();
  // Clears the dashes so that the ellipse at the end is solid; the restore below would come too
  // late for that.
  ctx.setLineDash([]);
  ctx.beginPath();
  ctx.ellipse(b.x, b.y, 12, 6, 0, 0, Math.PI * 2);
  ctx.stroke();
  ctx.restore();
  return true;
}

export const COMBAT_RANGES: Painter = {
  underfoot(stage) {
    const { ctx, avatar, project, shownPlayers } = stage;
    // The flag of the avatar hides the ranges of all shown players, not just its own.
    if (avatar?.hideGunRange) return;
    for (const player of shownPlayers) drawGunRange(ctx, project, player, stage.entityPosition(player), stage);
  },
  under(stage, { entity, now }) {
    const { ctx, project } = stage;
    drawEnemyRange(ctx, project, entity, stage.entityPosition(entity), stage);
    drawEnemyCharge(ctx, project, entity, now);
  },
};
