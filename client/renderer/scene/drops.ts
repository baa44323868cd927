/*
 * Paints one dropped item with its ring, makes it clickable and queues its label for later
 * drawing. The chosen visual decides the picture, its width and the wording. Callers pass the same
 * `anchors` for the drops of a frame, so labels handled earlier keep their place and later ones
 * give way.
 */
import type { Drop } from '../../../shared/types/actors.ts';
import type { Point } from '../../../shared/types/world.ts';
import type { Stage } from '../surface.ts';

const WIDTHS: Readonly<Record<string, number>> = { corpse: 50, zombie: 42, discard: 40 };
const DISCARDED = 'ของที่ทิ้ง';

/** Pictures of all drops, loaded in advance. A crate replaces missing ones. */
export const DROP_PICTURES = Object.keys(WIDTHS).map((visual) => `drop.${visual}`);

function visualOf({ visual, kind, label }: Drop): string {
  // `hasOwn` keeps inherited names such as 'toString' from passing as a visual; an unknown visual
  // falls through to kind and label.
  if (visual && Object.hasOwn(WIDTHS, visual)) return visual;
  if (kind === 'corpse') return 'corpse';
  return label === DISCARDED ? 'discard' : 'zombie';
}

/** Draws items on the ground. `anchors` contains previous labels, so that they don't overlap. */
export function drawDrop(stage: Stage, drop: Drop, anchors: Point[]): void {
  const { zoom, width, height } = stage;
  const p = stage.project(drop.x, drop.y);
  // A drop this far off the screen also leaves no anchor and no hit area.
  if (p.x < -60 || p.y < -80 || p.x > width + 60 || p.y > height + 60) return;
  const visual = visualOf(drop);
  const key = `drop.${visual}`;
  const loaded = stage.images[key];
  stage.sprite(key, p.x, p.y + 6, WIDTHS[visual]! * zoom);
  if (!loaded) stage.sprite('crate', p.x, p.y + 6, 35 * zoom);
  stage.ring(p.x, p.y + 3, 20 * zoom, drop.canLoot ? '#81b98888' : '#8a554c77');
  drawLabel(stage, drop, visual, { x: p.x, y: p.y - 39 * zoom }, anchors);
  stage.hitAreas.push({ type: 'object', id: drop.id, x: p.x, y: p.y - 12, radius: 24 });
}

function drawLabel(stage: Stage, drop: Drop, visual: string, at: Point, anchors: Point[]): void {
  const { zoom } = stage;
  // Both distances must be small: at zoom 1 a label 40 across and 10 down is crowded, one 40
  // across and 20 down isn't. The player's own label is kept even then.
  const crowded = anchors.some(({ x, y }) => Math.abs(x - at.x) < 48 * zoom && Math.abs(y - at.y) < 18 * zoom);
  if (crowded && !drop.yours) return;
  anchors.push(at);
  const colour = drop.canLoot ? '#c6ba8b' : '#a47661';
  const corpse = visual === 'corpse';
  const text = corpse ? (drop.label ?? '') : visual === 'discard' ? DISCARDED : drop.yours ? 'ของของคุณ' : 'สัมภาระ';
  stage.placeLabels.push(() => stage.text(text, at.x, at.y, colour, 9, !corpse));
}
