import { screenDirection } from '../directions.ts';
import { rowsOf } from '../painters.ts';
import { showMoment, viewOf } from './actor-views.ts';
import type { CharacterView, Stage } from '../surface.ts';

export function drawPet(stage: Stage, pet: CharacterView, time: number): void {
  const { zoom, state } = stage;
  const pose = stage.entityPosition(pet);
  const p = stage.project(pose.x, pose.y);
  stage.ring(p.x, p.y, 11 * zoom, '#dbd9bb33', 1);
  const view = viewOf(pet, false);
  showMoment(view, pet, pose);
  for (const draw of rowsOf('pet')) if (draw(stage, view.shown, p, screenDirection(pose.facing), time)) break;
  if ((pet.action?.until ?? 0) > (state?.time ?? 0)) stage.ring(p.x, p.y - 15, 18, '#dbd9bb', 2);
  stage.placeLabels.push(() => stage.text(pet.name ?? '', p.x, p.y - 48 * zoom, undefined, 8));
}
