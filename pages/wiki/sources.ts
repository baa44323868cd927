/*
 * Turns the sources of an item into short texts and links for the other pages. isDrop and
 * normalSources split the sources into two kinds: drops are ranked by bestDrop and worded by
 * dropChance, the rest go through sourceText and placeOf. cityRecipeIds decides whether a recipe
 * belongs to the second city, and both placeOf and craftLocation depend on it. The functions keep
 * no state; workshopText and the id set are made once, when the module loads.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { EXPANSION_RECIPES } from '../../shared/districts/expansion-content.ts';
import type { EncounterDrop } from '../../shared/encyclopedia/drops.ts';
import type { ItemSource } from '../../shared/encyclopedia/wiki/sources.ts';
import { WORKSHOP, type WikiRecipe } from '../../shared/encyclopedia/wiki/recipes.ts';
import { CITY_ENHANCE_RECIPES } from '../../shared/items/cosmic-progression.ts';
import type { WorldObject } from '../../shared/types/world.ts';
import { link, mapLink, number, pct } from './page.ts';

/** Texts about the sources of items. */

export const dropNote = markup`<p class="note">เปอร์เซ็นต์คือโอกาสได้อย่างน้อย 1 ชิ้นต่อการกำจัด 1 ตัว เมื่อไม่มีโบนัสอุปกรณ์ วัสดุคราฟบางชิ้นอาจได้ 2 ชิ้นจากสองรอบสุ่ม ตัวเลขไม่รับประกันจำนวนครั้ง ยกเว้นรายการที่ระบุระบบรับประกัน ต้องได้รับสิทธิ์ดรอปตามเกณฑ์เกม</p>`;

/**
 * Together these two types cover every source, so a new kind that is not a drop falls into
 * NormalSource and reaches the default case of sourceText.
 */
type DropSource = Extract<ItemSource, { kind: 'drop' }>;
type NormalSource = Exclude<ItemSource, DropSource>;

/**
 * As type guards, these let filter return a narrowed array, so callers can use chance or encounter
 * without a cast.
 */
export const isDrop = (source: ItemSource): source is DropSource => source.kind === 'drop';
export const normalSources = (source: ItemSource): source is NormalSource => !isDrop(source);

/** The enemy with the best chance of dropping it; the first of equal ones. */
export const bestDrop = (sources: readonly ItemSource[]): DropSource | undefined =>
  sources
    .filter(isDrop)
    .reduce<DropSource | undefined>((best, drop) => (best && best.chance >= drop.chance ? best : drop), undefined);

export function sourceText(source: NormalSource): Markup {
  switch (source.kind) {
    case 'craft':
      return markup`<span>คราฟ</span> ${link('recipe', source.recipe, 'ดูสูตร')} ${`· ได้ ${source.count} ชิ้น`}`;
    case 'shop':
      return markup`<span>${source.npc}</span> <span>${price(source)}</span>${ration(source)}`;
    // Other kinds bring their own text, which is shown as it is.
    default:
      return markup`${source.text}`;
  }
}

type ShopSource = Extract<ItemSource, { kind: 'shop' }>;

/**
 * Anything not priced in diamonds is shown as game money, so a third currency would need its own
 * case here.
 */
const price = ({ price, currency, minLevel }: ShopSource): string =>
  currency === 'diamonds' ? `· ${number(price)} เพชร · Lv.${minLevel}` : `· ${number(price)} เงินเกม · Lv.${minLevel}`;

/**
 * Without a daily limit, or with 0, nothing is added to the shop text.
 */
const ration = ({ dailyLimit }: ShopSource): Markup | undefined =>
  dailyLimit ? markup` <span>${`· วันละ ${dailyLimit} ชิ้น`}</span>` : undefined;

/** A link to the place of a source, if it has one. */
export function placeOf(source: NormalSource): Markup | undefined {
  // City recipes are tested first and give a plain name without a link, even if the source has a
  // map.
  if (source.kind === 'craft' && cityRecipeIds.has(source.recipe)) return markup`เมืองบางพลัด`;
  // Not every kind of source has a mapId, hence the test with in before reading it. A missing map
  // gives undefined, so callers must cope with no place.
  return 'mapId' in source && source.mapId ? mapLink(source.mapId) : undefined;
}

/** A quantity: gold as money, everything else in pieces. */
export const quantity = (type: string, count: number | string): string => `${count} ${type === 'cash' ? 'เงิน' : 'ชิ้น'}`;

export const recipeLink = ({ id, name }: WikiRecipe): Markup => link('recipe', id, name);

type Chance = Pick<EncounterDrop, 'chance' | 'guaranteedAfterCreditedKills'>;

/**
 * Adds the guarantee when there is one. The kills are credited ones and are counted for each
 * material separately.
 */
export const dropChance = ({ chance, guaranteedAfterCreditedKills: kills }: Chance): string =>
  kills ? `${pct(chance)} · รับประกันภายใน ${kills} ครั้งที่ได้รับสิทธิ์ (นับแยกรายวัสดุ)` : pct(chance);

/** Directions to a keeper in the first town. */
const wayTo = ({ mapId, label, x, y }: WorldObject): Markup =>
  markup`${mapLink('shelter')} → ${mapLink(mapId)} ${`→ ${label} (พิกัด ${x}, ${y})`}`;

/**
 * Built once and reused, so the directions on all pages agree. They start at the shelter and end
 * at the workshop's label and coordinates.
 */
export const workshopText = wayTo(WORKSHOP);

/** Recipes that only the Bang Phlat crafter makes. */
export const cityRecipeIds: ReadonlySet<string> = new Set([
  ...Object.keys(EXPANSION_RECIPES),
  ...Object.keys(CITY_ENHANCE_RECIPES),
]);

export const CITY_CRAFTER = 'ช่างภัทร · เมืองบางพลัด';

/**
 * City recipes name their crafter; all others get directions to the station stored in the recipe,
 * which may differ from WORKSHOP.
 */
export const craftLocation = ({ id, station }: WikiRecipe): Markup =>
  cityRecipeIds.has(id) ? markup`${CITY_CRAFTER}` : wayTo(station);
