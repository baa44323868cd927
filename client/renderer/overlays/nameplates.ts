/*
 * Keeps painted name plates and draws them in each frame. A plate is looked up by a key made from
 * its described look, and painted only if none is cached; placing then chooses which plates
 * appear, and drawing lays them on the screen over their themed frames. Pictures load in the
 * background: a plate is first painted without its group image and dropped from the cache when
 * that arrives, so the next request paints it again.
 */
import { trimOldest } from '../../kit/loading/oldest.ts';
import { getLanguage } from '../../language/i18n.ts';
import { layForScreen, type Screen } from '../images/screen-picture.ts';
import type { CharacterView } from '../surface.ts';
import { layoutNameplates } from './nameplate-layout.ts';
import type { NameplateItem, NameplatePlate, PlacedPlate, PlateTheme, Surroundings } from './nameplate-layout.ts';
import { drawThemedFrame } from './nameplate-themes.ts';
import type { ThemeArt } from './nameplate-themes.ts';
import { describePlate } from './plate-look.ts';
import type { PlateOptions } from './plate-look.ts';
import { paintPlate } from './plate-picture.ts';

const PLAQUES: Readonly<Record<PlateTheme, string>> = {
  creator: '/assets/creator-nameplate-v2/plaque.png',
  diamond: '/assets/diamond-nameplate-v1/plaque.png',
};
const DIAMOND_MOTION = Array.from({ length: 8 }, (_, n) => `/assets/diamond-nameplate-v1/motion/${n}.png`);

const PLATES = 160;
const GROUP_IMAGES = 128;

function plainImage(url: string, onload?: () => void): HTMLImageElement {
  const image = new Image();
  if (onload) image.onload = onload;
  image.src = url;
  return image;
}

/**
 * A picture that failed to load is also complete, but has no natural width.
 */
const isLoaded = (image: HTMLImageElement | undefined): image is HTMLImageElement =>
  Boolean(image?.complete && image.naturalWidth);

/** Name plates above characters: painted once for each look, and placed in every frame. */
export class Nameplates {
  readonly cache = new Map<string, NameplatePlate>();
  readonly groupImages = new Map<string, HTMLImageElement>();
  visible: ReadonlySet<string> = new Set();
  /**
   * Keys vanish with their character's record. The record's fields aren't compared again, so a
   * changed character must come as a new record to get a new key.
   */
  private readonly keys = new WeakMap<CharacterView, { language: string; options: PlateOptions; key: string }>();
  readonly reducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches;
  /** Pictures behind the plates of creators and supporters, who are few: they come with the first of them. */
  readonly themeImages: Partial<Record<PlateTheme, HTMLImageElement>> = {};
  diamondFrames: readonly HTMLImageElement[] = [];

  /**
   * Loaded pictures are kept; only painted plates and the memory of the last frame go.
   */
  clear(): void {
    this.cache.clear();
    this.visible = new Set();
  }

  place(items: readonly NameplateItem[], width: number, height: number, around?: Surroundings): readonly PlacedPlate[] {
    const placed = layoutNameplates(items, width, height, this.visible, around);
    // The next layout ranks these plates a little higher, so that they don't flicker.
    this.visible = new Set(placed.map(({ id }) => id));
    return placed;
  }

  draw(screen: Screen, placed: readonly PlacedPlate[]): void {
    const { ctx } = screen;
    const now = performance.now();
    const alpha = ctx.globalAlpha;
    for (const { plate, x, y, opacity = 1 } of placed) {
      ctx.globalAlpha = alpha * opacity;
      // The frame has to come first, because the painted plate lies on top of it.
      if (plate.theme) drawThemedFrame(ctx, plate, plate.theme, x, y, this.themeArt(plate.theme, now));
      layForScreen(screen, plate.canvas, x, y);
    }
    ctx.globalAlpha = alpha;
  }

  private themeArt(theme: PlateTheme, now: number): ThemeArt {
    const moving = theme === 'diamond' && !this.reducedMotion;
    if (moving && !this.diamondFrames.length) this.diamondFrames = DIAMOND_MOTION.map((url) => plainImage(url));
    // Each picture lasts 160 ms, so eight take 1280 ms; at 1000 ms it is number 6. The 8 must
    // match the length of DIAMOND_MOTION.
    const image = moving
      ? this.diamondFrames[Math.floor(now / 160) % 8]
      : (this.themeImages[theme] ??= plainImage(PLAQUES[theme]));
    // Without a loaded picture the frame gets a plain outline, and without a time it has no glint.
    return { image: isLoaded(image) ? image : undefined, now: this.reducedMotion ? undefined : now };
  }

  plate(entity: CharacterView, options: PlateOptions = {}): NameplatePlate {
    const key = this.keyOf(entity, options);
    let plate = this.cache.get(key);
    // Removing and adding it again moves the plate to the end of the map's order, so plates in use
    // count as the newest when trimming.
    this.cache.delete(key);
    if (!plate) {
      const described = describePlate(entity, options);
      plate = paintPlate(described, this.groupImage(described.groupImageUrl));
    }
    this.cache.set(key, plate);
    trimOldest(this.cache, PLATES);
    return plate;
  }

  /** Caches the key of a plate by the character's record and options. */
  private keyOf(entity: CharacterView, options: PlateOptions): string {
    const known = this.keys.get(entity);
    const language = getLanguage();
    if (known?.language === language && sameOptions(known.options, options)) return known.key;
    // Characters whose descriptions are equal share one painted plate. The language is part of the
    // key, so a switch leads to new plates.
    const key = JSON.stringify([language, describePlate(entity, options)]);
    // The options are copied, so that a caller changing its object later can't alter the
    // comparison.
    this.keys.set(entity, { language, options: { ...options }, key });
    return key;
  }

  private groupImage(url: string | undefined): HTMLImageElement | undefined {
    if (!url) return undefined;
    let image = this.groupImages.get(url);
    if (!image) {
      this.groupImages.set(url, (image = plainImage(url, () => this.repaint(url))));
      trimOldest(this.groupImages, GROUP_IMAGES);
    }
    return isLoaded(image) ? image : undefined;
  }

  private repaint(url: string): void {
    // Deleting entries while iterating over a Map is allowed.
    for (const [key, { groupImageUrl }] of this.cache) if (groupImageUrl === url) this.cache.delete(key);
  }
}

/**
 * A new option that affects the look must be compared here too, or keyOf would return the key of
 * the old look.
 */
const sameOptions = (a: PlateOptions, b: PlateOptions): boolean =>
  a.detail === b.detail &&
  a.self === b.self &&
  a.selected === b.selected &&
  a.npc === b.npc &&
  a.viewportWidth === b.viewportWidth &&
  a.dpr === b.dpr;
