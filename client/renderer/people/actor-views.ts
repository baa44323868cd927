import type { NameplateItem, NameplatePlate } from '../overlays/nameplate-layout.ts';
import type { Nameplates } from '../overlays/nameplates.ts';
import type { PlateOptions } from '../overlays/plate-look.ts';
import type { CharacterView, Presented } from '../surface.ts';

/** Objects reused between frames for drawing a character. */
export interface ActorView {
  /** The record with the walking state, direction and action of the drawn moment. */
  shown: CharacterView;
  plate: PlateRequest;
}

const views = new WeakMap<object, ActorView>();

/** Whether an NPC never walks; only the cook works, and some townspeople walk about. */
export const standsStill = ({ id, roaming }: CharacterView, npc: boolean): boolean =>
  npc && id !== 'restaurant' && !roaming;

export function viewOf(entity: CharacterView, npc: boolean): ActorView {
  let view = views.get(entity);
  if (!view) {
    const shown = { ...entity };
    if (standsStill(entity, npc)) Object.assign(shown, { mapNpcStill: true, walking: false, action: undefined });
    // An enemy's level is shown above its head already.
    view = { shown, plate: new PlateRequest(!npc && entity.kind ? { ...entity, level: 0 } : entity) };
    views.set(entity, view);
  }
  return view;
}

export function showMoment({ shown }: ActorView, entity: CharacterView, pose: Presented): void {
  shown.facing = pose.facing;
  if (shown.mapNpcStill) return;
  shown.walking = pose.walking;
  shown.action = pose.presentationTime === undefined ? entity.action : pose.action;
}

/** A request for a name plate, which returns the same plate until something on it changes. */
export class PlateRequest implements NameplateItem {
  readonly id: string;
  x = 0;
  y = 0;
  priority = 0;
  opacity = 1;
  readonly options: Required<PlateOptions> = {
    self: false,
    selected: false,
    npc: false,
    detail: '',
    viewportWidth: 0,
    dpr: 1,
  };
  private readonly entity: CharacterView;
  private nameplates!: Nameplates;

  constructor(entity: CharacterView) {
    this.id = entity.id;
    this.entity = entity;
  }

  place(nameplates: Nameplates, x: number, y: number, priority: number): this {
    this.nameplates = nameplates;
    this.x = x;
    this.y = y;
    this.priority = priority;
    this.opacity = 1;
    return this;
  }

  getPlate(): NameplatePlate {
    return this.nameplates.plate(this.entity, this.options);
  }
}
