import { own } from '../../../shared/kit/own.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point } from '../../../shared/types/world.ts';
import { rowsOf } from '../painters.ts';
import type { Stage } from '../surface.ts';

/** Markers in the world: mission goals, people to protect, and devices of careers. */
export interface WorldMarker extends Point {
  id: string;
  kind: 'survivor-work' | 'survivor-radio-asset' | 'survivor-device';
  label: string;
  type?: string;
  skillId?: string;
  radius?: number;
}

const DEVICES: Readonly<Record<string, string>> = {
  decoy: 'เครื่องล่อ',
  trap: 'กับดัก',
  barricade: 'แนวกำบัง',
  recoveryzone: 'จุดรักษา',
  supplyzone: 'คืนสมาธิ',
  route: 'เส้นทางทีม',
  smoke: 'ควันกำบัง',
  resourcecache: 'รับเสบียง',
  distribution: 'แบ่งอาหาร',
  team: 'ทีมขนของ',
};

const WARM = { line: '#e5bd7e', ground: 'rgba(229,189,126,.05)' };
const BLUE = { line: '#a7c9ed', ground: 'rgba(167,201,237,.05)' };
const GREEN = { line: '#85dcb4', ground: 'rgba(133,220,180,.05)' };
const LOOKS: Readonly<Record<string, typeof WARM>> = {
  trap: WARM,
  decoy: WARM,
  barricade: WARM,
  route: BLUE,
  smoke: BLUE,
};

export function survivorWorldMarkers(state: StateSnapshot): WorldMarker[] {
  const { objectives = [], asset } = state.radioActivity ?? {};
  const devices = state.roleDecoys ?? [];
  const markers: WorldMarker[] = objectives
    .filter(({ active }) => active)
    .map((row) => ({ ...row, label: row.name ?? '', kind: 'survivor-work' }));
  if (asset && (asset.hp ?? 0) > 0)
    markers.push({
      ...asset,
      label: `${asset.name} · HP ${Math.ceil(asset.hp!)}/${asset.maxHp}`,
      kind: 'survivor-radio-asset',
    });
  for (const device of devices) {
    const left = (device.until ?? 0) - state.time;
    if (left <= 0) continue;
    const name = device.name || own(DEVICES, device.type) || DEVICES['decoy'];
    markers.push({ ...device, label: `${name} · ${Math.ceil(left / 1000)} วิ`, kind: 'survivor-device' });
  }
  return markers;
}

export function drawSurvivorMarker(stage: Stage, marker: WorldMarker): void {
  const { zoom } = stage;
  const p = stage.project(marker.x, marker.y);
  if (marker.kind === 'survivor-radio-asset') return drawAsset(stage, marker, p);
  const look = own(LOOKS, marker.type) ?? GREEN;
  if (marker.radius) drawGroundCircle(stage, marker, marker.radius, look.line, look.ground);
  if (marker.kind === 'survivor-device') for (const draw of rowsOf('device')) draw(stage, marker);
  else stage.sprite('crate', p.x, p.y + 5, 34 * zoom);
  stage.ring(p.x, p.y + 4, 20 * zoom, look.line, 1.5);
  stage.queuePlaceLabel(marker, () => stage.text(marker.label, p.x, p.y + 28 * zoom, look.line, 11));

  const usable = marker.type === 'resourcecache' || marker.type === 'distribution';
  if (marker.kind === 'survivor-work' || usable)
    stage.hitAreas.push({ type: marker.kind, id: marker.id, x: p.x, y: p.y - 8 * zoom, radius: 25 * zoom });
}

/** The picture of the survivor in a mission, who doesn't move. */
const SURVIVOR = {
  path: '/assets/hero-v2/rotations/east.png',
  width: 49,
  height: 100,
  crop: [0, 0, 49, 100] as [number, number, number, number],
  footY: 97,
};

function drawAsset(stage: Stage, marker: WorldMarker, p: Point): void {
  const { zoom, manifest } = stage;
  const person = marker.type === 'survivor';
  if (person) manifest.images['survivor.east'] ??= SURVIVOR;
  stage.sprite(person ? 'survivor.east' : 'crate', p.x, p.y + 5, (person ? 49 : 38) * zoom);
  stage.ring(p.x, p.y + 4, 23 * zoom, GREEN.line, 1.5);
  stage.queuePlaceLabel(marker, () => stage.text(marker.label, p.x, p.y + 31 * zoom, GREEN.line, 11));
}

/** Draws the things that the player's survey skill has found. */
export function drawSurvivorSurvey(stage: Stage): void {
  const survey = (stage.state?.self.survivorRoles?.['survey'] ?? []) as (Point & { kind?: string; count?: number })[];
  for (const row of survey) {
    if (!Number.isFinite(row.x) || !Number.isFinite(row.y)) continue;
    drawGroundCircle(stage, row, 0.42, row.kind === 'enemy' ? '#e5bb74' : '#91dfc2');
    if (row.kind !== 'drop') continue;
    const p = stage.project(row.x, row.y);
    stage.text(`เสบียง ${row.count ?? 0} ชิ้น`, p.x, p.y + 22 * stage.zoom, '#91dfc2', 11);
  }
}

/** A circle on the floor, its radius in tiles. */
export function drawGroundCircle(
  { ctx, zoom, project }: Pick<Stage, 'ctx' | 'zoom' | 'project'>,
  { x, y }: Point,
  radius: number,
  colour: string,
  fill?: string,
): void {
  ctx.beginPath();
  for (let i = 0; i < 40; i++) {
    const angle = (i / 40) * Math.PI * 2;
    const p = project(x + Math.cos(angle) * radius, y + Math.sin(angle) * radius);
    ctx.lineTo(p.x, p.y);
  }
  ctx.closePath();
  if (fill) {
    ctx.fillStyle = fill;
    ctx.fill();
  }
  ctx.strokeStyle = colour;
  ctx.lineWidth = 1.5 * zoom;
  ctx.stroke();
}
