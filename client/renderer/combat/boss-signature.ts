import { EXPANSION_RUNTIME_ENABLED } from '../../../shared/districts/expansion-release.ts';
import { bossSpecialVolumes, EXPANSION_BOSS_SPECIALS } from '../../../shared/enemies/expansion-boss-specials.ts';
import type { SpecialAction } from '../../../shared/enemies/expansion-boss-specials.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Point } from '../../../shared/types/world.ts';
import { uiFont } from '../../kit/readable-type.ts';
import { translate } from '../../language/i18n.ts';
import type { Camera, CharacterView } from '../surface.ts';
import { BELOW_BAR, tracePolygon } from './telegraph.ts';

export interface SignatureOptions {
  enabled?: boolean;
  isBlocked?: (x: number, y: number, mapId?: string) => boolean;
  /** Writes the attack's name where nothing covers it. */
  write?: (name: string, x: number, y: number) => void;
}

const IMPACT_MS = 350;
const WARNING = { fill: '#b8414245', line: '#e6ad78' };
const IMPACT = { fill: '#ffe4b9a0', line: '#fff0cb' };

/** Marks the area that a boss's special attack will hit, up to the next wall, with the attack's name. */
export function drawBossSignature(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  entity: CharacterView,
  now: number,
  { enabled = EXPANSION_RUNTIME_ENABLED, isBlocked = () => false, write }: SignatureOptions = {},
): boolean {
  const definition = own(EXPANSION_BOSS_SPECIALS, entity.bossId);
  const { action } = entity;
  const special = action?.special as SpecialAction | undefined;
  if (!enabled || !definition || !action || !special || entity.dead || !((entity.hp ?? 0) > 0)) return false;
  if (!(now >= action.at && now < (action.until ?? -Infinity))) return false;

  const { origin } = special;
  const rails = definition.shape === 'rails';
  ctx.save();
  ctx.setLineDash([]);
  ctx.textAlign = 'center';
  bossSpecialVolumes({ special }).forEach((volume, i) => {
    const strike = (action.strikeAt ?? action.at) + (rails ? (definition.pulseOffsets?.[i] ?? 0) : 0);
    const impact = now >= strike && now < strike + IMPACT_MS;
    if (!impact && special.resolvedPulses?.includes(rails ? i : 0)) return;
    const look = impact ? IMPACT : WARNING;
    tracePolygon(
      ctx,
      project,
      volume.map((corner) => lastOpenPoint(origin, corner, (x, y) => isBlocked(x, y, entity.mapId))),
    );
    ctx.fillStyle = look.fill;
    ctx.fill();
    ctx.strokeStyle = look.line;
    ctx.lineWidth = 2;
    ctx.stroke();
    if (rails) drawNumber(ctx, project, volume, i + 1);
  });
  const p = project(origin.x, origin.y);
  const y = p.y + BELOW_BAR;
  if (write) write(definition.name, p.x, y);
  else writeName(ctx, translate(definition.name), p.x, y);
  ctx.restore();
  return true;
}

function writeName(ctx: CanvasRenderingContext2D, name: string, x: number, y: number): void {
  ctx.font = uiFont(13, 700);
  ctx.lineWidth = 4;
  ctx.strokeStyle = '#1a0f0c';
  ctx.strokeText(name, x, y);
  ctx.fillStyle = '#ffe9cf';
  ctx.fillText(name, x, y);
}

/** Numbers the areas of an attack that hit one after the other. */
function drawNumber(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  corners: readonly Point[],
  number: number,
): void {
  const middle = (axis: 'x' | 'y'): number => corners.reduce((sum, corner) => sum + corner[axis], 0) / corners.length;
  const p = project(middle('x'), middle('y'));
  ctx.font = uiFont(15, 700);
  ctx.fillStyle = '#fff0cb';
  ctx.fillText(String(number), p.x, p.y);
}

function lastOpenPoint(from: Point, to: Point, isBlocked: (x: number, y: number) => boolean): Point {
  const steps = Math.max(1, Math.ceil(Math.hypot(to.x - from.x, to.y - from.y) / 0.1));
  let open = from;
  for (let i = 1; i <= steps; i++) {
    const next = { x: from.x + ((to.x - from.x) * i) / steps, y: from.y + ((to.y - from.y) * i) / steps };
    if (isBlocked(next.x, next.y)) break;
    open = next;
  }
  return open;
}
