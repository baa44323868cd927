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
  /** Writes the attack's name and the numbers of its areas. */
  write?: Write;
}

type Write = (text: string, x: number, y: number, size: number) => void;

const IMPACT_MS = 350;
const WARNING = { fill: '#b8414245', line: '#e6ad78' };
const IMPACT = { fill: '#ffe4b9a0', line: '#fff0cb' };

/** Marks the area that a boss's special attack will hit, up to the next wall, with the attack's name. */
export function drawBossSignature(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  entity: CharacterView,
  now: number,
  { enabled = EXPANSION_RUNTIME_ENABLED, isBlocked = () => false, write = writer(ctx) }: SignatureOptions = {},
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
    if (rails) writeNumber(write, project, volume, i + 1);
  });
  ctx.restore();
  const p = project(origin.x, origin.y);
  write(definition.name, p.x, p.y + BELOW_BAR, 13);
  return true;
}

/** Numbers the areas of an attack that hit one after the other. */
function writeNumber(write: Write, project: Camera['project'], corners: readonly Point[], number: number): void {
  const middle = (axis: 'x' | 'y'): number => corners.reduce((sum, corner) => sum + corner[axis], 0) / corners.length;
  const p = project(middle('x'), middle('y'));
  write(String(number), p.x, p.y, 15);
}

const writer =
  (ctx: CanvasRenderingContext2D): Write =>
  (text, x, y, size) => {
    ctx.save();
    ctx.textAlign = 'center';
    ctx.font = uiFont(size, 700);
    ctx.lineWidth = 4;
    ctx.strokeStyle = '#1a0f0c';
    ctx.strokeText(translate(text), x, y);
    ctx.fillStyle = '#ffe9cf';
    ctx.fillText(translate(text), x, y);
    ctx.restore();
  };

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
