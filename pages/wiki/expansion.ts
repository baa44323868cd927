/*
 * Renders a reference page for the outer districts from the same encyclopedia data as the rest of
 * the wiki: map cards, then enemies, then materials with their best source. It exists only while
 * the districts are enabled.
 */
import { markup } from '../../client/kit/drawing/markup.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { encounterById, encounters, items, mapList } from '../../shared/encyclopedia/wiki.ts';
import { encounterTable } from './encounters.ts';
import { mapCard } from './maps.ts';
import { cards, heading, itemName, link, mapLink, type Page, table } from './page.ts';
import { bestDrop, dropChance } from './sources.ts';

/** The page about the outer districts. */
export function expansionPage(): Page | undefined {
  // Callers must handle undefined, which stands for no page at all.
  if (!EXPANSION_RUNTIME_ENABLED) return undefined;
  const maps = mapList.filter(({ expansion }) => expansion);
  // Includes indoor maps, although the cards leave them out, so enemies inside buildings still
  // appear in the table.
  const ids = new Set(maps.map(({ id }) => id));
  const materials = items
    .filter(({ id }) => id.startsWith('mat-'))
    .flatMap(({ id, sources }) => {
      // Materials without a drop vanish from the table here, which lets the rows below rely on
      // drop.
      const drop = bestDrop(sources);
      return drop ? [{ id, drop }] : [];
    });
  return {
    content: markup`
      ${heading('พื้นที่และวัสดุ Lv.11–20', 'ข้อมูลจากตารางเกมที่เปิดใช้งานจริง การเดินทางยังต้องผ่านเงื่อนไขเส้นทางและภารกิจของเกม')}
      ${cards(maps.filter(({ indoor }) => !indoor).map(mapCard))}
      <h2>มอนสเตอร์และบอส</h2>${encounterTable(encounters.filter(({ mapId }) => ids.has(mapId)))}
      <h2>วัสดุและจุดหา</h2>
      ${table(
        ['วัสดุ', 'จุดหา', 'โอกาสพื้นฐาน'],
        materials.map(({ id, drop }) => [
          itemName(id),
          markup`${link('encounter', drop.encounter, encounterById[drop.encounter]!.name)} · ${mapLink(drop.mapId)}`,
          dropChance(drop),
        ]),
      )}`,
  };
}
