import type { Direction } from '../../renderer/directions.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/** A character posed for a portrait: not walking, without effects. */
export interface PortraitEntity extends CharacterView {
  rigPortrait: true;
}

/** Some painters can prepare a single direction. */
type PortraitPainter = Pick<PlayerPainter, 'prepare'> & {
  preparePortrait?(entity: CharacterView, direction: Direction): Promise<unknown>;
  prepareDirection?(entity: CharacterView, direction: Direction): Promise<unknown>;
};

/** Prepares a profile for the one direction that its picture shows, and gives the copy that is to be painted. */
export async function preparePortrait(
  painter: PortraitPainter,
  profile: CharacterView,
  direction: Direction = 'south',
): Promise<PortraitEntity> {
  const { action: _, ...standing } = profile;
  const entity = { ...standing, walking: false, rigPortrait: true } as PortraitEntity;
  let ready: unknown;
  if (painter.preparePortrait) ready = await painter.preparePortrait(entity, direction);
  else if (painter.prepareDirection) ready = await painter.prepareDirection(entity, direction);
  else await painter.prepare(entity);
  if (ready === false) throw new Error('ยังเตรียมภาพตัวละครไม่ได้ ลองเปิดหน้าต่างใหม่');
  return entity;
}
