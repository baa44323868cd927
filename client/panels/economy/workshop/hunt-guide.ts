/*
 * Draws the hunting panel: a searchable list of crafting materials with the places to get them,
 * and below it a long reference of recipes, zombies, bosses and their drops. renderHunts writes
 * the frame once and then lets the search handler redraw only the result list, asking
 * materialSource for the text of each material. The reference comes from shared rule tables and is
 * built a single time, then reused by later renders. The seeker therefore affects the material
 * folds but nothing in the reference.
 */
import { amount } from '../../../language/numbers.ts';
import { itemName } from '../../../../shared/items/item-name.ts';
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import { LEVEL_MAP, WORKSHOP_STOCK } from '../../../../shared/crafting/crafting.ts';
import { EXPANSION_AREAS, EXPANSION_BOSSES, EXPANSION_ZOMBIES } from '../../../../shared/districts/expansion-11-20.ts';
import { EXPANSION_NEW_DROP_TABLE } from '../../../../shared/districts/expansion-content.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../../../shared/districts/expansion-release.ts';
import { BOSSES, bossDropTable } from '../../../../shared/enemies/bosses.ts';
import { pacedInfectionChance } from '../../../../shared/enemies/combat-pacing.ts';
import { LEGACY_RARE_ROUTES, LEGACY_RARE_YIELD_MULTIPLIER } from '../../../../shared/enemies/expansion-legacy-rares.ts';
import { ZOMBIES, zombieStats } from '../../../../shared/enemies/zombies.ts';
import { RECIPES } from '../../../../shared/items/customization.ts';
import { ENHANCE_MATERIALS } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { CraftRecipe } from '../../../../shared/types/item.ts';
import type { BossDefinition, EnemyKind } from '../../../../shared/types/enemies.ts';
import { LIVE_SPAWNS } from '../../../../shared/world/world.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { matchesLocalizedText } from '../../../language/i18n.ts';
import { itemColor } from '../../common/items/item-ui.ts';
import { chanceText, mapLabel, materialSource, type Seeker } from './material-source.ts';
import { levelOf } from './workshop-filters.ts';

/** The hunting guide: missing materials and the enemies that drop them, computed from the game's rules. */
export function renderHunts(el: HTMLElement, seeker: Seeker, profile?: CounterProfile): void {
  // This replaces everything inside el, so the element lookups below have to come after it. The
  // result line and list are left empty here for the search handler to fill.
  el.innerHTML = markup`
    <header class="hunt-head">
      <small class="eyebrow">คู่มือเก็บของ · ${profile?.keeperName ?? 'ช่างเอก'}</small>
      <h3>ของขาด หาได้ที่ไหน?</h3>
      <p class="muted">เลือกสูตรในแท็บ “คราฟของ” แล้วค้นหาวัตถุดิบที่ขาดได้ที่นี่</p>
      <ol class="hunt-steps"><li>เลือกสูตร</li><li>เก็บวัตถุดิบ</li><li>กลับมาคราฟ</li></ol>
    </header>
    <label class="field">ค้นหาวัตถุดิบ
      <input type="search" name="material-search" placeholder="พิมพ์ชื่อ เช่น เศษหิน" /></label>
    <p class="found" role="status"></p>
    <div class="found-materials"></div>
    <aside class="tip"><strong>ล่าแล้วอาจไม่ได้ของทุกครั้ง</strong>
      <p>เช่น โอกาสดรอป 8% ไม่ได้แปลว่าล่า 100 ตัวแล้วจะได้แน่นอน 8 ชิ้น</p></aside>
    <h3>วางแผนก่อนออกล่า</h3>
    ${reference()}`.text;

  // The handler keeps this list and the seeker it was given, so a later change of map or level
  // reaches the folds only through another renderHunts call.
  const materials = materialsOf(profile);
  // The order of the selectors must match the order of the names. The class selector .found
  // matches a whole class name, so it doesn't pick up the found-materials element.
  const [count, results] = ['.found', '.found-materials'].map((part) => el.querySelector<HTMLElement>(part)!);
  const search = el.querySelector<HTMLInputElement>('[name="material-search"]')!;
  search.oninput = () => {
    // A query of nothing but spaces trims to an empty one, which shows the total and the hint
    // instead of a number of matches.
    const query = search.value.trim().toLowerCase();
    const found = materials.filter((type) => matchesLocalizedText(query, itemName(type)));
    count!.textContent = query
      ? `พบ ${found.length} รายการ`
      : `วัตถุดิบที่ใช้คราฟ ${materials.length} รายการ · แตะชื่อเพื่อดูแหล่งหา`;
    // Every keystroke rebuilds the folds, so ones opened by hand don't survive it. While there is
    // a query the matches are drawn open, so their sources can be read without another tap.
    results!.innerHTML = (
      found.length
        ? markup`${found.map((type) => materialFold(type, materialSource(type, seeker), !!query, !profile))}`
        : markup`<p class="muted">ไม่พบวัตถุดิบชื่อนี้ ลองใช้คำสั้นลง เช่น “หิน”</p>`
    ).text;
  };
  // Runs the handler once by hand, so the first list and later searches share one path. Without it
  // the panel would stay empty until somebody types.
  search.oninput(new InputEvent('input'));
}

/**
 * With a profile, only that counter's recipes count, and an id without a recipe adds nothing.
 * Without one, all recipes count except those of the bangphlat-crafting shop.
 */
function materialsOf(profile?: CounterProfile): string[] {
  const recipes = profile
    ? profile.recipeIds.flatMap((id) => own(RECIPES, id) ?? [])
    : Object.values(RECIPES).filter(({ shop }) => shop !== 'bangphlat-crafting');
  // The set drops repeats and keeps the order of first appearance: recipes needing a and b, then b
  // and c, give a, b, c.
  return [...new Set(recipes.flatMap(({ materials }) => Object.keys(materials)))];
}

const STOCK = new Set(WORKSHOP_STOCK);

/**
 * The source may hold several lines joined by line breaks. The extra hint about the sources button
 * is added only for stocked materials, and only when inWorkshop is true.
 */
function materialFold(type: string, source: string, open: boolean, inWorkshop: boolean): Markup {
  const sold = STOCK.has(type);
  return markup`
    <details${open && markup` open`}>
      <summary>${itemIcon(type, 'item-image-small')}<span>${itemName(type)}
        <small>${sold ? 'หาได้จากการล่า / ซื้อที่ช่างเอก' : 'ดูวิธีหา'}</small></span></summary>
      <p class="ways">${source}</p>
      ${
        sold &&
        markup`<p>ซื้อที่ช่างเอกได้เมื่อถึง Lv.${ITEMS[type]!.minLevel ?? 1}${inWorkshop && markup`<br />เปิดสูตรในแท็บคราฟของ แล้วกด “แหล่งวัสดุ”`}</p>`
      }
    </details>`;
}

/**
 * Filled by the first reference() call and kept from then on, so nothing in it may depend on the
 * seeker, the profile or the time. Building it on demand also matters for order: section and the
 * other constants below don't exist yet when this line runs.
 */
let written: Markup | undefined;

/** The general lists below the search. They are long but the same for all players. */
const reference = (): Markup =>
  (written ??= markup`
  ${EXPANSION_RUNTIME_ENABLED && outerDistricts()}
  ${section(
    'สูตรคราฟและพื้นที่แนะนำ Lv.1–10',
    '',
    LEVEL_MAP.flatMap((mapId, level) => (mapId ? [levelFold(level, mapId)] : [])),
  )}
  ${section(
    'หินและของสำหรับตีบวก',
    'แหล่งหาและระดับที่ใช้',
    Object.keys(ENHANCE_MATERIALS).map(
      (type) => markup`
        <div class="hunt-row">${itemIcon(type, 'item-image-small')}
          <p><strong style="color: ${itemColor({ type })}">${itemName(type)}</strong><br />${ITEMS[type]!.description}</p></div>`,
    ),
  )}
  ${section(
    'ซอมบี้ทั่วไป',
    'พื้นที่ที่พบ ของที่เน้นดรอป และค่าสถานะ',
    Object.entries(ZOMBIES).flatMap(([kind, zombie]) => (zombie.expansion ? [] : [zombieFold(kind, zombie)])),
  )}
  ${section('บอสและของดรอป', 'พิกัด เวลาเกิดใหม่ และโอกาสได้ของ', [
    markup`<p class="muted">บอสอยู่ในพื้นที่ PvE เวลาเกิดใหม่นับหลังถูกกำจัด ผู้ทำดาเมจสะสมสูงสุดมีสิทธิ์เก็บของก่อน ชิ้นส่วนเฉพาะบอสใช้คราฟและซื้อจากร้านไม่ได้</p>`,
    ...Object.values(BOSSES).flatMap((boss) => (boss.expansion ? [] : [bossFold(boss)])),
  ])}`);

/**
 * An empty subtitle leaves out the small element altogether.
 */
const section = (title: string, subtitle: string, rows: readonly Markup[]): Markup => markup`
  <details class="hunt-section"><summary><strong>${title}</strong>${subtitle && markup`<small>${subtitle}</small>`}</summary>${rows}</details>`;

const fold = (title: string, subtitle: string, body: Markup): Markup =>
  markup`<details><summary><span>${title}</span> <small>${subtitle}</small></summary>${body}</details>`;

/**
 * Both ends are included: 11 to 12 takes recipes of level 11 and 12 but not 13. A recipe without
 * minLevel counts as 0, so it stays out of ranges that start above that. Recipes of all shops are
 * taken.
 */
const recipesBetween = (low: number, high: number): CraftRecipe[] =>
  Object.values(RECIPES).filter(({ minLevel = 0 }) => minLevel >= low && minLevel <= high);

/**
 * The level is the index in LEVEL_MAP, so the entry at index 3 becomes Lv.3, and indexes without a
 * map get no fold. Only recipes of exactly this level are listed.
 */
function levelFold(level: number, mapId: string): Markup {
  const recipes = Object.values(RECIPES).filter((recipe) => levelOf(recipe) === level);
  return fold(`Lv.${level}`, mapLabel(mapId), markup`<ul>${recipes.map(({ name }) => markup`<li>${name}</li>`)}</ul>`);
}

/**
 * Levels and places come from the live spawn slots, not from the zombie's own definition, so the
 * fold follows wherever the kind really spawns.
 */
function zombieFold(kind: string, zombie: Readonly<EnemyKind>): Markup {
  const { name, lootTheme, infection } = zombie;
  const slots = LIVE_SPAWNS.filter((slot) => slot.kind === kind);
  const levels = slots.map(({ level }) => level);
  // Slots at levels 2, 5 and 3 give 2 and 5, and the stats are then worked out for those two ends.
  // This relies on the kind having at least one live slot, because the minimum of nothing is
  // Infinity.
  const [low, high] = [Math.min(...levels), Math.max(...levels)];
  const [weak, strong] = [zombieStats(kind, low), zombieStats(kind, high)];
  const places = [...new Set(slots.map(({ mapId }) => mapId))].map((mapId) => {
    const there = new Set(slots.filter((slot) => slot.mapId === mapId).map(({ level }) => level));
    // The comparison makes the sort numeric; the default one compares text and would put 10 before
    // 9.
    return markup`<li>${mapLabel(mapId)} · Lv.${[...there].sort((a, b) => a - b).join(', ')}</li>`;
  });
  // The infection chance is passed through pacedInfectionChance before it is rounded to a whole
  // percent, so a result of 0.126 reads 13%.
  return fold(
    name,
    `Lv.${low}–${high}`,
    markup`<p>เน้นดรอป: ${lootTheme}</p>
      <p>HP ${weak.hp}–${strong.hp} · โจมตี ${weak.damage}–${strong.damage}</p>
      <p>โอกาสรับเชื้อ ${Math.round(pacedInfectionChance(zombie.chance, zombie) * 100)}% · เพิ่ม ${infection} จุดเมื่อได้รับเชื้อ</p>
      <ul>${places}</ul>`,
  );
}

/**
 * The common shape for dropLine. Boss table rows fit it as they are, while expansion rows are
 * renamed to it by outerDrops. The chance is a fraction of 1, which chanceText turns into a
 * percentage.
 */
interface Drop {
  type: string;
  count: number;
  chance: number;
  /** Number of kills after which the item drops for certain. */
  sure?: number | null;
}

const dropLine = ({ type, count, chance, sure }: Drop): Markup => markup`
  <div class="hunt-row">${itemIcon(type, 'item-image-small')}<p>${itemName(type)} ×${count} · ${chanceText(chance)}${
    sure && ` · รับประกันครั้งที่ ${sure} ที่ได้สิทธิ์ดรอปแล้วไม่ได้ชิ้นนี้`
  }</p></div>`;

/**
 * The result isn't rounded: 90,000 ms gives 1.5.
 */
const minutes = (ms: number): number => ms / 60_000;

const bossFold = ({ id, name, level, mapId, x, y, hp, damage, respawnMs }: Readonly<BossDefinition>): Markup =>
  fold(
    name,
    `BOSS · Lv.${level}`,
    markup`<p>${mapLabel(mapId)} · พิกัด ${x}, ${y}</p>
      <p>HP ${amount(hp)} · โจมตี ${damage} · เกิดใหม่ ${minutes(respawnMs)} นาที</p>
      ${bossDropTable(id).map(dropLine)}`,
  );

/**
 * Renames the two fields that differ and passes the others through unchanged. An id without a
 * table gives an empty list, so the fold simply has no drop rows.
 */
const outerDrops = (id: string): Markup[] =>
  (own(EXPANSION_NEW_DROP_TABLE, id) ?? []).map(({ itemId, guaranteedAfterCreditedKills, ...drop }) =>
    dropLine({ ...drop, type: itemId, sure: guaranteedAfterCreditedKills }),
  );

/**
 * These rows show the chance of getting at least one unit, not a chance per unit with a count, so
 * they can't go through dropLine.
 */
const rareDrops = (id: string): Markup[] =>
  (own(LEGACY_RARE_ROUTES, id) ?? []).map(
    ({ itemId, name, chanceAtLeastOne }) => markup`
      <div class="hunt-row">${itemIcon(itemId, 'item-image-small')}
        <p>${name} · โอกาสอย่างน้อย 1 ชิ้น ${chanceText(chanceAtLeastOne)} · ผลผลิตเฉลี่ย ${LEGACY_RARE_YIELD_MULTIPLIER} เท่าของแหล่งเดิม</p></div>`,
  );

const reach = (range?: number): string => `ระยะ ${range ?? 1} ช่อง`;

/**
 * Names, levels, maps and attack ranges come from the expansion lists, but HP, damage and respawn
 * times are looked up by id in ZOMBIES and BOSSES. Each expansion enemy therefore needs an entry
 * there too, or the lookup throws while the reference is being built.
 */
function outerDistricts(): Markup {
  const areas = EXPANSION_AREAS.map(({ name, levels: [low, high], theme }) =>
    fold(
      name,
      `Lv.${low}–${high}`,
      markup`<p>${theme}</p><ul>${recipesBetween(low, high).map(
        ({ minLevel, name: recipe }) => markup`<li>Lv.${minLevel} · ${recipe}</li>`,
      )}</ul>`,
    ),
  );
  const zombies = EXPANSION_ZOMBIES.map(({ id, name, level, mapId, combat }) => {
    const { hp, damage } = ZOMBIES[id]!;
    const stats = markup`<p>HP ${hp} · โจมตี ${damage} · ${reach(combat?.attackRange)}</p>`;
    // Zombies can have both new drops and rare routes; the boss folds below list new drops only.
    return fold(name, `Lv.${level} · ${mapLabel(mapId)}`, markup`${stats}${outerDrops(id)}${rareDrops(id)}`);
  });
  const bosses = EXPANSION_BOSSES.map(({ id, name, level, mapId, combat }) => {
    const { hp, damage, respawnMs } = BOSSES[id]!;
    const stats = `HP ${amount(hp)} · โจมตี ${damage} · ${reach(combat?.attackRange)} · เกิดใหม่ ${minutes(respawnMs)} นาที`;
    return fold(name, `BOSS Lv.${level} · ${mapLabel(mapId)}`, markup`<p>${stats}</p>${outerDrops(id)}`);
  });
  return section(
    'เส้นทางและของดรอป Lv.11–20',
    `${EXPANSION_ZOMBIES.length} ซอมบี้ · ${EXPANSION_BOSSES.length} บอส · Rare เดิมช่วง 11–15 ผลผลิตเฉลี่ย ${LEGACY_RARE_YIELD_MULTIPLIER} เท่า`,
    [...areas, markup`<h4>ซอมบี้เมืองชั้นใน</h4>`, ...zombies, markup`<h4>บอสเมืองชั้นใน</h4>`, ...bosses],
  );
}
