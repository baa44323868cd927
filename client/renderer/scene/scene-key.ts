/*
 * Turns a snapshot into a string that stays equal as long as the same art is needed, whatever the
 * order of its lists. Each list is reduced to its distinct, sorted values. The keys of looks are
 * costly to make for everybody again and again, so they are cached by the objects that describe
 * the look.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import type { PlayerPainter } from '../painters.ts';
import type { CharacterView } from '../surface.ts';

/**
 * Sorted, so that people who change places in the list don't change the key; empty values are
 * dropped.
 */
const distinct = (values: Iterable<string | undefined | null>): string[] =>
  [...new Set(values)].filter((value): value is string => Boolean(value)).sort();

/** A key for all art that a snapshot needs: map, pets, people, enemies, vehicles and equipment. */
export function sceneKey(
  { self, players = [], pets = [], enemies = [] }: StateSnapshot,
  objects: readonly WorldObject[],
  avatar: PlayerPainter | undefined,
): string {
  const people = [self, ...players];
  const { owned, premiumAvailable, miniOwned } = self.vehicle ?? {};
  // People without any look data give undefined here and drop out.
  const looks = distinct(people.map((person) => lookKey(person, avatar)));
  return JSON.stringify([
    self.mapId,
    distinct(pets.map(({ type }) => type)),
    distinct(people.map(({ appearance }) => appearance?.gender ?? 'male')),
    distinct(objects.map(({ skinId }) => skinId)),
    distinct(enemies.map(({ skinId, kind }) => skinId ?? kind)),
    Boolean(owned || premiumAvailable || miniOwned),
    ...(looks.length ? [looks] : []),
  ]);
}

interface KnownLook {
  appearance: unknown;
  equipmentVisuals: unknown;
  look: unknown;
  fashion: unknown;
  avatar: PlayerPainter | undefined;
  key: string;
}

/** Cached keys of looks, as unchanged records keep their identity. */
const knownLooks = new WeakMap<object, KnownLook>();

function lookKey(person: CharacterView, avatar: PlayerPainter | undefined): string | undefined {
  const { appearance, equipmentVisuals, look, avatar: fashion } = person;
  // The cache needs an object as its key, so the first field that is present serves as one.
  const anchor = equipmentVisuals ?? appearance ?? look;
  if (!anchor) return undefined;
  const known = knownLooks.get(anchor);
  // People can share the anchor but differ in another field, so each field must be the same object
  // as before. The painter counts too, because the key may come from it.
  if (
    known &&
    known.appearance === appearance &&
    known.equipmentVisuals === equipmentVisuals &&
    known.look === look &&
    known.fashion === fashion &&
    known.avatar === avatar
  )
    return known.key;
  const key = avatar?.key?.(person, 'south')?.key ?? JSON.stringify([appearance, equipmentVisuals, look]);
  // Replaces an older entry for this anchor, so only its latest look is remembered.
  knownLooks.set(anchor, { appearance, equipmentVisuals, look, fashion, avatar, key });
  return key;
}
