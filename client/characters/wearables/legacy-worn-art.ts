/*
 * Recolours plain item layers from one detailed picture per item, skin and direction. Callers ask
 * `ready`, await `prepare` if needed, and then call `image`, which never waits and returns the
 * layer untouched while its source isn't loaded. `prepare` fetches the catalogue once and fills
 * `sources`; `image` passes them to `restyle` and keeps the resulting canvases by layer picture.
 * If the catalogue can't be loaded outside draft mode, items simply keep their plain look.
 */
import { own } from '../../../shared/kit/own.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture } from '../../renderer/surface.ts';
import { nearestRow, pixelsOf, repainted, type Rgba } from './pixels.ts';

/**
 * The oldest items have one detailed picture for each direction of each body. Its colours are mixed into the plain
 * layers of every frame, which keep their shapes, folds and outlines.
 */

// prettier-ignore
export const LEGACY_WORN_IDS: ReadonlySet<string> = new Set([
  'scavengerGloves', 'patchedPack',    'wrappedCrowbar', 'dustGoggles',    'oldShopKeys',   'scavengerTrousers',
  'hunterJacket',    'nailBracers',    'rubbleBoots',    'weaponSling',    'bloodMask',     'hunterTrousers',
  'medicalBag',      'herbalWrap',     'sterileCase',    'doubleGloves',   'medicalManual', 'medicTrousers',
  'toolBelt',        'insulatedGloves', 'weldingMask',   'batteryHarness', 'trapRemote',    'engineerTrousers',
  'rubberSneakers',  'darkHood',       'silentBag',      'shortcutMap',    'noiseLure',     'runnerTrousers',
  'oldRespirator',   'tapedRaincoat',  'filterFlask',    'sacredCord',     'sampleKit',     'resistantTrousers',
]);

const VERSION = 'samurai-art-20261005-33';
/**
 * Counts layer pictures, not canvases: one picture may hold several results, which are dropped
 * together.
 */
const MOST_IMAGES = 128;
/** Anything darker is an outline or a fold. */
const LINE = 32;
/** How much lighter or darker a pixel may become. */
const LIGHT_RANGE = 18;
/**
 * The part of the new colour that comes from the material. The rest stays from the layer and
 * preserves its shading.
 */
const SHARE = 0.65;

interface LegacyCatalog {
  scope: string;
  productionApproved?: boolean;
  /** By skin and direction. */
  frames: Record<string, { parts: Record<string, FrameRecord> }>;
}

/** A picture, with the byte offsets of its painted pixels by row. */
export interface Material {
  data: Rgba;
  rows: number[][];
  /** Rows with painted pixels. */
  valid: number[];
}

/**
 * `taken` receives byte offsets: in a picture 100 wide, x 3 and y 2 give 812. Empty rows stay in
 * `rows`, so that its index is still the height in the picture.
 */
const byRow = (width: number, height: number, taken: (at: number) => boolean): Pick<Material, 'rows' | 'valid'> => {
  const rows = Array.from({ length: height }, (_, y) =>
    Array.from({ length: width }, (__, x) => (y * width + x) * 4).filter(taken),
  );
  return { rows, valid: rows.flatMap(({ length }, y) => (length ? [y] : [])) };
};

export const materialOf = (data: Rgba, width: number): Material => ({
  data,
  ...byRow(width, data.length / 4 / width, (at) => data[at + 3]! > 0),
});

/** Whether a pixel is skin or shirt that was cut out together with the layer. */
function isBody(layer: Rgba, body: Rgba, at: number): boolean {
  if (!body[at + 3]) return false;
  const [r, g, b] = [layer[at]!, layer[at + 1]!, layer[at + 2]!];
  // The largest difference of a single channel decides. Layer (200, 150, 120) over body (205, 158,
  // 120) differs by 8, which is within the limit of 12 for skin tones; a grey pixel with that
  // difference would be kept as part of the item, as its limit is 6.
  const apart = Math.max(...[0, 1, 2].map((i) => Math.abs(layer[at + i]! - body[at + i]!)));
  return apart < (r > 90 && r > 1.18 * g && g > 1.08 * b && b > 22 ? 12 : 6);
}

const lightOf = (pixels: Rgba, at: number): number => (pixels[at]! + pixels[at + 1]! + pixels[at + 2]!) / 3;

/** Copies the material's colours to the layer, by relative height and relative position in each row. */
export function restyle(layer: Rgba, width: number, material: Material, body?: Rgba, coverage?: Rgba): void {
  // Only these pixels are recoloured, and they alone define the top, bottom and row lengths that
  // positions are measured by. Skin left among them would shift the whole mapping.
  const { rows, valid } = byRow(
    width,
    layer.length / 4 / width,
    (at) => layer[at + 3]! > 0 && (!coverage || coverage[at + 3]! > 0) && !(body && isBody(layer, body, at)),
  );
  if (!valid.length) return;
  const [top, bottom] = [valid[0]!, valid.at(-1)!];
  // The material must have at least one painted row. `ensureSource` sees to that by not storing
  // empty ones.
  const [first, last] = [material.valid[0]!, material.valid.at(-1)!];
  for (const y of valid) {
    // With layer rows 50 to 90, row 70 is halfway down; in a material from 10 to 110 that leads to
    // row 60, or the nearest painted one.
    const down = (y - top) / Math.max(1, bottom - top);
    const lenders = material.rows[nearestRow(material.valid, first + Math.round(down * (last - first)))]!;
    const row = rows[y]!;
    row.forEach((at, n) => {
      // Positions count painted pixels, not columns, so gaps in a row are skipped. The sixth of 11
      // pixels (n = 5) takes the one at index 10 of 21.
      const from = lenders[Math.round((n / Math.max(1, row.length - 1)) * (lenders.length - 1))]!;
      const [old, fresh] = [lightOf(layer, at), lightOf(material.data, from)];
      // Dark pixels of the layer keep its lines, and dark ones of the material don't add new
      // lines. This also rules out dividing by zero below.
      if (old < LINE || fresh < LINE) return;
      // For old light 100 and fresh light 160 the target is 118, so the scale is 0.7375. A
      // material channel of 200 becomes 147.5 and, mixed with a layer channel of 90, gives 127.
      const scale = Math.min(old + LIGHT_RANGE, Math.max(old - LIGHT_RANGE, fresh)) / fresh;
      for (let i = 0; i < 3; i++)
        layer[at + i] = Math.round(
          (1 - SHARE) * layer[at + i]! + SHARE * Math.min(255, material.data[from + i]! * scale),
        );
    });
  }
}

export class LegacyWornArt {
  /**
   * Loads the draft catalogue, accepts it without approval, and passes loading errors on to the
   * caller.
   */
  readonly draft: boolean;
  readonly enabled: boolean;
  /**
   * Set after a failed load outside draft mode. From then on `ready` is true, so nobody waits and
   * nothing is fetched again.
   */
  private unavailable = false;
  private catalog: LegacyCatalog | undefined;
  private load: Promise<LegacyCatalog | undefined> | undefined;
  private readonly sources = new Map<string, Material>();
  private readonly pending = new Map<string, Promise<void>>();
  /**
   * Keyed by the picture object itself, so the same art loaded as a new object is restyled anew.
   */
  private readonly cache = new Map<Picture, Map<string, HTMLCanvasElement>>();

  constructor({ draft = false, enabled = true }: { draft?: boolean; enabled?: boolean } = {}) {
    this.draft = draft;
    this.enabled = enabled;
  }

  private referenceOf(skin: string, direction: string, id: string): FrameRecord | undefined {
    return own(own(this.catalog?.frames ?? {}, `${skin}/${direction}`)?.parts ?? {}, id);
  }

  /**
   * True means that there is nothing to wait for, not that sources exist: it also holds when the
   * feature is off or no id is a legacy one.
   */
  ready(skin: string, direction: string, ids: readonly string[]): boolean {
    const legacy = ids.filter((id) => LEGACY_WORN_IDS.has(id));
    if (!this.enabled || this.unavailable || !legacy.length) return true;
    // An item without a record for this skin and direction counts as ready and stays plain.
    const stands = (id: string): boolean =>
      !this.referenceOf(skin, direction, id) || this.sources.has(`${skin}/${direction}/${id}`);
    return !!this.catalog && legacy.every(stands);
  }

  async prepare(skin: string, direction: string, ids: readonly string[]): Promise<void> {
    if (this.ready(skin, direction, ids)) return;
    this.catalog ??= await this.ensureCatalog();
    if (!this.catalog) return;
    const legacy = [...new Set(ids)].filter((id) => LEGACY_WORN_IDS.has(id));
    await Promise.all(legacy.map((id) => this.ensureSource(skin, direction, id)));
  }

  private ensureCatalog(): Promise<LegacyCatalog | undefined> {
    // Kept as a promise so that simultaneous callers share one request. It is cleared on failure,
    // which lets a draft try again.
    this.load ??= this.fetchCatalog().catch((error) => {
      this.load = undefined;
      if (this.draft) throw error;
      this.unavailable = true;
      return undefined;
    });
    return this.load;
  }

  private async fetchCatalog(): Promise<LegacyCatalog> {
    const reply = await fetch(`/assets/legacy-worn-art-v1/catalog${this.draft ? '-draft' : ''}.json?v=${VERSION}`);
    if (!reply.ok) throw new Error('โหลดภาพชุดเก่าไม่สำเร็จ');
    const catalog = (await reply.json()) as LegacyCatalog;
    if (catalog.scope !== 'legacy-worn-art' || !(this.draft || catalog.productionApproved))
      throw new Error('ภาพชุดเก่ายังไม่พร้อม');
    return catalog;
  }

  private ensureSource(skin: string, direction: string, id: string): Promise<void> {
    const key = `${skin}/${direction}/${id}`;
    const reference = this.referenceOf(skin, direction, id);
    if (!reference || this.sources.has(key)) return Promise.resolve();
    return joinRunning(this.pending, key, async () => {
      const picture = await loadSprite(reference);
      const material = materialOf(pixelsOf(picture), picture.width);
      if (material.valid.length) this.sources.set(key, material);
    });
  }

  /** The layer in the item's detailed colours, or unchanged. `tag` stands for whatever else the result depends on. */
  image<Layer extends Picture>(
    layer: Layer,
    id: string,
    skin: string,
    direction: string,
    body?: Picture,
    coverage?: Picture,
    tag = '',
  ): Layer | HTMLCanvasElement {
    const material = this.enabled ? this.sources.get(`${skin}/${direction}/${id}`) : undefined;
    if (!material) return layer;
    let variants = this.cache.get(layer);
    if (!variants) {
      this.cache.set(layer, (variants = new Map()));
      trimOldest(this.cache, MOST_IMAGES);
    }
    // `body` and `coverage` are not in the key: a second call with others returns the first result
    // unless `tag` differs.
    const key = `${skin}/${direction}/${id}/${tag}`;
    let canvas = variants.get(key);
    if (!canvas) {
      const { width, height } = layer;
      // Both are read at the layer's size, because `restyle` uses the same byte offset in all of
      // them.
      const seen = body && pixelsOf(body, width, height);
      const within = coverage && pixelsOf(coverage, width, height);
      canvas = repainted(layer, (pixels) => restyle(pixels, width, material, seen, within));
      variants.set(key, canvas);
    }
    return canvas;
  }
}
