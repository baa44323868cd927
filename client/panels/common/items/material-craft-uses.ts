/*
 * Writes the list of recipes that need a given material. The first call turns `RECIPES` into an
 * index by material, and finished lists are kept by type, so reopening a card costs no new work.
 * Both last as long as the module, so later changes to the recipes would not show.
 */
import { amount } from '../../../language/numbers.ts';
import { RECIPES } from '../../../../shared/items/customization.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { CraftRecipe } from '../../../../shared/types/item.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';

let uses: Map<string, CraftRecipe[]> | undefined;
const written = new Map<string, Markup>();

/** The recipes that use a material, to help decide whether to keep it. */
export function materialCraftMarkup(type: string): Markup {
  const known = written.get(type);
  if (known) return known;
  const recipes = (uses ??= recipesByMaterial()).get(type) ?? [];
  const list = markup`
    <p class="muted">ดูสูตรคราฟ · คราฟจริงที่ช่าง</p>
    ${recipes.length ? recipes.map(recipeRow) : markup`<p>ยังไม่มีสูตรคราฟที่ใช้วัสดุชิ้นนี้</p>`}`;
  // Only types in the item table are kept, so arbitrary strings can't make the map grow.
  if (own(ITEMS, type)) written.set(type, list);
  return list;
}

function recipesByMaterial(): Map<string, CraftRecipe[]> {
  const index = new Map<string, CraftRecipe[]>();
  for (const recipe of Object.values(RECIPES))
    for (const [material, count] of Object.entries(recipe.materials)) {
      // A count of zero or less uses nothing up, so the recipe is not listed under that material.
      if (count <= 0) continue;
      const recipes = index.get(material);
      if (recipes) recipes.push(recipe);
      else index.set(material, [recipe]);
    }
  return index;
}

const nameOf = (type: string): string | undefined => own(ITEMS, type)?.name;

/**
 * The item table's name for the output comes before the recipe's own, which serves outputs the
 * table lacks. A material without a name there shows its type.
 */
const recipeRow = ({ output, name, outputCount, minLevel = 1, fee, materials }: CraftRecipe): Markup => markup`
  <section class="bag-craft">
    ${itemIcon(output, 'bag-craft-icon')}
    <strong>${nameOf(output) ?? name}${outputCount && ` ×${outputCount}`}</strong>
    <small>Lv.${minLevel} · ค่าคราฟ ${amount(fee)} ฿</small>
    <p>${Object.entries(materials)
      .map(([type, count]) => `${nameOf(type) ?? type} ×${count}`)
      .join(' · ')}</p>
  </section>`;
