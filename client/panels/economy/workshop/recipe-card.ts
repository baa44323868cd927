/*
 * Builds the markup of a recipe card and, separately, the rows that tell where its materials come
 * from. The card leaves the material counts, the button texts and the reason line empty, and marks
 * those places with data attributes and classes that recipe-list looks up, so renaming one means
 * changing both sides. Pictures are waiting icons, which stay blank until the caller has inserted
 * the markup and run loadIconsInView.
 */
import { amount } from '../../../language/numbers.ts';
import { itemName } from '../../../../shared/items/item-name.ts';
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import { SETS, WORKSHOP_STOCK } from '../../../../shared/crafting/crafting.ts';
import { BOSSES } from '../../../../shared/enemies/bosses.ts';
import { ZOMBIES } from '../../../../shared/enemies/zombies.ts';
import { SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { formatWeight, itemWeight } from '../../../../shared/items/inventory.ts';
import { gradeChance, isGradedEquipment, RARITIES, rarityOf } from '../../../../shared/items/item-progression.ts';
import { itemText } from '../../../../shared/items/item-text.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { CraftRecipe, Grade, GradeRoll, ItemDefinition } from '../../../../shared/types/item.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { dojoCraftStats } from './equipment-sheets.ts';
import { onceIfDear } from '../../common/counter.ts';
import { itemColor } from '../../common/items/item-ui.ts';
import { waitingIcon } from './lazy-icons.ts';
import { materialSource, type Seeker } from './material-source.ts';
import { levelOf, type Offer } from './workshop-filters.ts';

/** A recipe's card. It contains only what never changes; `recipe-list` fills in the rest. */
export function recipeCard(recipe: Offer, playerLevel: number, profile?: CounterProfile): Markup {
  const { id, name, output, outputCount, materials, fee, gradeRolls } = recipe;
  // Undefined for an output that isn't in ITEMS; the helpers below accept that.
  const definition = own(ITEMS, output);
  const level = levelOf(recipe);
  const grade = previewGrade(recipe, definition);
  // The result is compared with NOTHING by identity in the template, so another empty Markup would
  // count as a sheet. With a sheet the paragraph shows the plain description, without one the full
  // itemText.
  const sheet = dojoCraftStats(recipe);
  // Kept in data-work while the button itself is drawn empty. A recipe with an output count names
  // it: 30 rounds for 500 reads as 30 rounds and the fee, others show the fee alone.
  const label = outputCount ? `คราฟ ${outputCount} นัด · ${amount(fee)} ฿` : `คราฟ · ${amount(fee)} ฿`;
  return markup`
    <article class="recipe card${playerLevel < level && ' locked'}" data-recipe="${id}" style="--item-color: ${RARITIES[grade].color}">
      <header>
        ${waitingIcon({ type: output, rarity: grade })}
        <div><small>Lv.${level} · ${kindOf(recipe, definition)} · ${gradeNote(recipe, definition)}</small>
          <h4>${name}${outputCount && ` ×${outputCount}`}</h4></div>
      </header>
      <p>${sheet === NOTHING ? itemText(output) : definition?.description}</p>
      ${profile?.medical && markup`<p class="muted">${savings(recipe)}</p>`}
      ${sheet}
      ${gradeRolls && markup`<p class="grade-odds">${odds(gradeRolls)}</p>`}
      <ul class="materials">${Object.keys(materials).map(
        (type) =>
          markup`<li data-material="${type}">${waitingIcon(type, 'item-image-small')}<span>${itemName(type)}</span> <b></b></li>`,
      )}</ul>
      <details data-sources><summary>แหล่งวัสดุ</summary><ul class="sources"></ul></details>
      <footer>
        <small>${facts(output, definition)}</small>
        <button type="button" class="button" data-craft="${id}" data-work="${label}"${onceIfDear(fee)}></button>
        <button type="button" class="button-quiet" data-auto-craft="${id}"></button>
      </footer>
      <p class="reason" role="status"></p>
    </article>`;
}

/**
 * Picks the grade for the card's colour and picture, not the one a craft will give. The first roll
 * that has tickets wins, so order matters: tickets of 0, 30 and 70 choose the second roll. Without
 * such a roll, graded equipment shows as Common and other items show their own rarity.
 */
function previewGrade({ gradeRolls }: CraftRecipe, definition?: ItemDefinition): Grade {
  const first = gradeRolls?.find(({ tickets }) => tickets > 0);
  return first?.rarity ?? (isGradedEquipment(definition) ? 'Common' : rarityOf(definition));
}

/**
 * A set's name takes precedence over the slot's; items with neither fall back to a general word.
 */
const kindOf = ({ setId }: CraftRecipe, definition?: ItemDefinition): string =>
  own(SETS, setId)?.name ?? own(SLOT_NAMES, definition?.kind) ?? 'ของใช้';

/**
 * A recipe with its own rolls is described by them even if the output is graded equipment, so that
 * check has to come first.
 */
function gradeNote({ gradeRolls }: CraftRecipe, definition?: ItemDefinition): string {
  if (gradeRolls) return 'คราฟได้สีเขียวขึ้นไป';
  return isGradedEquipment(definition) ? 'สุ่มเกรดเมื่อคราฟสำเร็จ' : RARITIES[rarityOf(definition)].name;
}

/**
 * The total is read from the recipe and not added up here, so the recipe data must keep it equal
 * to materials plus fee. A price of 200 against 100 + 40 = 140 gives 1 - 0.7, or 30% saved.
 */
const savings = ({ purchasePrice = 0, materialCost, fee, totalCost = 0 }: CraftRecipe): string =>
  `ซื้อ ${purchasePrice} ทอง · วัสดุ ${materialCost} + ค่าปรุง ${fee} = ${totalCost} ทอง · ประหยัด ${Math.round((1 - totalCost / purchasePrice) * 100)}%`;

/**
 * gradeChance is printed as a percentage as it stands, with no multiplying by 100. The separator
 * goes before each roll but the first.
 */
const odds = (rolls: readonly GradeRoll[]): Markup =>
  markup`${rolls.map((roll, i) => {
    const { name, color } = RARITIES[roll.rarity];
    return markup`${i > 0 && ' · '}<span style="color: ${color}">${name} ${gradeChance(roll)}%</span>`;
  })}`;

/**
 * The default object lets an output without a definition through, which then shows its weight
 * only.
 */
function facts(type: string, { attackRange, ammoType }: Partial<ItemDefinition> = {}): string {
  const range = attackRange ? ` · ระยะ ${attackRange} ช่อง` : '';
  return formatWeight(itemWeight({ type })) + range + (ammoType ? ` · ใช้ ${itemName(ammoType)}` : '');
}

const STOCK = new Set(WORKSHOP_STOCK);

/** The sources of a recipe's materials. The workshop, which has no profile, has buttons for those that it sells. */
export function materialSources(recipe: Offer, seeker: Seeker, profile?: CounterProfile): Markup {
  // A buy button needs all three: no profile, an item in the workshop's stock, and a high enough
  // level. An item with minLevel 5 gets none at level 4, and one without minLevel counts as level
  // 1.
  const isSold = (type: string): boolean =>
    !profile && STOCK.has(type) && seeker.level >= (own(ITEMS, type)?.minLevel ?? 1);
  return markup`${Object.keys(recipe.materials).map((type) => sourceRow(type, materialSource(type, seeker), recipe, isSold(type)))}`;
}

function sourceRow(type: string, source: string, { specialPart }: Offer, isSold: boolean): Markup {
  const { price = 0, hunters = [] } = own(ITEMS, type) ?? {};
  // A hunter id may name a zombie or a boss. Zombies are tried first, and an id found in neither
  // table is shown as it is.
  const names = hunters.map((kind) => own(ZOMBIES, kind)?.name ?? own(BOSSES, kind)?.name ?? kind);
  // The data-buy attribute carries the item to recipe-list, which handles the press and holds the
  // button while the player lacks the gold.
  return markup`
    <li>
      ${waitingIcon(type, 'item-image-small')}
      <div><strong style="color: ${itemColor({ type })}">${itemName(type)}</strong>
        <small><span class="ways">${source}</span>
          ${names.length > 0 && markup`<br /><span>เน้นล่า:</span> ${names.map((name, i) => markup`${i > 0 && ' / '}<span>${name}</span>`)}`}
          ${specialPart === type && markup`<span> · ชิ้นส่วนเฉพาะ</span>`}</small></div>
      ${isSold && markup`<button type="button" class="button-quiet" data-buy="${type}">ซื้อ 1<br />${amount(price)} ฿</button>`}
    </li>`;
}
