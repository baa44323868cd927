import type { Renderer } from '../renderer.ts';
import type { CharacterView, Point, Presented } from '../surface.ts';

/** The drawn position of a character, computed once per frame so that camera, body and effects agree. */
export function entityPosition(renderer: Renderer, entity: CharacterView): Presented {
  const { framePositions, positions, frameTime } = renderer;
  const { id } = entity;
  const known = framePositions?.get(id);
  if (known) return known;
  let shown = positions.get(id);
  if (!shown) positions.set(id, (shown = { x: 0, y: 0, walking: false, facing: 0 }));
  present(renderer, entity, shown, frameTime ?? performance.now());
  framePositions?.set(id, shown);
  return shown;
}

/** Uses prediction for the player's own character, except during automatic combat. */
function present(renderer: Renderer, entity: CharacterView, shown: Presented, now: number): void {
  const { state, localMotion, motion, isBlocked } = renderer;
  const own = entity.id === state?.self.id;
  const told = own || motion.tracks.has(entity.id) || Boolean(entity.struckDown);
  const auto = Boolean(state?.autoAttack?.enabled) && localMotion.autoEnabled && told;
  const predicted = own && !auto && localMotion.model?.mapId === entity.mapId ? localMotion.sample(now) : undefined;
  const pose = predicted ?? motion[auto ? 'confirmed' : 'smooth'](entity, now, isBlocked);
  shown.x = pose.x;
  shown.y = pose.y;
  shown.walking = pose.walking;
  shown.facing = pose.facing;
  shown.action = auto && 'actor' in pose ? pose.actor.action : undefined;
  shown.presentationTime = auto && 'actor' in pose ? pose.presentationTime : undefined;
  if (predicted) probeInput(renderer, shown, now);
}

/** Measures the delay until an input is visible. */
function probeInput(renderer: Renderer, { x, y }: Point, now: number): void {
  const { inputProbe: probe, canvas } = renderer;
  if (!probe || Math.hypot(x - probe.x, y - probe.y) <= 0.001) return;
  canvas.dataset.inputLatencyMs = String(Math.round(now - probe.time));
  renderer.inputProbe = undefined;
}
