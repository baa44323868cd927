/*
 * Builds a table of fish as markup, with one section for each key of FISH_GROUPS in that object's
 * order. Each section gathers its fish from FISH_CATALOG and shows their icon, name, chance and
 * price. The chances are asked for without player data, so the table is the same for everyone and
 * needs no update when the player's state changes.
 */
import {
  CHANCE_WITHOUT_BAIT,
  FISH_CATALOG,
  FISH_GROUPS,
  type FishGroup,
  fishChance,
} from '../../../shared/items/fishing.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';

/** A table of all fish and their values, for the fishing shop and the encyclopedia. */
export function fishingCatalog({ links = false } = {}): Markup {
  // Only the link variant points to the item pages by hash; the default gives plain bold text,
  // which the fishing shop relies on when it calls without options.
  const name = ({ id, name: text }: { id: string; name: string }): Markup =>
    links ? markup`<a href="#item/${id}">${text}</a>` : markup`<strong>${text}</strong>`;
  const group = (key: FishGroup): Markup => {
    const fishes = Object.values(FISH_CATALOG).filter((fish) => fish.group === key);
    return markup`
    <section class="fish-group" data-fish-group="${key}">
      <h3>${FISH_GROUPS[key].label} · ${fishes.length} ชนิด <small>โอกาสรวม ${FISH_GROUPS[key].chance}%</small></h3>
      <div class="fish-grid">${fishes.map(
        (fish) => markup`
            <article data-fish="${fish.id}">${itemIcon(fish.id)}${name(fish)}
              <small>โอกาส ${fishChance(fish.id)}%</small><small>ขาย ${fish.price} เหรียญ</small></article>`,
      )}</div>
    </section>`;
  };
  return markup`
    <div class="fish-catalog">
      <p class="muted">โอกาสด้านล่างเมื่อใส่เหยื่อและตกสำเร็จ · ไม่ใช้เหยื่อได้เฉพาะปลาหาง่าย ชนิดละ ${CHANCE_WITHOUT_BAIT}%</p>
      ${(Object.keys(FISH_GROUPS) as FishGroup[]).map(group)}</div>`;
}
