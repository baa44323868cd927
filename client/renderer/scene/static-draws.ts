import type { MapRecord } from '../../../shared/types/world.ts';
import { renderSnapshotRevision } from '../image-registry.ts';

/** The data from which a map's permanent things are made. Lists are compared by identity. */
const partsOf = ({ buildings, props, wallOpenings, id, indoor, width, height }: MapRecord): unknown[] => [
  buildings,
  props,
  wallOpenings,
  buildings.length,
  props.length,
  id,
  indoor,
  width,
  height,
];

const sameParts = (a: readonly unknown[] | undefined, b: readonly unknown[]): boolean =>
  Boolean(a?.every((part, i) => part === b[i]));

const signatureOf = ({ id, indoor, width, height, buildings, props, wallOpenings }: MapRecord): string =>
  JSON.stringify([id, indoor, width, height, buildings, props, wallOpenings]);

/** Caches a map's permanent records until the map is changed. */
export class StaticDrawCache<Records> {
  builds = 0;
  private map: MapRecord | undefined;
  private parts: unknown[] | undefined;
  private token: unknown;
  private signature = '';
  private records!: Records;

  get(map: MapRecord, build: () => Records, revision: unknown): Records {
    const token = renderSnapshotRevision(revision);
    const parts = partsOf(map);
    if (token && token === this.token && map === this.map && sameParts(this.parts, parts)) return this.records;
    const signature = signatureOf(map);
    if (map !== this.map || signature !== this.signature) {
      this.records = build();
      this.builds++;
    }
    this.map = map;
    this.parts = parts;
    this.token = token;
    this.signature = signature;
    return this.records;
  }
}

/** The same for the town, which is never edited, so that only new lists matter. */
export class TownSceneCache<Records> {
  builds = 0;
  records!: Records;
  private map: MapRecord | undefined;
  private parts: unknown[] | undefined;

  get(map: MapRecord, build: () => Records): Records {
    if (map !== this.map || !sameParts(this.parts, partsOf(map))) {
      this.map = map;
      this.parts = partsOf(map);
      this.records = build();
      this.builds++;
    }
    return this.records;
  }
}
