import type { CharacterView } from '../renderer/surface.ts';

type Worn = Pick<CharacterView, 'equipmentVisuals' | 'look' | 'appearance' | 'avatar'>;

const NOTHING = {};

/** Caches what `make` works out from gear and look, until one of these records is replaced. */
export function perLook<Entity extends Worn, Value>(make: (entity: Entity) => Value): (entity: Entity) => Value {
  const known = new WeakMap<object, { of: Worn; value: Value }>();
  return (entity) => {
    const { equipmentVisuals, look, appearance, avatar } = entity;
    const gear = equipmentVisuals ?? look ?? appearance ?? NOTHING;
    const last = known.get(gear);
    if (last && last.of.appearance === appearance && last.of.avatar === avatar) return last.value;
    const value = make(entity);
    known.set(gear, { of: { appearance, avatar }, value });
    return value;
  };
}
