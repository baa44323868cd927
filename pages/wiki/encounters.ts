/*
 * Draws enemies for the wiki, either as a single link or as a table whose rows lead to the same
 * pages.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import type { WikiEncounter } from '../../shared/encyclopedia/wiki.ts';
import { link, table, tag } from './page.ts';

export const encounterLink = ({ id, name }: WikiEncounter): Markup => link('encounter', id, name);

/** A table of enemies with their strength and links to their drops. */
export const encounterTable = (list: readonly WikiEncounter[]): Markup =>
  table(
    ['มอนสเตอร์ / บอส', 'Lv.', 'HP / ATK', 'จุดเกิด', 'รายละเอียด'],
    list.map((encounter) => {
      // The cells follow the order of the headings above. Positions and drops are only counted
      // here, and an encounter with a `bossId` gets a tag after its name.
      const { id, bossId, level, hp, damage, positions, drops } = encounter;
      return [
        markup`${encounterLink(encounter)}${bossId && markup` ${tag('บอส', 'gold')}`}`,
        level,
        `${hp} / ${damage}`,
        `${positions.length} จุด`,
        link('encounter', id, `ดรอป ${drops.length} รายการ →`),
      ];
    }),
  );
