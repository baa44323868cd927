import { own } from '../../../shared/kit/own.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import type { SpriteSheetPage } from '../../renderer/art-formats.ts';
import type { Direction } from '../../renderer/directions.ts';
import { spriteAtlas } from '../../renderer/sprite-atlas.ts';
import type { WearableClip, WearablePart, WearableSkin, WearablesCatalog, Wearer } from './catalog.ts';
import { rigIdentity, rigPose, selectionsFor } from './first-three-equipment.ts';

/**
 * Loads the catalogue of worn art in chunks: one for the bodies of each pose, and one for each item. A page loads only
 * what its players wear.
 */

const TIMEOUT_MS = 15_000;
/** Items that are placed by the cap of the same frame, which is therefore loaded with them. */
const ON_THE_CAP = ['oldRespirator', 'weldingMask'];

interface Chunk {
  path: string;
}

export interface RuntimePose {
  base: Chunk;
  parts: Record<string, Chunk>;
}

export interface RuntimeManifest {
  productionApproved: boolean;
  scope: string;
  version: number;
  skins: Record<string, Omit<WearableSkin, 'clips'> & { poses: Record<string, RuntimePose>; standing?: string }>;
}

/** Items as worn by somebody who stands, by item and direction. */
export type StandingParts = Record<string, Partial<Record<Direction, WearablePart>>>;

interface ChunkData {
  fileHashes?: Record<string, string>;
  /** The same pictures packed into a few sheets, which load much faster. */
  sheets?: SpriteSheetPage[];
}

export interface BaseChunk extends ChunkData {
  clips: Record<string, WearableClip>;
}

export interface PartChunk extends ChunkData {
  id: string;
  /** By the id of the frame that the part was drawn for. */
  frames: Record<string, WearablePart>;
}

export class AvatarRuntime {
  readonly manifest: RuntimeManifest;
  readonly catalog: WearablesCatalog;
  private readonly onChange: () => void;
  private readonly loaded = new Set<string>();
  private readonly pending = new Map<string, Promise<void>>();

  constructor(manifest: RuntimeManifest, catalog: WearablesCatalog, onChange: () => void) {
    this.manifest = manifest;
    this.catalog = catalog;
    this.onChange = onChange;
  }

  private chunk<Data extends ChunkData>({ path }: Chunk, apply: (data: Data) => void): Promise<void> {
    if (this.loaded.has(path)) return Promise.resolve();
    return joinRunning(this.pending, path, () => this.fetch(path, apply));
  }

  private async fetch<Data extends ChunkData>(path: string, apply: (data: Data) => void): Promise<void> {
    const reply = await fetch(path, { cache: 'force-cache', signal: AbortSignal.timeout(TIMEOUT_MS) });
    if (!reply.ok) throw new Error('โหลดข้อมูลชุดตัวละครไม่สำเร็จ');
    const data = (await reply.json()) as Data;
    apply(data);
    spriteAtlas.install(data.sheets ?? []);
    Object.assign(this.catalog.fileHashes, data.fileHashes);
    this.loaded.add(path);
    this.onChange();
  }

  /** The chunks that a look needs; undefined if some of it has no art. */
  private chunksOf(entity: Wearer): { skin: string; pose: string; base: Chunk; parts: Chunk[] } | undefined {
    const [skin = '', pose] = [rigIdentity(entity), rigPose(entity)];
    const row = own(own(this.manifest.skins, skin)?.poses ?? {}, pose);
    if (!row) return undefined;
    const ids = new Set(Object.values(selectionsFor(entity)).map(({ id }) => id));
    if (ON_THE_CAP.some((id) => ids.has(id)) && row.parts.cap) ids.add('cap');
    const parts = [...ids].map((id) => own(row.parts, id));
    return parts.every((part) => part !== undefined) ? { skin, pose, base: row.base, parts } : undefined;
  }

  ready(entity: Wearer): boolean {
    const chunks = this.chunksOf(entity);
    return !!chunks && [chunks.base, ...chunks.parts].every(({ path }) => this.loaded.has(path));
  }

  /** Loads what a look needs; false if some of it has no art. */
  async prepare(entity: Wearer): Promise<boolean> {
    const chunks = this.chunksOf(entity);
    if (!chunks) return false;
    const { clips } = this.catalog.skins[chunks.skin]!;
    await this.chunk<BaseChunk>(chunks.base, (data) => void Object.assign(clips, data.clips));
    const frames = Object.entries(clips)
      .filter(([key]) => key.startsWith(`${chunks.pose}/`))
      .flatMap(([, clip]) => clip.frames);
    const attach = ({ id, frames: drawn }: PartChunk): void => {
      for (const frame of frames) {
        const part = own(drawn, frame.id);
        if (part) frame.parts[id] = part;
      }
    };
    await Promise.all(chunks.parts.map((part) => this.chunk<PartChunk>(part, attach)));
    return true;
  }
}
